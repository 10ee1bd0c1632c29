#pragma once

#include <string>
#include <vector>

#include "ui/common/window.h"

// The window in which troops of the own camps are given away, one a tap: to a clan mate, a war castle, a vassal. Each
// use is a window of its own on this base. It redraws after every pick and whenever the army changes; `follow` what
// else it depends on.
class TroopPicker : public Window {
protected:
    explicit TroopPicker(const WindowSetup& setup);

    struct Heading {
        std::string title;
        std::string caption;  // of the bar: "已增援"
        int used = 0, limit = 0;
        std::string hint;  // below the cells: what a tap does, or why all are grey
    };
    struct Choice {
        int level = 0;
        int left = 0;   // in the camps
        int given = 0;  // to this receiver
        bool enabled = false;
    };
    virtual Heading heading() const = 0;
    virtual Choice choice(int troopType) const = 0;
    virtual void pick(int troopType) = 0;  // only while its choice is enabled

private:
    void refresh() final;
    Bind cellOf(int troopType) const;

    const std::vector<int> troops_;
};
