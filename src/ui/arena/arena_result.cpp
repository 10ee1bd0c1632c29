/*
 * Loads the result layout over a scene and fills it once from a finished battle. The outcome is
 * judged from the local player's side, and that one flag picks the picture, the form of the two
 * gains and the music. Nothing is kept afterwards; the buttons hold copies of the callbacks.
 */
#include "ui/arena/arena_result.h"

#include <string>

#include "common/constants_card.h"
#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "messages/cardpvp.h"
#include "player/player.h"
#include "ui/common/depths.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window_effects.h"

namespace {

constexpr const char* layout = "res/ui/newui/pvp_result.json";
constexpr float countingSeconds = 0.8f;

// Somebody who is neither side sees the fight as the attacker does.
bool isVictoryFor(std::int64_t player, const s2c_card_pvp_battle& battle) {
    // If 9 attacks 7, player 7 has won when victory is opposingCamp, while 9 and any onlooker need
    // ownCamp.
    const bool defends = player == battle.def.role_id && player != battle.atk.role_id;
    return battle.victory == (defends ? opposingCamp : ownCamp);
}

// A loss leaves a plain 0 beside a red arrow turned upside down, whatever gain holds; only a win
// counts up.
void showGain(Label& label, ImageView& arrow, bool won, int gain) {
    label.setText("0");
    if (!won) {
        arrow.setColor({255, 0, 0});
        arrow.setRotation(180);
        return;
    }
    // The gain is captured by value because the action runs after this function has returned. The
    // product is cut to a whole number: with a gain of 25, a share of 0.5 shows +12 and a share of
    // 1 shows +25.
    label.run(follow(countingSeconds, [gain](Node& counted, float share) {
        static_cast<Label&>(counted).setText("+" + std::to_string(static_cast<long long>(double{share} * gain)));
    }));
}

}  // namespace

void showArenaResult(Game& game, Node& scene, const ArenaResult& result) {
    const s2c_card_pvp_battle& battle = result.battle;
    Widget& root = scene.add(game.host.ui.load(layout), depths::hud);
    const Bind bind(game.host.ui, root, layout);
    const bool won = isVictoryFor(game.MyPlayer->pId, battle);
    bind.widget("Image_Win").setVisible(won);
    bind.widget("Image_Failed").setVisible(!won);
    // The Main widgets belong to the attacker and the Target widgets to the defender, even when
    // the local player defends.
    bind.label("Label_MainName").setText(battle.atk.role_name);
    bind.label("Label_TargetName").setText(battle.def.role_name);
    showLeague(bind("Panel_CupMain"), battle.atk.role_pvplvl);
    showLeague(bind("Panel_CupTarget"), battle.def.role_pvplvl);
    bind.label("Label_MainDamage").setNumber(result.attackerDamage);
    bind.label("Label_TargetDamage").setNumber(result.defenderDamage);
    showGain(bind("Label_HonourChangeValue"), bind("Image_HonourChange"), won, battle.honor);
    showGain(bind("Label_CupChangeValue"), bind("Image_CupChange"), won, battle.pvplvl);
    bind.widget("Button_Replay").onTap = result.replay;
    bind.widget("Button_Exit").onTap = result.exit;
    popUp(root, bind.widget("Panel_Frame"));
    game.Manager->playGameMusic(ENUM_SCENE_TYPE::CardArenaBattle, won ? victoryMusic : defeatMusic);
}
