#pragma once

#include <cstdint>
#include <functional>
#include <string>

class Label;

// A label that shows the time left. It asks the model each frame, so it is right after a pause, a speed-up or a new
// server time:
//     countDown(label, {.secondsLeft = [this] { return endsAt_ - player().serverTick; }});
struct Countdown {
    std::function<std::int64_t()> secondsLeft;
    std::function<std::string(std::int64_t seconds)> words;  // none: "2小时3分"; never asked for less than 0
    std::function<void()> ended;                             // once, in the first frame without time left
};

void countDown(Label& label, Countdown countdown);  // takes the place of the label's last one
void stopCountDown(Label& label);                   // before the label says something else
