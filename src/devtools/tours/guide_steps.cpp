// The tutorial, as a player follows it: "guide" is where it points.
#include <fmt/format.h>

#include "devtools/tours/game_tour.h"
#include "guideline/guide_line.h"
#include "guideline/naming_window.h"
#include "ui/common/window_registry.h"

namespace {

// Game time, not real time: it is the atMost of the passUntil below, so a fight that lasts longer
// fails the tour.
constexpr double longestFight = 240;  // seconds

// Waits until the guide points at something, and taps there. False once `hasArrived`, and where a tap is not enough.
bool tapOnce(GameTour& tour, const std::function<bool()>& hasArrived) {
    // Both references are taken anew on each call, as the tour may have moved to another client
    // since the last tap.
    const GuideLine& guide = *tour.game().g_GuideLine;
    Stage& stage = tour.client->stage;
    // The naming window wants typed text, so tapping stops there. Once sentName is filled, the
    // window no longer counts and the guide can be followed further.
    const auto asksForName = [&] { return guide.sentName.empty() && tour.game().g_UIMgr->isOpen(naming_ui.key); };
    const auto isOver = [&] { return hasArrived() || !guide.isRunning() || asksForName(); };
    if (!tour.play.passUntil([&] { return isOver() || (guide.pointsAt() && !stage.blocker.blocking()); }, longestFight))
        throw TourFailure(fmt::format("the guide points at nothing in step {}", guide.step));
    // passUntil is also true when the way is over, so this asks again which of the two ended the
    // wait. Past this line pointsAt() holds something.
    if (isOver()) return false;
    stage.touchDown(0, guide.pointsAt()->centre());
    // The finger stays down for one whole frame, so that the press and the release fall into
    // different frames.
    tour.play.step();
    stage.touchUp(0);
    tour.play.pass(0.15);
    return true;
}

// Returns quietly when the guide stops running or asks for a name, even if hasArrived is still
// false. A step that needs to know must check afterwards.
void follow(GameTour& tour, const std::function<bool()>& hasArrived) {
    constexpr int mostTaps = 300;
    for (int taps = 0; tapOnce(tour, hasArrived); ++taps)
        if (taps > mostTaps) throw TourFailure("the guide leads in circles");
}

}  // namespace

void addGuideSteps(GameTour& tour) {
    tour.addTargets([&tour](const std::string& name) -> std::optional<Target> {
        if (name != "guide") return std::nullopt;
        return Target{[&tour] { return tour.game().g_GuideLine->pointsAt(); }, [] { return false; }};
    });
    tour.addStep("follow the guide", [&tour](const TourWords&) { follow(tour, [] { return false; }); });
    // The comparison is >=, so a guide that jumps from step 4 to 6 still ends a walk to step 5.
    tour.addStep("follow the guide to step", [&tour](const TourWords& rest) {
        follow(tour, [&] { return tour.game().g_GuideLine->step >= static_cast<int>(tourNumber(rest, 0)); });
    });
    tour.addStep("follow the guide to", [&tour](const TourWords& rest) {
        if (rest.empty()) throw TourFailure("to what?");
        follow(tour, [&] { return shownWidget(tour.client->stage, rest.front()) != nullptr; });
    });
    tour.addStep("follow the guide for", [&tour](const TourWords& rest) {
        // When the way is over, the remaining rounds return at once and take no time. A count of
        // 2.5 gives three taps: at 2.5, 1.5 and 0.5.
        for (float taps = tourNumber(rest, 0); taps > 0; --taps) tapOnce(tour, [] { return false; });
    });
}
