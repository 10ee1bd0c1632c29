/*
 * Holds the checks and steps that lead into a card battle. An ordinary launch checks the formation
 * and runs the battle scene; an attack on a world boss first asks the server, and launches when
 * the reply comes. If the battle can't open at that moment, the attack is remembered in the
 * player's begunAttack, and a later call can resume it once its first record is there. News of a
 * world boss also ends up here, as it may close the windows of a running fight.
 */
#include "ui/dungeon/dungeon_ways.h"

#include <utility>

#include "game.h"
#include "game_manager.h"
#include "net/requests.h"
#include "player/card/card_dungeons.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "scene/card/card_scenes.h"
#include "scene/scenes.h"
#include "ui/common/dialogs.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/pages.h"
#include "ui/expedition/energy_offer.h"

namespace {

std::optional<CardIds> cardsToLaunch(Game& game) {
    // No value and an empty formation are different refusals: the first means that a card is no
    // longer valid, the second, equal to CardIds{}, that no card has been chosen. Each has its own
    // tip.
    const std::optional<CardIds> cards = formationCards(*game.MyPlayer);
    if (cards && *cards != CardIds{}) return cards;
    game.tips->showTips(cards ? "请先选择出战的英雄" : "阵容中有卡牌已失效，请重新选择");
    return std::nullopt;
}

}  // namespace

// tellRefusal() receives every answer, CAN_ENTER included, so it has to accept that one as well.
bool mayEnterDungeon(Game& game, int dungeonId) {
    const CAN_ENTER_DUNGEON answer = expeditions(*game.MyPlayer).canEnterDungeon(dungeonId, 1);
    tellRefusal(game, answer);
    return answer == CAN_ENTER_DUNGEON::CAN_ENTER;
}

void handleEnterDungeonTouchEvent(Game& game, int dungeonId) {
    if (mayEnterDungeon(game, dungeonId)) game.g_UIMgr->openPage(dungeon_launch_ui, {dungeonId});
}

// While the server opens the fight with a world boss, no other battle may begin: the boss's record comes by itself, and
// would be played there.
bool launchNewDungeon(Game& game, int dungeonId) {
    if (game.requests->isPending<c2s_dungeon_world_enter>()) {
        game.tips->showTips(tipText::unanswered);
        return false;
    }
    const std::optional<CardIds> cards = cardsToLaunch(game);
    if (!cards) return false;
    // Clears the chest award left from an earlier battle before the new scene starts.
    game.MyPlayer->of<CardDungeons>().chestAward = {};
    game.Manager->runScene(card_battle_scene, {dungeonId, *cards});
    return true;
}

bool RequireDungeonWorldBossEnter(Game& game, int dungeonId, int wave) {
    SceneView* scene = game.Manager->currentScene();
    if (!scene) return false;
    auto& begun = game.MyPlayer->of<CardDungeons>().begunAttack;
    // The server has already begun this attack and its first record is waiting, so no second
    // request is sent. begunAttack is emptied only after the launch succeeded; a refused launch
    // keeps the record for another try.
    if (begun && begun->dungeonId == dungeonId && begun->firstRecord) {
        if (!launchNewDungeon(game, dungeonId)) return false;
        game.Manager->entries.recv_card_battle_data(*std::exchange(begun, {})->firstRecord);
        return true;
    }
    // The formation is checked before the request, so the server isn't asked to begin a fight that
    // has no cards to show. True means only that the request was sent.
    if (!mayEnterDungeon(game, dungeonId) || !cardsToLaunch(game)) return false;
    game.requests->request(c2s_dungeon_world_enter{dungeonId, wave})
        .holds(game.dialogs->busy.during(*scene->root()))
        .then(game.life, [&game, asker = std::weak_ptr(scene->root())](const s2c_dungeon_world_enter& reply) {
            // The asking scene may be gone, or another one on its way, when the reply arrives.
            // Then, or if the launch is refused, the attack is noted without a record, as it has
            // already begun on the server.
            const bool hasLeft = asker.expired() || game.Manager->awaitsScene();
            if (hasLeft || !launchNewDungeon(game, reply.dungeon_id))
                game.MyPlayer->of<CardDungeons>().begunAttack = {reply.dungeon_id, {}};
        });
    return true;
}

void tellDungeonNews(Game& game, const Event& event) {
    const auto* news = event.as<ActiveDungeonNoticed>();
    if (!news) return;
    const ExpeditionRow* row = getDungeonCSVConfig(news->id);
    const bool isFought = row && row->type == DungeonType::WorldBoss && getCurrentDungeonId(game) == news->id;
    // Only the end of the very boss being fought closes the windows and the result panel. The tip
    // is shown for any such news.
    if (isFought && !news->isOpen) {
        game.g_UIMgr->closeAll();
        closeResultPanel(game);
    }
    game.tips->showTips(news->isOpen ? "世界Boss副本已开启" : "世界Boss副本已结束");
}
