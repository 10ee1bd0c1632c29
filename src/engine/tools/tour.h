#pragma once

#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node/target.h"

class Stage;
class Widget;

using TourWords = std::vector<std::string>;

// What a step throws to end the tour.
struct TourFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};
float tourNumber(const TourWords& words, std::size_t at);  // fails the step when there is none

// What a tour is played on; only the first three are needed. The steps are listed in tests/tours/README.md.
struct TourHost {
    std::function<Stage&()> stage;
    std::function<void(double seconds)> step;  // one frame of everything
    std::function<void(double seconds)> pass;  // any time, in as many frames as the host likes
    std::function<bool(const std::string& name)> picture;
    std::function<std::optional<Target>(const std::string& name)> target;  // for names that aren't a widget's
    std::function<bool(const TourWords& words)> command;  // a step of the host's own; false: it has no such step
    std::function<std::string(const std::string& name)> meaning;  // the name that a tour's word stands for
    std::function<void()> check;                                  // after each step
};

// The length of the next frame for whoever waits for something: what hasn't come soon needs no close watching.
constexpr double patientStep(double waited) { return waited < 5 ? 1.0 / 60 : waited < 30 ? 0.1 : 0.5; }

struct TourResult {
    int line = 0;  // that failed; 0: none
    std::string reason;
    explicit operator bool() const { return line == 0; }
};

// Plays a list of steps as a player would, in virtual time. One step a line; '#' begins a comment.
TourResult playTour(std::string_view steps, TourHost host);

// The front-most widget of this name that is shown, or null.
Widget* shownWidget(Stage& stage, std::string_view path);
