/*
 * Shows a time in a label through a per-frame function that is kept under one name. Each frame
 * asks `secondsLeft` anew, writes the text only when the whole second has changed, and at zero
 * removes itself.
 */
#include "ui/common/pieces/countdown.h"

#include <algorithm>
#include <utility>

#include "core/time_text.h"
#include "engine/widget/label.h"

namespace {

constexpr std::string_view counting = "countdown";

std::int64_t timeLeft(const Countdown& countdown) { return std::max<std::int64_t>(countdown.secondsLeft(), 0); }

std::string wordsFor(const Countdown& countdown, std::int64_t seconds) {
    if (countdown.words) return countdown.words(seconds);
    return seconds > 0 ? getFormatTimeStrBySec(static_cast<double>(seconds)) : "0秒";
}

}  // namespace

void countDown(Label& label, Countdown countdown) {
    const std::int64_t first = timeLeft(countdown);
    label.setText(wordsFor(countdown, first));
    auto follow = [&label, countdown = std::move(countdown), shown = first](double) mutable {
        const std::int64_t left = timeLeft(countdown);
        if (std::exchange(shown, left) != left) label.setText(wordsFor(countdown, left));
        if (left > 0) return;
        // Copied first, as stopping may destroy this very function with all it holds. `ended` runs
        // last, so it may start another countdown on the same label.
        const auto ended = countdown.ended;
        stopCountDown(label);
        if (ended) ended();
    };
    label.eachFrame(std::move(follow), counting);
}

void stopCountDown(Label& label) { label.stop(counting); }
