/*
 * Moves a label's figure towards its target in beats of a tenth of a second.
 */
#include "ui/hud/running_number.h"

#include <cmath>

#include "engine/widget/label.h"

namespace {
constexpr double beat = 0.1;
constexpr const char* counting = "counting";
}  // namespace

void RunningNumber::set(int value) {
    label_.stop(counting);
    label_.setNumber(shown_ = target_ = value);
}

void RunningNumber::runTo(int target) {
    if (target == target_) return;
    target_ = target;
    // A new target during a run starts from the figure now shown, so nothing jumps.
    from_ = shown_;
    time_ = 0;
    label_.every(beat, [this] { step(); }, counting);
}

void RunningNumber::step() {
    time_ += beat;
    // From 0 to 3 the first beat shows ceil(0.3) = 1; reaching the target by rounding ends the run
    // early.
    const double next = std::ceil(from_ + time_ * (target_ - from_));
    if (time_ >= 1 || next == target_) return set(target_);
    label_.setNumber(shown_ = static_cast<int>(next));
}
