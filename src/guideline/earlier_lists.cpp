/*
 * Builds the lists of lessons that are played by name, in the village, in expeditions and raids,
 * and in a replay. `earlierLists` ties each name to the function that makes its list; that
 * function puts it together from shared pieces, such as `enter` for a building's window, `train`,
 * `leadExpedition` and `leadRaid`. The tests and deeds in a list run later, after the function has
 * returned, so their lambdas hold copies of what they need. Some deeds open a page or press a
 * button directly where the player's tap alone wouldn't lead to the right window.
 */
#include "guideline/earlier_lists.h"

#include <fmt/format.h>

#include <memory>

#include "common/level_row.h"
#include "config/tables.h"
#include "engine/node/stage.h"
#include "engine/tools/tour.h"
#include "game.h"
#include "game_manager.h"
#include "guideline/battle_finger.h"
#include "guideline/guide_line.h"
#include "guideline/guide_steps.h"
#include "hero/equipment.h"
#include "player/army/research.h"
#include "player/army/training.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "scene/battle/replay_scene.h"
#include "scene/village/village_commands.h"
#include "ui/army/pages.h"
#include "ui/building/pages.h"
#include "ui/common/dialogs.h"
#include "ui/common/window_registry.h"
#include "ui/earlier/pages.h"
#include "ui/expedition/pages.h"
#include "ui/hero/pages.h"
#include "ui/shop/pages.h"

using namespace guide;

namespace {

constexpr int storageGoods = 16, sweptExpedition = 105, sweeps = 3;
constexpr int wordsAfterDefeat = 46;
constexpr MapPoint edgeOfTheMap{3, 20};  // for an expedition that has no cell of its own

bool always(Game&) { return true; }

// The target is looked up when the deed runs, not when the list is made; if it isn't there,
// nothing is pressed.
GuideDeed pressing(GuideTarget target) {
    return [target](Game& game) {
        if (const auto found = target(game)) found->press();
    };
}

GuideActions buy(int category, const char* goods) {
    return openShelf(category) + GuideActions{chooseGoods(goods), confirmPlace().pressed(commit), awaitBuilt()};
}

template <class Parameter>
GuideActions enter(int type, BuildAction action, const Page<Parameter>& page) {
    return {selectBuilding(type), tapAction(action).until(shows(page)).settled(0.2)};
}

GuideTest isUpgrading(int type) {
    return [type](Game& game) {
        const BuildRecord* record = game.MyPlayer->buildModel.firstOf(type);
        return record && record->isUpgrading();
    };
}

int levelOfFirst(Game& game, int type) {
    const BuildRecord* record = game.MyPlayer->buildModel.firstOf(type);
    return record ? record->lev : 0;
}

// The laboratory's first troop that an expedition unlocks; those before it are known from the start.
struct LockedTroop {
    int type = 0, expedition = 0;
};
LockedTroop firstLockedTroop() {
    // The order of `researchable` decides which troop is first. Only the row of level 1 is read,
    // and a troop without that row or with a dungeon_id of 0 is passed over.
    for (const int type : researchable(BARRACK))
        if (const LabRow* row = g_CSVHashConfig.lab.find(levelRow(type, 1)); row && row->dungeon_id)
            return {type, row->dungeon_id};
    return {};
}

// A troop of type 7, for example, has its button at tech_7/btn_trainarmy.
GuideTarget cardOf(LockedTroop troop) { return widget(fmt::format("tech_{}/btn_trainarmy", troop.type)); }

GuideActionDesc closeLaboratory() { return closeWindow(lab_ui, widget("Button_close")); }

// Counts only the first barrack. Without one, or while barrackMgr has none for it, the answer is
// 0, which `train` takes as an empty queue.
int queuedHousing(Game& game) {
    const Player& player = *game.MyPlayer;
    const BuildRecord* record = player.buildModel.firstOf(BARRACK);
    const Barrack* barrack = record ? player.barrackMgr.getBarrack(record->serverId) : nullptr;
    return barrack ? getCurTrainingNum(player, *barrack) : 0;
}

// A troop card orders what was counted on it once its finger is gone, so the guide takes the fingers away.
void endLongPress(Game& game) {
    Stage& stage = game.host.stage;
    // The loop runs over a copy, because cancelling a touch can change the stage's own list.
    for (const Touch& touch : std::vector(stage.touches())) stage.touchCancel(touch.id);
}

// The long press must end before the commit, as the card places its order only then; `then` runs
// its deeds in the order they are chained. With train(6) the tapping goes on until the queue
// counts 6 or more, and the window is closed after btn_complete has brought the count to 0.
GuideActions train(int housing) {
    const auto hasEnough = [housing](Game& game) { return queuedHousing(game) >= housing; };
    const auto isEmpty = [](Game& game) { return queuedHousing(game) == 0; };
    return enter(BARRACK, BuildAction::Train, barrack_ui) +
           GuideActions{keepTapping(keyNode("ButtonTrainArmy1"), hasEnough).then(endLongPress).then(commit),
                        tap(widget("btn_complete")).until(isEmpty), closeWindow(barrack_ui, widget("btn_close"))};
}

GuideActions introduce(std::vector<int> lines) {
    return {getTalkAction({wordsAfterDefeat}).unless(no(isRetry)), getTalkAction(std::move(lines)).unless(isRetry)};
}

// After a defeat the expedition map is still open: `openExpeditionMap` skips the way to it.
GuideActions leadExpedition(int expedition) {
    // Uses `find` rather than `at`, since GL_8 takes its expedition from a table and it may have
    // no cell here: 103 gives {27, 19}, a number outside 101 to 105 gives edgeOfTheMap.
    const auto cell = BattleFingerPos.find(expedition);
    const GuideActions attack{
        tapExpedition(expedition), launchExpedition(),
        fight(cell == BattleFingerPos.end() ? edgeOfTheMap : cell->second, hasPassed(expedition))};
    return openExpeditionMap() + attack + goHome();
}

GuideActions leaveMapAfterVictory() { return {closeExpeditionMap().unless(isRetry)}; }

// The target must be a key of BattleFingerPos2, or `at` throws std::out_of_range. 1002 has no cell
// there, so GL_13 puts its raid together without this function.
GuideActions leadRaid(int target, GuideTest counts) {
    return GuideActions{openWarPanel()} + searchRaid(target) +
           GuideActions{fight(BattleFingerPos2.at(target), std::move(counts))} + goHome();
}

void offerRetreat(Game& game) {
    const Question question{"提示", "敌人过于强大，进攻可能导致损失，是否取消进攻？", "撤退", "继续进攻"};
    // The button is looked up at the time of the answer. The callback keeps only a reference to
    // the game, which must outlive the popup.
    game.dialogs->showPopup(question, [&game] { pressing(widget("Button_Exit"))(game); });
}

// Also false before the replay scene is up, so GL_11_1 waits for that scene before it asks.
bool replayRuns(Game& game) {
    const auto* replay = game.Manager->sceneAs<ReplayScene>();
    return replay && replay->battle().battleState() != Battle::Over;
}

GuideDeed enableReplayButtons(bool enabled) {
    return [enabled](Game& game) {
        for (const char* name : {"Button_Exit", "Button_Stop", "Button_PlayMode"})
            if (Widget* button = shownWidget(game.host.stage, name)) {
                button->setEnabled(enabled);
                button->setGray(!enabled);
            }
    };
}

}  // namespace

// Holds functions, not finished lists, so each call of `make` gives a fresh one: GL_10 gets a new
// counter and GL_8 looks up its troop again. The table is filled at the first call and then stays
// the same, so references to it remain valid.
const std::vector<EarlierList>& earlierLists() {
    static const std::vector<EarlierList> all{
        {"GL_5", GL_5},   {"GL_8", GL_8},   {"GL_8_1", GL_8_1},   {"GL_8_2", GL_8_2},   {"GL_8_3", GL_8_3},
        {"GL_9", GL_9},   {"GL_10", GL_10}, {"GL_11", GL_11},     {"GL_11_1", GL_11_1}, {"GL_12", GL_12},
        {"GL_13", GL_13}, {"GL_14", GL_14}, {"GL_15", GL_15},     {"GL_15_1", GL_15_1}, {"GL_15_2", GL_15_2},
        {"GL_16", GL_16}, {"GL_17", GL_17}, {"GL_18", GL_18},     {"GL_18_1", GL_18_1}, {"GL_19", GL_19},
        {"GL_20", GL_20}, {"GL_21", GL_21}, {"GL_21_1", GL_21_1}, {"GL_22", GL_22}};
    return all;
}

StepList GL_5() {
    const GuideActions tooDear{chooseGoods("BuyHTCK").until(offersGems).then(commit),
                               getTalkAction({14, 15}).aboveDialog(), declineGems()};
    // The obstacle is reversed here: a player who can pay would see no gem offer, and the lesson
    // would wait for one in vain.
    return {GuideActions{getTalkAction({13})} + openShelf(SHOP_RESOURCES) + tooDear,
            [](Game& game) { return canPayFor(storageGoods)(game) ? "这一课要等买不起黑铁仓库的时候再上。" : ""; }};
}

StepList GL_9() { return {GuideActions{getTalkAction({22, 23})} + buy(SHOP_RESOURCES, "BuyHTCK")}; }

// An upgrade may take hours, so the player is free meanwhile.
StepList GL_10() {
    // Shared, because the deed that notes the level and the test that compares with it are
    // separate lambdas, copied with their actions and called after GL_10 has returned.
    const auto before = std::make_shared<int>();
    GuideActionDesc awaitLevel = freeUntil([before](Game& game) { return levelOfFirst(game, GOLD_MINE) > *before; });
    awaitLevel.stillCanEnd = isUpgrading(GOLD_MINE);
    // The level is noted before the tap, so even a quick upgrade counts: with 2 noted, the wait
    // ends at level 3.
    const GuideActions upgrade{tap(widget("Button_upgrade"))
                                   .first([before](Game& game) { *before = levelOfFirst(game, GOLD_MINE); })
                                   .until(no(shows(build_info_ui))),
                               awaitLevel.saying("矿洞正在升级，等它完工……").then(commit)};
    return {GuideActions{getTalkAction({24})} + enter(GOLD_MINE, BuildAction::Upgrade, build_info_ui) + upgrade};
}

StepList GL_11() { return {GuideActions{getTalkAction({25})} + buy(SHOP_DEFENCE, "BuyJNP")}; }

StepList GL_12() {
    return {GuideActions{getTalkAction({26})} + enter(TOWN_HALL, BuildAction::Upgrade, build_info_ui) +
            GuideActions{getTalkAction({27}), closeWindow(build_info_ui, widget("BTN_close")).then(commit)}};
}

StepList GL_22() {
    // Two answers are possible. If the upgrade starts, the commit follows at once; if gems are
    // offered, that commit is skipped and goes with the press of the offer's confirmation instead.
    const auto isAnswered = [](Game& game) { return isUpgrading(TOWN_HALL)(game) || offersGems(game); };
    const GuideActions upgrade{tap(widget("Button_upgrade")).until(isAnswered), justDo(commit).unless(offersGems),
                               tap(widget("Button_Confirm")).aboveDialog().unless(no(offersGems)).pressed(commit),
                               getTalkAction({42})};
    return {GuideActions{getTalkAction({41})} + enter(TOWN_HALL, BuildAction::Upgrade, build_info_ui) + upgrade};
}

StepList GL_8_1() {
    return {GuideActions{getTalkAction({19})} + enter(LABORATORY, BuildAction::Research, lab_ui) +
            GuideActions{tap(cardOf(firstLockedTroop())).then(commit), closeLaboratory()}};
}

// A research that starts leads back to the laboratory; when it is refused, the troop's sheet is still open.
StepList GL_17() {
    // The commit goes with the press, so it is made whether the research then starts or is
    // refused.
    const GuideActions research{tap(keyNode("QoRTechItem_item_btn_trainarmy")).until(shows(army_info_ui)).settled(0.2),
                                tap(keyNode("armyinfo_json_Button_upgrade")).pressed(commit).settled(0.2),
                                closeWindow(army_info_ui, widget("BTN_close")), closeLaboratory()};
    return {enter(LABORATORY, BuildAction::Research, lab_ui) + research};
}

StepList GL_8_2() { return {GuideActions{getTalkAction({20})} + train(6)}; }

StepList GL_15_1() { return {GuideActions{getTalkAction({30})} + train(6)}; }

StepList GL_21() { return {train(15)}; }

// The smithy's own window has no page for wearing, so the guide makes its button open the window that has one.
StepList GL_15() {
    // `doing` puts this in place of the button's own press: the building is deselected first, and
    // then the hero window opens instead of the smithy's.
    const auto openFramework = [](Game& game) {
        if (VillageCommands* village = game.g_UIMgr->village()) village->clearSelection();
        game.g_UIMgr->openPage(ui_HeroFramework);
    };
    const GuideTest showsPiece = isThere(widget("Panel_ChoseEquip"));
    return {{selectBuilding(SMITHY),
             tapAction(BuildAction::Smithy).doing(openFramework).until(shows(ui_HeroFramework)).settled(0.2),
             tap(firstRowOf("ScrollView_EquipList")).until(showsPiece).settled(0.2),
             tap(keyNode("WearEquip")).until(no(showsPiece)).then(commit),
             closeWindow(ui_HeroFramework, keyNode("CloseHeroFramework"))},
            [](Game& game) { return equipStacks(game.MyPlayer->equips, false).empty() ? "背包里还没有装备。" : ""; }};
}

StepList GL_19() {
    const GuideActions evolve{tap(firstRowOf("ListView_HeroList")),
                              tap(widget("CheckBox_Skill")).settled(1),
                              tap(widget("Button_GoToUpGrade")).until(shows(ui_HeroDevelop)).settled(1),
                              tap(keyNode("hero_develop_json_Button_Control1")).then(commit),
                              closeWindow(ui_HeroDevelop, widget("Button_Close")),
                              closeWindow(ui_HeroOperate, widget("Button_Close"))};
    return {GuideActions{getTalkAction({36, 37})} + enter(HERO_HALL, BuildAction::Garrison, ui_HeroOperate) + evolve};
}

// Without the guide, this button leads to the league pages of the clan window.
StepList GL_20() {
    const auto openLeague = [](Game& game) { game.g_UIMgr->openPage(league_ui, LeagueTab::MyLeague); };
    return {{getTalkAction({38, 39}), tap(widget("Btn_League")).doing(openLeague).until(shows(league_ui)).then(commit),
             closeWindow(league_ui, keyNode("LeagueCloseButton"))}};
}

StepList GL_8() {
    const LockedTroop troop = firstLockedTroop();
    const auto isAsked = [](Game& game) { return game.dialogs->popupPanel() != nullptr; };
    // Tapping the locked troop's card brings up a question, and confirming it opens the expedition
    // map. `leadExpedition` then finds the map open and goes straight to the expedition.
    GuideActions ask = enter(LABORATORY, BuildAction::Research, lab_ui) +
                       GuideActions{tap(cardOf(troop)).until(isAsked),
                                    tap(widget("Button_Confirm")).aboveDialog().until(shows(dungeon_map_ui)).settled()};
    // After a defeat the map is still open, so the way through the laboratory is left out.
    for (GuideActionDesc& action : ask) action = action.unless(isRetry);
    return {GuideActions{getTalkAction({18}).unless(no(isRetry))} + ask + leadExpedition(troop.expedition) +
                leaveMapAfterVictory(),
            obstacleToExpedition(troop.expedition)};
}

StepList GL_14() {
    return {introduce({28, 29}) + leadExpedition(103) + leaveMapAfterVictory(), obstacleToExpedition(103)};
}

StepList GL_16() {
    return {introduce({31, 32}) + leadExpedition(104) + leaveMapAfterVictory(), obstacleToExpedition(104)};
}

StepList GL_18() { return {introduce({33}) + leadExpedition(sweptExpedition), obstacleToExpedition(sweptExpedition)}; }

// A player with full storages is first asked whether the loot may be lost.
StepList GL_18_1() {
    const auto openSweep = [](Game& game) {
        game.g_UIMgr->openPage(expedition_strafe_ui, {sweptExpedition, sweeps});
        game.g_UIMgr->closePage(expedition_launch_ui.key);
    };
    const GuideTest isAsked = [](Game& game) { return game.dialogs->popupPanel() != nullptr; };
    const GuideTest showsLoot = shows(expedition_strafe_ret_ui);
    // The two `unless` tests add up: the attack button is pressed for the player only when neither
    // the map nor Panel_War_2rd is shown.
    const GuideActions begin{
        getTalkAction({34, 35}),
        justDo(pressing(widget("Btn_Attack"))).unless(shows(dungeon_map_ui)).unless(isThere(widget("Panel_War_2rd")))};
    // The tap on SweepStart ends with either the question or the loot. Without a question the
    // confirmation is skipped; with one it is tapped and the loot awaited, so in both cases the
    // commit comes after the loot is shown.
    const GuideActions sweep{
        tapExpedition(sweptExpedition),
        tap(keyNode("ExpeditionSweep")).doing(openSweep).until(shows(expedition_strafe_ui)).settled(),
        tap(keyNode("SweepStart")).until([=](Game& game) { return isAsked(game) || showsLoot(game); }),
        tap(widget("Button_Confirm")).aboveDialog().unless(no(isAsked)).until(showsLoot),
        justDo(commit),
        closeWindow(expedition_strafe_ret_ui, keyNode("SweepTakeAward")),
        closeExpeditionMap()};
    return {begin + openExpeditionMap() + sweep};
}

StepList GL_8_3() {
    const auto isWon = [](Game& game) { return game.g_GuideLine->battleFlag > 0; };
    return {introduce({21}) + leadRaid(1001, isWon), obstacleToRaid};
}

// The scouting clock stands still until the answer, or a slow reader would be asked in the middle of the fight.
StepList GL_13() {
    const auto isAnswered = [](Game& game) { return !game.dialogs->popupPanel(); };
    // The order matters: the pace is 0 from the start until the popup is gone, through the 3
    // seconds and the words 45. `offerRetreat` runs at the beginning of the wait, because without
    // a popup isAnswered already holds and the wait would end at once. The pace has to go back to
    // 1, or scouting would stay stopped.
    const GuideActions offer{justDo(scoutingPace(0)),
                             wait(3),
                             getTalkAction({45}),
                             freeUntil(isAnswered).first(offerRetreat).then(scoutingPace(1)),
                             waitFor(inScene(ST_MAIN)).unless(inScene(ST_QOR_BATTLE)),
                             justDo(commit),
                             freeUntil(fightHasEnded)};
    return {GuideActions{openWarPanel()} + searchRaid(1002) + offer + goHome(), obstacleToRaid};
}

StepList GL_15_2() { return {leadRaid(1003, always), obstacleToRaid}; }

StepList GL_21_1() {
    return {GuideActions{getTalkAction({40})} + leadRaid(1004, always) + GuideActions{closeExpeditionMap()},
            obstacleToRaid};
}

StepList GL_11_1() {
    // The replay is asked for only when its scene isn't up yet, as the request belongs to an
    // action that is skipped otherwise.
    const auto askForIt = [](Game& game) { game.Manager->entries.sendBattleVedio(0, 0, true); };
    GuideActionDesc leave = tap(keyNode("ButtonExitBattle")).until(inScene(ST_MAIN));
    leave.endsAnyway = inScene(ST_MAIN);
    return {{waitFor(inScene(ST_VIDEO_BATTLE)).unless(inScene(ST_VIDEO_BATTLE)).first(askForIt).then(commit),
             freeUntil(no(replayRuns))
                 .unless(no(replayRuns))
                 .first(enableReplayButtons(false))
                 .then(enableReplayButtons(true)),
             leave}};
}
