#pragma once

#include <functional>
#include <string_view>

#include "engine/node/touch_router.h"
#include "engine/widget/widget.h"

// For a button that stays under the finger and must not act twice by accident: it spends, or its second press undoes
// its first. A pending request doesn't guard it, as a near server answers between the halves of a double tap.
inline void onSingleTap(Widget& button, std::function<void()> act) {
    button.onTap = [&button, act = std::move(act)] {
        constexpr std::string_view justTapped = "just tapped";
        if (button.running(justTapped)) return;
        button.after(TouchRouter::doubleTapSeconds, [] {}, justTapped);
        act();
    };
}
