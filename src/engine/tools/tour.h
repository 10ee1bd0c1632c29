#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node/target.h"

class Stage;
class Widget;

// Plays a list of steps as a player would, in virtual time. One step a line; '#' begins a comment.
//
//     wait 1.5                              seconds
//     wait for btn_close                    until it is shown; 20 s at most, or: within 60
//     wait until btn_close is gone
//     tap btn_close                         at its place, through whatever lies there
//     tap ListView_Friends[3]/btn_look      third row (from 1), and what is in it
//     tap 640 360
//     hold btn_train 2                      a long press
//     drag 640 360 to 200 360 in 0.5
//     drag btn_item to 300 200
//     pinch 640 360 from 100 to 300         the distance between two fingers
//     type 你好                              into the field that is being written in
//     back                                  the Back key
//     expect Label_Gold 1250                its whole text
//     expect Label_Gold contains 12
//     expect btn_help shown                 or hidden, gray, enabled, disabled
//     picture village                       village.png
//
// Names are those of the layouts. Of several that are shown the front-most is meant; Panel_A/btn_b looks below Panel_A.
// Whoever plays the tour may add targets ("building 1001") and steps of its own.
struct TourHost {
    Stage& stage;
    std::function<void(double seconds)> step;  // one frame of everything
    std::function<bool(const std::string& name)> picture;
    std::function<std::optional<Target>(const std::string& name)> target;  // what is no widget
    std::function<std::optional<std::string>(const std::vector<std::string>& words)>
        command;  // none: unknown; text: why it failed
};

struct TourResult {
    int line = 0;  // that failed; 0: none
    std::string reason;
    explicit operator bool() const { return line == 0; }
};
TourResult playTour(std::string_view steps, TourHost host);

// The front-most widget of this name that is shown, or null.
Widget* shownWidget(Stage& stage, std::string_view path);
