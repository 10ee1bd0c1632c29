/*
 * Makes the targets, tests, deeds and actions that step lists are put together from. Arguments are
 * captured in closures that look at the game only when called, so a list can be made before the
 * window or building it speaks of exists. Some actions hand on state: `confirmPlace` clears
 * `lastBuilt` and `awaitBuilt` watches the building it then names, while `fight` and `searchRaid`
 * leave `retry`, `battleFlag` and `keepsShield` in the `GuideLine`. The obstacle functions give a
 * text for the player, or an empty one when they find nothing in the way.
 */
#include "guideline/guide_steps.h"

#include <fmt/format.h>

#include "battle/battle_setup.h"
#include "common/constants_rules.h"
#include "engine/tools/tour.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "game_manager.h"
#include "guideline/battle_finger.h"
#include "guideline/guide_line.h"
#include "messages/fight.h"
#include "net/requests.h"
#include "player/building/building_rules.h"
#include "player/building/shop_goods.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "player/shields.h"
#include "scene/battle/attack_scene.h"
#include "scene/map/map_targets.h"
#include "scene/village/build_main_view.h"
#include "ui/common/dialogs.h"
#include "ui/common/remedy.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/pages.h"
#include "ui/shop/pages.h"

namespace guide {
namespace {

constexpr Size buildingLight{170, 150};
constexpr float buildingRise = 24;  // of its picture over the middle of its plot

BuildMainView* village(Game& game) { return game.Manager->sceneAs<BuildMainView>(); }

// Null outside the village, and after `confirmPlace` has set `lastBuilt` to 0 until a new building
// is placed.
const BuildRecord* placedLast(Game& game) {
    return village(game) ? game.MyPlayer->buildModel.find(village(game)->newBuilding().lastBuilt) : nullptr;
}

bool showsResult(Game& game) { return isThere(keyNode("BattleResult"))(game); }

std::string obstacleToFighting(const Player& player) {
    // A hero counts only if the halls allow for one; without that, a single troop in the camps is
    // enough.
    const bool hasHero = !player.heroes.empty() && heroAllowance(player.buildModel.buildList, 0).halls > 0;
    return hasHero || !player.armyCampMgr.troopList.empty() ? "" : "没有部队了。点开训练营，练几个兵再出发。";
}

}  // namespace

GuideTarget keyNode(std::string name) {
    return [name](Game& game) {
        const Target* target = game.g_GuideLine->getKeyNode(name);
        return target ? std::optional(*target) : std::nullopt;
    };
}

GuideTarget widget(std::string path) {
    return [path](Game& game) {
        Widget* shown = shownWidget(game.host.stage, path);
        return shown ? std::optional(targetOf(*shown)) : std::nullopt;
    };
}

GuideTarget firstRowOf(std::string list) {
    return [list](Game& game) {
        auto* shown = dynamic_cast<ListView*>(shownWidget(game.host.stage, list));
        return shown ? std::optional(targetOf(*shown, 0)) : std::nullopt;
    };
}

GuideTarget building(int type) {
    return [type](Game& game) -> std::optional<Target> {
        const BuildRecord* record = game.MyPlayer->buildModel.firstOf(type);
        if (!record || !village(game)) return std::nullopt;
        Target target = buildingTarget(*game.Manager, record->serverId);
        // The old box is captured before it is replaced, and asked at each call, so the light
        // follows the plot. A plot centred on (400, 300) gives a box from (315, 249) to (485,
        // 399), whatever its own size.
        target.box = [plot = target.box]() -> std::optional<Rect> {
            const auto box = plot();
            if (!box) return std::nullopt;
            const Vec2 half{buildingLight.width / 2, buildingLight.height / 2};
            return Rect{box->centre() + Vec2{0, buildingRise} - half, buildingLight};
        };
        return target;
    };
}

GuideTest no(GuideTest test) {
    return [test](Game& game) { return !test(game); };
}

GuideTest isThere(GuideTarget target) {
    return [target](Game& game) {
        const auto found = target(game);
        return found && found->box();
    };
}

GuideTest inScene(SceneKind kind) {
    return [kind](Game& game) { return isInScene(game, kind); };
}

// Only a view of the key is captured, so its characters must outlive the test, as those of a
// literal do.
GuideTest showsPage(std::string_view key) {
    return [key](Game& game) { return game.g_UIMgr->isOpen(key); };
}

// True from the moment the building has a record, even at level 0 while it is being built;
// `hasBuilt` needs a level above 0.
GuideTest owns(int buildingType) {
    return [buildingType](Game& game) { return game.MyPlayer->buildModel.firstOf(buildingType) != nullptr; };
}

GuideTest hasBuilt(int buildingType) {
    return [buildingType](Game& game) { return game.MyPlayer->buildModel.levelOf(buildingType) > 0; };
}

GuideTest hasPassed(int expedition) {
    return [expedition](Game& game) { return expeditions(*game.MyPlayer).isDungeonPassed(expedition); };
}

GuideTest canPayFor(int shopRow) {
    return [shopRow](Game& game) {
        const ShopRow* goods = g_CSVHashConfig.shop.find(shopRow);
        return goods && !checkResourseEnough(*game.MyPlayer, priceOf(*game.MyPlayer, *goods));
    };
}

// Without the second test, a result closed between two polls would leave `fight` waiting on, as it
// has no time limit.
bool fightHasEnded(Game& game) { return showsResult(game) || isInScene(game, ST_MAIN); }

bool isRetry(Game& game) { return game.g_GuideLine->retry; }

bool offersGems(Game& game) { return game.dialogs->shoppingPanel() != nullptr; }

void commit(Game& game) { game.g_GuideLine->updateStep(); }

void nothing(Game&) {}

GuideDeed scoutingPace(int factor) {
    return [factor](Game& game) {
        if (auto* scene = game.Manager->sceneAs<AttackScene>()) scene->waitFactor = factor;
    };
}

GuideActionDesc getTalkAction(std::vector<int> lines) {
    GuideActionDesc action;
    action.lines = std::move(lines);
    return action;
}

GuideActionDesc tap(GuideTarget target) {
    GuideActionDesc action;
    action.keynode = std::move(target);
    return action;
}

GuideActionDesc keepTapping(GuideTarget target, GuideTest enough) {
    GuideActionDesc action = tap(std::move(target)).until(std::move(enough));
    action.touch = GuideTouch::multiTouch;
    return action;
}

GuideActionDesc waitFor(GuideTest awaited) { return GuideActionDesc().until(std::move(awaited)); }

GuideActionDesc freeUntil(GuideTest awaited) {
    GuideActionDesc action = waitFor(std::move(awaited));
    action.touch = GuideTouch::fullInteraction;
    // The player may take as long as he likes; with the usual limit he would be released after 20
    // seconds.
    action.timeLimit.reset();
    return action;
}

GuideActionDesc wait(double seconds) { return GuideActionDesc().settled(seconds); }

GuideActionDesc justDo(GuideDeed deed) { return GuideActionDesc().then(std::move(deed)); }

GuideActionDesc selectBuilding(int type) {
    // Looks up the same first building of the type as `building` does, so the tap and the test
    // can't speak of two different ones.
    const auto isSelected = [type](Game& game) {
        const BuildRecord* record = game.MyPlayer->buildModel.firstOf(type);
        return record && village(game) && village(game)->map().selection.chosen() == record->serverId;
    };
    return tap(building(type)).unless(isSelected).until(isSelected).settled(0.3);
}

GuideActionDesc tapAction(BuildAction action) {
    return tap(widget(fmt::format("operation_{}/button", static_cast<int>(action))));
}

GuideActions openShelf(int category) {
    return {tap(keyNode("ButtonShop")).until(shows(shop_ui)).settled(0.2),
            tap(keyNode(fmt::format("btnShop{}", category))).until(shows(shop_goods_ui)).settled()};
}

GuideActionDesc chooseGoods(std::string key, MapPoint plot) {
    return tap(keyNode(std::move(key)))
        .withMask("res/mask2.png")
        .first([plot](Game& game) {
            if (village(game)) village(game)->newBuilding().g_BuildGuidePosition = plot;
        })
        .until([](Game& game) { return village(game) && village(game)->newBuilding().active(); })
        .settled(untilGone);
}

GuideActionDesc confirmPlace() {
    GuideActionDesc action = tap(keyNode("ConfirmBuild"));
    action.indicatorDir = ArrowSide::Right;  // the button that cancels stands on its left
    return action
        .first([](Game& game) {
            // Otherwise a building from an earlier lesson would fulfil the test at once, before
            // this one is placed.
            if (village(game)) village(game)->newBuilding().lastBuilt = 0;
        })
        .until([](Game& game) { return placedLast(game) != nullptr; });
}

GuideActionDesc awaitBuilt() {
    GuideActionDesc action = waitFor([](Game& game) { return placedLast(game) && placedLast(game)->lev > 0; });
    // If the building is gone or the village left, waiting is pointless and the player is released
    // before the time limit.
    action.stillCanEnd = [](Game& game) { return placedLast(game) != nullptr; };
    return action.saying("工人正在施工，马上就好……").settled();
}

GuideActionDesc declineGems() {
    return tap(widget("Button_Close")).aboveDialog().unless(no(offersGems)).doing([](Game& game) {
        game.dialogs->endShoppingPopup();
    });
}

std::function<std::string(Game&)> obstacleToBuying(int shopRow) {
    return [shopRow](Game& game) -> std::string {
        const Player& player = *game.MyPlayer;
        const ShopRow* goods = g_CSVHashConfig.shop.find(shopRow);
        if (!goods) return "";
        // The order decides which text is seen: first a busy builder, then whatever else forbids
        // the building, and the price only when nothing does.
        const Missing missing = checkBuild(player.buildModel, goods->itemvalue);
        if (missing.what == Missing::Builder) return "工人都在忙，等他们腾出手来再接着盖。";
        const Missing lacks = missing ? missing : checkResourseEnough(player, priceOf(player, *goods));
        return lacks ? fmt::format("{}，还盖不了{}。", reasonOf(lacks), goods->itemname) : "";
    };
}

GuideActionDesc openWarPanel() {
    const GuideTest isOpen = isThere(widget("Panel_War_2rd"));
    return tap(widget("Btn_Attack")).unless(isOpen).until(isOpen).settled(0.2);
}

GuideActions openExpeditionMap() {
    const GuideTest isOpen = shows(dungeon_map_ui);
    // `unless` adds to the reasons, so the first action is skipped if either the panel or the map
    // is open.
    return {openWarPanel().unless(isOpen), tap(widget("Button_Dungeon")).unless(isOpen).until(isOpen).settled()};
}

// Opens the map on the expedition as the action begins. There is no test, so the action is over
// with the tap; `tapExpedition` adds the wait for the launch page.
GuideActionDesc pointAtExpedition(int expedition) {
    return tap(keyNode(expeditionPointKey(expedition))).first([expedition](Game& game) {
        game.g_UIMgr->openPage(dungeon_map_ui.with({expedition}).atOnce());
    });
}

GuideActionDesc tapExpedition(int expedition) {
    return pointAtExpedition(expedition).until(shows(expedition_launch_ui)).settled(0.2);
}

GuideActionDesc launchExpedition() {
    return tap(keyNode("ExpeditionAttack")).until(inScene(ST_FB_BATTLE)).then(scoutingPace(0));
}

// A player with a shield is first asked whether the raid may end it.
GuideActions searchRaid(int target) {
    const GuideTest isAsked = [](Game& game) { return game.dialogs->popupPanel() != nullptr; };
    const GuideTest isOpen = inScene(ST_QOR_BATTLE);
    GuideActionDesc awaitRaid = freeUntil(isOpen).then([](Game& game) {
        if (Widget* next = shownWidget(game.host.stage, "Button_Next")) next->setVisible(false);
    });
    // While the question stands, the request is out or the scene changes, the raid may still come.
    // After that the search has come to nothing: the player is released, and a shield that still
    // runs is taken as his wish to keep it, which `obstacleToRaid` then respects.
    awaitRaid.stillCanEnd = [isAsked](Game& game) {
        if (isAsked(game) || game.requests->isPending<c2s_role_find_match>() || game.Manager->changingScene())
            return true;
        game.g_GuideLine->keepsShield = shieldSecondsLeft(*game.MyPlayer) > 0;
        return false;
    };
    return {tap(widget("Button_Loot"))
                .doing([target](Game& game) { game.Manager->entries.findMatch(std::to_string(target)); })
                .until([=](Game& game) { return isAsked(game) || isOpen(game); }),
            awaitRaid};
}

GuideActionDesc fight(MapPoint finger, GuideTest counts) {
    return freeUntil(fightHasEnded)
        .first(scoutingPace(1))
        .first([finger](Game& game) {
            // Back to none, so that the stars of an earlier fight aren't taken for this one's.
            game.g_GuideLine->battleFlag = -1;
            game.g_GuideLine->finger().showBattleHelpFinger(finger);
        })
        .then([counts](Game& game) {
            GuideLine& guide = *game.g_GuideLine;
            // `counts` is asked before `battleFlag` goes to 0, as it may read the stars. If the
            // fight doesn't count, the step stays: `GuideLine` plays the list again and keeps
            // `retry` true for it. If it does, the lesson is committed here, and the actions after
            // it still play.
            guide.retry = !counts(game);
            if (!guide.retry) guide.updateStep();
            guide.battleFlag = 0;
            guide.finger().removeBattleHelpFinger();
        });
}

// A quick player may be on his way home before the guide sees the result: its tap is then skipped.
GuideActions goHome() {
    GuideActionDesc back = tap(keyNode("ButtonAttackResultBack")).unless(no(showsResult));
    back.noMask = true;  // the result is there to be enjoyed
    back.indicatorDir = ArrowSide::Right;
    return {back, waitFor([](Game& game) { return isInScene(game, ST_MAIN) && !game.Manager->changingScene(); })};
}

GuideActionDesc closeExpeditionMap() { return closeWindow(dungeon_map_ui, keyNode("CloseFBLaunch")); }

std::function<std::string(Game&)> obstacleToExpedition(int expedition) {
    return [expedition](Game& game) -> std::string {
        // Only a lack of energy is named from this answer; any other leads on to the check of hero
        // and troops.
        const CAN_ENTER_DUNGEON answer = expeditions(*game.MyPlayer).canEnterDungeon(expedition, 1);
        if (answer == CAN_ENTER_DUNGEON::ENERGY_NOT_ENOUGH) return "体力不够了。歇一会儿，恢复了再出发。";
        return obstacleToFighting(*game.MyPlayer);
    };
}

std::string obstacleToRaid(Game& game) {
    const Player& player = *game.MyPlayer;
    // The town hall level picks the price of a search. Gold equal to it is enough: at a price of
    // 100, 100 passes and 99 doesn't.
    if (jq_config_search_cast[player.buildModel.townHallLevel()] > player.gold)
        return "寻找对手要花黑铁。先到矿洞收一些吧。";
    // `keepsShield` needn't be cleared here: once the shield has run out, the second test fails.
    if (game.g_GuideLine->keepsShield && shieldSecondsLeft(player) > 0)
        return "护盾留着也好。等它结束了，阿银再陪您去掠夺。";
    return obstacleToFighting(player);
}

}  // namespace guide
