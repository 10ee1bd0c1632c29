#pragma once

#include <functional>
#include <string>

#include "core/signal.h"
#include "engine/node/node.h"
#include "engine/node/touch.h"

// What layouts are made of. A widget may be tapped, disabled and greyed.
class Widget : public Node {
public:
    Widget();

    std::function<void()> onTap;                            // the finger went up inside
    std::function<void(const Touch&, TouchPhase)> onTouch;  // every phase, for the few that need it
    std::function<void()> onHold;  // press and hold: first after `holdDelay`, then by `holdPace`
    double holdDelay = 0.5, holdPace = 0.1;

    bool enabled() const { return enabled_; }
    virtual void setEnabled(bool enabled);  // a disabled widget takes no taps
    virtual void setGray(bool gray);        // "not now"; does not disable
    bool gray() const { return gray_; }
    bool press();                                   // as a tap does; false when hidden, disabled or gone
    virtual std::shared_ptr<Widget> clone() const;  // look and size; handlers are the new one's own

protected:
    virtual void pressedLook(bool) {}
    virtual bool takesTouches() const { return onTap || onTouch || onHold; }  // others let touches through
    virtual void tapped();
    void copyTo(Widget& copy) const;  // place, look and all widgets below

private:
    void listenForTaps();
    void fingerDown(const Touch& touch);
    void fingerGone(const Touch& touch, TouchPhase phase);
    void startHolding();

    bool enabled_ = true, gray_ = false, held_ = false;
};
