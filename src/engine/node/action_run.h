#pragma once

#include <memory>

#include "engine/node/action.h"

// The time that a node gives its actions in one frame, and whether they may still go on.
struct ActionTime {
    double left = 0;
    const bool* stopped = nullptr;
    const bool* present = nullptr;  // whether the node is still where it was when the frame began
    bool halted() const { return *stopped || !*present; }
};

// One run of an action on one node. Made once, started anew for each repetition.
class ActionRun {
public:
    virtual ~ActionRun() = default;
    virtual void restart() = 0;
    virtual bool advance(Node& node, ActionTime& time) = 0;  // takes what it needs of the time; true: has ended
};

struct Action::Body {
    virtual ~Body() = default;
    virtual std::unique_ptr<ActionRun> start() const = 0;  // the run refers to this body
    virtual Action eased(Ease, float) const = 0;
};
