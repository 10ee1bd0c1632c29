/*
 * Replays a recorded battle by handing the recorded operations to battle_ between initBuild and
 * initBuildEnd. From then on runs() tells whether the fight may move: startsIn_ must have run out
 * and gamePause must be off. Each change of speed or pause is also passed to the panel, so that it
 * shows the present state.
 */
#include "scene/battle/replay_scene.h"

#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "game.h"
#include "game_manager.h"
#include "scene/battle/fight_view.h"

ReplayScene::ReplayScene(Game& theGame, const ReplayData& replay)
    : BattleMainView(theGame), panel_(game, *root(), replay.attacker, replay.defender) {
    initBuild(battleSetupOf(replay), FightView::homeLand);
    battle_->addRecording(replay.op_data);
    initBuildEnd(panel_);
    panel_.speed.onTap = [this] { addSpeed(); };
    panel_.stop.onTap = [this] { stopVedio(); };
    panel_.exit.onTap = [this] {
        setTimeScale(1);
        leaveScene();
    };
}

ReplayScene::~ReplayScene() { game.host.stage.setSpeed(0); }

void ReplayScene::frameShown(double seconds) {
    // The half second of waiting doesn't run down while scenes are still changing.
    if (!game.Manager->changingScene()) startsIn_ -= seconds;
}

void ReplayScene::follow(const BattleEvent& event) {
    if (std::holds_alternative<Performed>(event)) panel_.showTroops(battle_->army().troopsLeft());
    if (!std::holds_alternative<Ended>(event)) return;
    setTimeScale(1);
    panel_.showEnd();
}

void ReplayScene::addSpeed() {
    constexpr int fastest = 3;
    // Taps go 1, 2, 3 and back to 1, since 3 % 3 + 1 is 1.
    setTimeScale(timeScale % fastest + 1);
}

// The whole stage runs faster, so that figures and effects keep up with the fight.
void ReplayScene::setTimeScale(int scale) {
    timeScale = scale;
    game.host.stage.setSpeed(scale);
    panel_.showPace(timeScale, gamePause);
}

void ReplayScene::stopVedio() {
    gamePause = !gamePause;
    view_->holdStill(gamePause);
    panel_.showPace(timeScale, gamePause);
}
