/*
 * Builds the lists of actions for a new player's lessons, from talk and shopping to the first
 * fights and the naming of the village. Nothing is played here: each GL function returns a
 * StepList whose tests and deeds run later against the live game. Beside its actions a list can
 * carry a test for what stands in its way and one that tells it is needless. Plain purchases share
 * `buy`, and the two fights branch on `isRetry`.
 */
#include "guideline/beginner_lists.h"

#include <algorithm>
#include <ranges>

#include "game.h"
#include "guideline/battle_finger.h"
#include "guideline/guide_line.h"
#include "guideline/guide_steps.h"
#include "guideline/naming_window.h"
#include "player/building/building_rules.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "scene/village/village_commands.h"
#include "ui/common/window_registry.h"
#include "ui/hero/pages.h"
#include "ui/mission/pages.h"
#include "ui/shop/pages.h"

using namespace guide;

namespace {

// Each number must mean the same goods as the name its list buys, such as 15 and BuyERKD: the
// number is used to judge the price, the name to choose from the shelf.
constexpr int mineGoods = 15, storageGoods = 16, collectorGoods = 17, hutGoods = 20, heroHallGoods = 23;
// The player can't move what he places, so it is put where no building of a new village hides another.
constexpr MapPoint heroHallPlot{21, 27}, minePlot{20, 16}, storagePlot{26, 28}, hutPlot{15, 16}, collectorPlot{30, 17};
// Both have to be keys of the finger tables, since `at` throws for others: 101 gives the cell {15,
// 23}, 1005 gives {16, 15}.
constexpr int firstExpedition = 101, firstRaid = 1005;
constexpr int wordsAfterDefeat = 24;

GuideActions buy(int category, const char* goods, MapPoint plot) {
    return openShelf(category) + GuideActions{chooseGoods(goods, plot), confirmPlace().then(commit)};
}

bool hasGuard(Game& game) { return std::ranges::any_of(std::views::values(game.MyPlayer->heroes), &Hero::build_idx); }

void lookAtTownHall(Game& game) {
    const BuildRecord* hall = game.MyPlayer->buildModel.firstOf(TOWN_HALL);
    if (VillageCommands* village = game.g_UIMgr->village(); village && hall) village->lookAt(hall->serverId);
}

// An empty sentName doesn't count, or the test would hold before a name has been sent if the
// player's present one is empty too.
bool hasSentName(Game& game) {
    return !game.g_GuideLine->sentName.empty() && game.g_GuideLine->sentName == game.MyPlayer->name;
}

}  // namespace

StepList GL_1() {
    return {GuideActions{getTalkAction({1, 2, 3, 4, 5})} + buy(SHOP_ARMY, "BuyYXJT", heroHallPlot) +
                GuideActions{awaitBuilt()},
            obstacleToBuying(heroHallGoods), owns(HERO_HALL)};
}

// The hall is bought again if the server has refused it, or the player has called its building off.
StepList GL_1_1() {
    // Not made with `buy`, because that commits at the end of the confirmation; here the commit
    // waits until a hero has his post.
    GuideActions buyAgain = openShelf(SHOP_ARMY) + GuideActions{chooseGoods("BuyYXJT", heroHallPlot), confirmPlace()};
    for (GuideActionDesc& action : buyAgain) action = action.unless(owns(HERO_HALL));
    GuideActionDesc awaitHall = freeUntil(hasBuilt(HERO_HALL)).unless(hasBuilt(HERO_HALL));
    // If the hall is gone before it is finished, hasBuilt can't come true, so the wait makes sense
    // only while the hall is owned.
    awaitHall.stillCanEnd = owns(HERO_HALL);
    // With a hero already at his post only the two taps that would send one are skipped; the
    // window still opens and closes.
    const GuideActions garrison{
        awaitHall.saying("英雄祭坛还在施工，马上就好……"),
        freeUntil(isVillageAtRest).unless(isVillageAtRest),
        getTalkAction({6}),
        selectBuilding(HERO_HALL),
        tapAction(BuildAction::Garrison).until(shows(ui_HeroOperate)).settled(0.2),
        tap(firstRowOf("ListView_HeroList")).unless(hasGuard),
        tap(widget("Button_Garrison")).unless(hasGuard).until(hasGuard),
        justDo(commit),
        closeWindow(ui_HeroOperate, widget("Button_Close")),
        getTalkAction({7}),
    };
    const auto obstacle = [](Game& game) { return owns(HERO_HALL)(game) ? "" : obstacleToBuying(heroHallGoods)(game); };
    return {buyAgain + garrison, obstacle, hasGuard};
}

// A player who has found the money elsewhere can't be shown what happens without it.
StepList GL_2() {
    // The gem offer is the awaited result here, not a failure: the words 10 are spoken while it is
    // open, and only then is it declined.
    const GuideActions tooDear{chooseGoods("BuyERKD").until(offersGems).settled(0).then(commit),
                               getTalkAction({10}).aboveDialog(), declineGems()};
    return {.actions = GuideActions{getTalkAction({8, 9})} + openShelf(SHOP_RESOURCES) + tooDear,
            .needless = [](Game& game) { return owns(GOLD_MINE)(game) || canPayFor(mineGoods)(game); }};
}

StepList GL_3() {
    const GuideActions attack{tapExpedition(firstExpedition), launchExpedition(), getTalkAction({11}).unless(isRetry),
                              fight(BattleFingerPos.at(firstExpedition), hasPassed(firstExpedition))};
    const GuideActions afterVictory{closeExpeditionMap().unless(isRetry), getTalkAction({12}).unless(isRetry)};
    // When `isRetry` holds, the words 24 are spoken, and the words 11 and 12 and the closing of
    // the map are left out; otherwise it is the other way round.
    return {GuideActions{getTalkAction({wordsAfterDefeat}).unless(no(isRetry))} + openExpeditionMap() + attack +
                goHome() + afterVictory,
            obstacleToExpedition(firstExpedition)};
}

StepList GL_4() {
    return {buy(SHOP_RESOURCES, "BuyERKD", minePlot) + GuideActions{awaitBuilt()}, obstacleToBuying(mineGoods),
            owns(GOLD_MINE)};
}

StepList GL_6() {
    const auto hasThreeStars = [](Game& game) { return game.g_GuideLine->battleFlag == 3; };
    const GuideActions begin{getTalkAction({13, 14, 15}).unless(isRetry),
                             getTalkAction({wordsAfterDefeat}).unless(no(isRetry)), openWarPanel()};
    const GuideActions attack{fight(BattleFingerPos2.at(firstRaid), hasThreeStars)};
    return {begin + searchRaid(firstRaid) + attack + goHome(), obstacleToRaid};
}

StepList GL_7_0() {
    return {GuideActions{getTalkAction({16, 17})} + buy(SHOP_RESOURCES, "BuyHTCK", storagePlot),
            obstacleToBuying(storageGoods), owns(GOLD_STORAGE)};
}

// Gems don't grow back: a player who has spent them isn't kept waiting for them.
StepList GL_7_1() {
    return {.actions = {getTalkAction({18}), tap(keyNode("BtnWorkerSale")).until(shows(shop_goods_ui)).settled(),
                        chooseGoods("BuyWorker", hutPlot), confirmPlace().then(commit)},
            .needless = [](Game& game) {
                // Too few gems make the step needless here, while other purchases report an
                // obstacle: with one worker and enough gems it is played, with two workers it is
                // skipped.
                return getWorkerCount(game.MyPlayer->buildModel.buildList).all > 1 || !canPayFor(hutGoods)(game);
            }};
}

StepList GL_7_2() {
    return {GuideActions{getTalkAction({19})} + buy(SHOP_RESOURCES, "BuyCJS", collectorPlot),
            obstacleToBuying(collectorGoods), owns(WATER_COLLECTOR)};
}

StepList GL_7_3() {
    return {{getTalkAction({20}), tap(keyNode("BtnTask")).pressed(commit).until(shows(achieve_ui)).settled(),
             getTalkAction({25}), closeWindow(achieve_ui, keyNode("CloseAchieveUI"))}};
}

StepList GL_23() {
    GuideActionDesc naming = freeUntil(hasSentName).first(showRenameUI).then([](Game& game) {
        game.g_UIMgr->closePage(naming_ui.key);
        game.g_GuideLine->updateStep();
        game.g_GuideLine->showName(true);
    });
    // Once the naming window is closed no new name can be sent from it, so the wait holds only
    // while it is open.
    naming.stillCanEnd = shows(naming_ui);
    return {{getTalkAction({21}).first(lookAtTownHall), naming, getTalkAction({22, 23})}};
}
