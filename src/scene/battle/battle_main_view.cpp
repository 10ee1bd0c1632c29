#include "scene/battle/battle_main_view.h"

#include "common/text_ids.h"
#include "engine/node/stage.h"
#include "game.h"
#include "game_manager.h"
#include "scene/battle/attack_scene.h"
#include "scene/battle/battle_exits.h"
#include "scene/battle/fight_view.h"
#include "scene/battle/replay_scene.h"
#include "scene/scenes.h"
#include "ui/battle/battle_panel.h"
#include "ui/common/tips.h"

namespace {

constexpr int lastSeconds = 10;

}  // namespace

BattleMainView::BattleMainView(Game& theGame) : game(theGame), root_(makeLayer()) {
    root_->eachFrame([this](double seconds) { battleViewTick(seconds); }, "tick");
}

BattleMainView::~BattleMainView() { root_->stop("tick"); }

MapView& BattleMainView::map() { return view_->map(); }

void BattleMainView::initBuild(const BattleSetup& setup, int land) {
    view_.reset();
    battle_ = std::make_unique<Battle>(setup);
    view_ = std::make_unique<FightView>(game, *root_, *battle_, land);
    unspent_ = 0;
    onOffer_ = lootOnOffer(setup);
    shownLoot_.reset();
}

void BattleMainView::initBuildEnd(BattlePanel& panel) {
    panel_ = &panel;
    tellEvents();
    showFigures();
    view_->draw(1, 0);
}

void BattleMainView::battleViewTick(double seconds) {
    const bool goesOn = runs() && battle_->battleState() != Battle::Over;
    if (goesOn) unspent_ += seconds;
    for (; unspent_ >= battleStep; unspent_ -= battleStep) {
        battle_->step();
        tellEvents();
    }
    showFigures();
    frameShown(seconds);
    const bool isHeld = !view_->map().buildLayer().stage();
    view_->draw(static_cast<float>(unspent_ / battleStep), isHeld ? 0 : seconds);
}

void BattleMainView::tellEvents() {
    for (const BattleEvent& event : battle_->takeEvents()) {
        view_->show(event);
        showOnPanel(event);
        follow(event);
    }
    view_->stepped();
}

void BattleMainView::showOnPanel(const BattleEvent& event) {
    if (const auto* taken = std::get_if<Looted>(&event)) panel_->flyLoot(taken->loot, view_->onScreen(taken->from));
    if (const auto* won = std::get_if<StarsWon>(&event)) panel_->resetStarState(won->stars);
    if (const auto* end = std::get_if<Ended>(&event); end && end->reason == BattleEnd::Destroyed)
        game.tips->showTips(tipText::villageRazed);
}

void BattleMainView::showFigures() {
    const Battle::State state = battle_->battleState();
    const double left = state == Battle::Scouting ? battle_->waitTime() : battle_->battleTime();
    const int seconds = state == Battle::Over ? 0 : static_cast<int>(left);
    panel_->showTime(seconds, state != Battle::Over && !battle_->setup().isVedio && seconds < lastSeconds);
    panel_->setStarAndBroke(battle_->battleBroke());

    const Loot& taken = battle_->field().getResourseList;
    if (std::exchange(shownLoot_, taken) == taken) return;
    panel_->updateBattleUI({onOffer_.gold - taken.gold, onOffer_.water - taken.water, onOffer_.oil - taken.oil}, taken);
}

void BattleMainView::leaveScene() {
    root_->pauseTouches(true);
    leaveBattle(game, battle_->setup().battleType);
}

void registerBattleScenes(GameManager& manager) {
    const auto attack = [](Game& game, const auto& data) { return std::make_unique<AttackScene>(game, data); };
    manager.registerScene(battle_scene, attack);
    manager.registerScene(expedition_scene, attack);
    manager.registerScene(replay_scene,
                          [](Game& game, const ReplayData& data) { return std::make_unique<ReplayScene>(game, data); });
}
