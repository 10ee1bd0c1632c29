#pragma once

#include <functional>

#include "engine/node/stage.h"
#include "engine/widget/widget.h"

// For a button that stays under the finger and must not be pressed twice by one double tap, as its second press undoes
// its first. What spends is guarded already, when it asks the server (Game).
inline void onSingleTap(Widget& button, std::function<void()> act) {
    button.onTap = [&button, act = std::move(act)] {
        if (Stage* stage = button.stage()) stage->useUpTap();
        act();
    };
}
