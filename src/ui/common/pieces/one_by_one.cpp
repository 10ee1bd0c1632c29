/*
 * Runs two kinds of repeated steps on a node's own timers, each kind under its own name, so that a
 * reveal and a count can run side by side on one owner. The state of a run lives in its step
 * function.
 */
#include "ui/common/pieces/one_by_one.h"

#include <algorithm>

#include "engine/node/action.h"
#include "engine/node/node.h"

namespace {
constexpr std::string_view revealing = "reveal", counting = "count";
}

void revealOneByOne(Node& owner, OneByOne steps) {
    const double pace = steps.pace;
    auto step = [&owner, steps = std::move(steps), next = std::size_t{0}]() mutable {
        // `done` has a beat of its own after the last cell: 3 cells at a pace of 0.2 come at 0.2,
        // 0.4 and 0.6 seconds, and `done` at 0.8. Without cells it comes after one pace.
        if (next < steps.count) return steps.reveal(next++);
        // Copied before the stop, which may destroy this function and `steps` with it.
        const auto done = steps.done;
        stopRevealing(owner);
        if (done) done();
    };
    owner.every(pace, std::move(step), revealing);
}

void stopRevealing(Node& owner) { owner.stop(revealing); }

bool isRevealing(const Node& owner) { return owner.running(revealing); }

void stampIn(Node& cell) {
    cell.setVisible(true);
    cell.setScale(2);
    cell.setOpacity(0);
    cell.pauseTouches(true);  // a button that is pressed now would keep the size that it has on its way
    const Action fall = together({scaleTo(0.18f, 1).eased(Ease::BackOut), fadeTo(0.08f, 1)});
    cell.run(sequence({fall, call([&cell] { cell.pauseTouches(false); })}), "stamp");
}

void countUp(Node& owner, int total, std::function<void(int value)> show, std::function<void()> done) {
    show(0);
    const auto step = [&owner, total, show, done, value = 0]() mutable {
        // At least 1, or totals below 20 would never advance: 100 goes up by 5, but 7 by 1.
        const int next = std::max(total / 20, 1);
        const bool isOver = next > total - value;
        value = isOver ? total : value + next;
        show(value);
        if (!isOver) return;
        if (done) done();
        owner.stop(counting);
    };
    owner.every(0.05, step, counting);
}

void stopCounting(Node& owner) { owner.stop(counting); }
