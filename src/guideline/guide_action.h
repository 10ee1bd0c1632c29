#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/node/target.h"

class Game;

// The actions that guides are made of: plain data without a state, played by `GuideLineAction`. The usual actions are
// made by the functions of guide_steps.h, and adapted where they stand:
//     tap(keyNode("BtnTask")).pressed(commit).until(shows(achieve_ui)).settled()

using GuideTest = std::function<bool(Game&)>;
using GuideDeed = std::function<void(Game&)>;
using GuideTarget = std::function<std::optional<Target>(Game&)>;  // asked anew at every poll; none: missing

enum class GuideTouch {
    noInteraction,    // no finger reaches the game; after a tap on the target the guide presses it, once
    multiTouch,       // fingers on the target reach it, as often as the player likes; all others are swallowed
    fullInteraction,  // the player is free
};

enum class ArrowSide { Above, Below, Right, Left };

// One thing that the player is told, is shown, or waits for.
struct GuideActionDesc {
    static constexpr double usualTimeLimit = 20;  // seconds; a little longer than a request waits for its answer

    std::vector<int> lines;  // a dialogue, by rows of newbiechat
    GuideTarget keynode;     // or what the arrow points at; with neither, the action only waits
    GuideTouch touch = GuideTouch::noInteraction;
    std::string maskFileName = "res/mask.png";  // the light that pulses on the target
    std::optional<ArrowSide> indicatorDir;      // none: the side with the most room
    bool noMask = false;                        // the screen around the target isn't darkened
    bool overDialog = false;                    // it is about the open dialog, and stands above it
    std::string hint;                           // shown while the player waits, or acts freely

    GuideTest skipfunc;  // true: the action is skipped; asked when its turn comes
    GuideDeed onBegin;
    GuideDeed press;  // replaces what a tap on the target does
    GuideDeed onPressed;
    GuideTest testfunc;     // what the action waits for, after the tap if it has a target; none: it doesn't wait
    GuideTest endsAnyway;   // ends the action even before the tap
    GuideTest stillCanEnd;  // false: the player is released
    GuideDeed onEnd;
    double settle = 0;                                 // seconds that the action goes on after `testfunc` first held
    std::optional<double> timeLimit = usualTimeLimit;  // of the wait; then the player is released

    GuideActionDesc unless(GuideTest skip) const;  // adds a reason to skip the action
    GuideActionDesc first(GuideDeed deed) const;
    GuideActionDesc doing(GuideDeed ownPress) const;
    GuideActionDesc pressed(GuideDeed deed) const;
    GuideActionDesc until(GuideTest awaited) const;
    GuideActionDesc settled(double seconds = 0.5) const;
    GuideActionDesc then(GuideDeed deed) const;  // runs this deed after the ones that the action already has
    GuideActionDesc saying(std::string words) const;
    GuideActionDesc aboveDialog() const;
    GuideActionDesc withMask(std::string file) const;
};

using GuideActions = std::vector<GuideActionDesc>;
GuideActions operator+(GuideActions first, const GuideActions& second);

// One lesson. One of its actions commits it; a lesson that ends without that is played again.
struct StepList {
    GuideActions actions;
    // Tells the player what he must see to before the lesson can go on; while the text isn't empty, he is free.
    std::function<std::string(Game&)> obstacle = {};
    // True when the account has what the lesson leads to, or can never get there: it is then committed unplayed.
    GuideTest needless = {};
};
