/*
 * Tells the scene manager how to build the card battle's scenes, and lets windows ask about the
 * dungeon or leave it. The arena's scene is defined here too: it gives a finished record to the
 * playback and, when that reports the end, shows the result with a way to replay or leave.
 */
#include "scene/card/card_scenes.h"

#include "common/constants_card.h"
#include "game.h"
#include "game_manager.h"
#include "messages/cardpvp.h"
#include "player/player.h"
#include "scene/card/dungeon_scene.h"
#include "scene/card/town_hub.h"
#include "scene/scenes.h"
#include "ui/arena/arena_result.h"

namespace {

constexpr int arenaDungeon = 2010;  // its land and field

// A fight of the arena. It has been decided and paid for: the scene only shows it, as often as the player likes.
class ArenaScene : public CardBattleView {
public:
    // The base is built before `pvpAllData`, so the lambda has to read the argument and not the
    // member.
    ArenaScene(Game& theGame, const s2c_card_pvp_battle& battle)
        : CardBattleView(theGame, dungeonRowOf(arenaDungeon),
                         [&](CardField field) { return CardPlayback(std::move(field), battle); }),
          pvpAllData(battle) {
        panel_.showAutomatic(false);
        panel_.showSides(battle.atk.role_name, battle.def.role_name);
    }

private:
    // The arena's battle has a single wave, so its end is the end of the fight. The other events
    // need nothing here.
    void follow(const CardEvent& event) override {
        if (std::holds_alternative<WaveEnded>(event)) pvpBattleEnd();
    }

    void pvpBattleEnd() {
        // Decoded again from the message, because the playback uses up its own rounds as it plays
        // them.
        const auto rounds = decodeRounds(pvpAllData.list);
        showArenaResult(game, *root_,
                        {.battle = pvpAllData,
                         .attackerDamage = damageDealt(rounds, ownCamp),
                         .defenderDamage = damageDealt(rounds, opposingCamp),
                         .replay = [this] { game.Manager->runScene(card_arena_scene, pvpAllData); },
                         .exit = [this] { game.Manager->runScene(town_hub_scene); }});
    }

    // A copy of its own: the result and a replay need the whole record long after the constructor
    // has returned.
    s2c_card_pvp_battle pvpAllData;
};

}  // namespace

// The arena isn't a DungeonScene and gives 0 as well.
int getCurrentDungeonId(Game& game) {
    const DungeonScene* scene = game.Manager->sceneAs<DungeonScene>();
    return scene ? scene->dungeonId() : 0;
}

// Does nothing in another scene, so a window that outlives the dungeon can't pull the player out
// of where they are now.
void closeResultPanel(Game& game) {
    if (game.Manager->sceneAs<DungeonScene>()) game.Manager->runScene(town_hub_scene);
}

// Has to run before one of these scenes is asked for. The type of each lambda's second parameter
// is the data that `runScene` has to bring; the town hub takes any and ignores it.
void registerCardScenes(GameManager& manager) {
    manager.registerScene(card_battle_scene, [](Game& game, const CardBattleData& data) {
        return std::make_unique<DungeonScene>(game, data);
    });
    manager.registerScene(card_arena_scene, [](Game& game, const s2c_card_pvp_battle& battle) {
        return std::make_unique<ArenaScene>(game, battle);
    });
    manager.registerScene(town_hub_scene,
                          [](Game& game, const auto&) { return std::make_unique<LoginMainView>(game); });
}
