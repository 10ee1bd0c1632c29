#pragma once

#include <string>

#include "core/timers.h"
#include "engine/node/action_run.h"
#include "engine/node/node.h"

// What a node does over time. Most nodes have none.
struct Node::Timing {
    struct Playing {
        Playing(Action a, std::string_view k) : action(std::move(a)), run(action.body().start()), key(k) {}
        Action action;
        std::unique_ptr<ActionRun> run;
        std::string key;
        bool stopped = false;
    };
    struct Ticking {
        std::string key;
        Connection connection;
    };

    void advanceActions(Node& node, double seconds);
    void add(Connection connection, std::string_view key);
    void stand() {
        present = false;
        timers.breakOff();
    }

    std::vector<std::shared_ptr<Playing>> actions;
    Timers timers;
    std::vector<Ticking> ticking;
    bool present = true;  // false once the node has left the running scene, until its next frame
};
