#pragma once

#include <string>
#include <string_view>

#include "common/grid.h"
#include "guideline/guide_action.h"
#include "guideline/scene_checks.h"
#include "scene/village/build_action.h"
#include "ui/common/page.h"

// Targets, tests, deeds and actions from which the step lists are put together.
namespace guide {

// Targets.
GuideTarget keyNode(std::string name);
GuideTarget widget(std::string path);  // the front-most shown one: "Btn_Attack", "operation_31/button"
GuideTarget firstRowOf(std::string list);
GuideTarget building(int type);  // the first one

// Tests.
GuideTest no(GuideTest test);
GuideTest isThere(GuideTarget target);
GuideTest inScene(SceneKind kind);
GuideTest showsPage(std::string_view key);
template <class Parameter>
GuideTest shows(const Page<Parameter>& page) {
    return showsPage(page.key);
}
GuideTest owns(int buildingType);  // it may still be a building site
GuideTest hasBuilt(int buildingType);
GuideTest hasPassed(int expedition);
GuideTest canPayFor(int shopRow);
bool fightHasEnded(Game& game);  // its result is shown, or the player is home without one
bool isRetry(Game& game);
bool offersGems(Game& game);  // for something that is missing

// Deeds.
void commit(Game& game);  // the beginner's guide goes on with its next list
void nothing(Game& game);
GuideDeed scoutingPace(int factor);  // 0 holds the clock before a fight

// Actions.
GuideActionDesc getTalkAction(std::vector<int> lines);
GuideActionDesc tap(GuideTarget target);
GuideActionDesc keepTapping(GuideTarget target, GuideTest enough);
GuideActionDesc waitFor(GuideTest awaited);    // no finger reaches the game
GuideActionDesc freeUntil(GuideTest awaited);  // without a time limit
GuideActionDesc wait(double seconds);          // no finger reaches the game
GuideActionDesc justDo(GuideDeed deed);
constexpr double untilGone = 0.3;  // a window that has closed still hides for a moment what the guide lights next
template <class Parameter>
GuideActionDesc closeWindow(const Page<Parameter>& page, GuideTarget button) {  // if it is open
    return tap(std::move(button)).unless(no(shows(page))).until(no(shows(page))).settled(untilGone);
}

// In the village.
GuideActionDesc selectBuilding(int type);  // unless it is selected
GuideActionDesc tapAction(BuildAction action);
GuideActions openShelf(int category);
GuideActionDesc chooseGoods(std::string key, MapPoint plot = {});  // the plot is proposed if it is free
GuideActionDesc confirmPlace();                                    // ends once the building is placed
GuideActionDesc awaitBuilt();                                      // waits for the building that was placed last
GuideActionDesc declineGems();
std::function<std::string(Game&)> obstacleToBuying(int shopRow);

// Towards a fight, in it, and home again.
GuideActionDesc openWarPanel();
GuideActions openExpeditionMap();                   // unless it is open
GuideActionDesc pointAtExpedition(int expedition);  // the map turns to it first
GuideActionDesc tapExpedition(int expedition);
GuideActionDesc launchExpedition();                        // the scouting clock then stands still until `fight`
GuideActions searchRaid(int target);                       // a prepared raid, without the button for the next target
GuideActionDesc fight(MapPoint finger, GuideTest counts);  // commits if `counts` holds, otherwise sets `retry`
GuideActions goHome();
GuideActionDesc closeExpeditionMap();
std::function<std::string(Game&)> obstacleToExpedition(int expedition);
std::string obstacleToRaid(Game& game);

}  // namespace guide
