#pragma once

#include <memory>
#include <vector>

#include "core/lifetime.h"

class Node;
class Stage;
class Ui;

// "努力加载中": the player waits for the server. There is one at most, however often it is asked for; it ends when the
// answer has come, when the connection is lost, or by itself.
class BusyOverlay {
public:
    BusyOverlay(Stage& stage, Ui& ui) : stage_(stage), ui_(ui) {}
    ~BusyOverlay() { end(); }

    void show(Node& held);  // takes no touches until the end; what lies above it, as dialogs do, still takes them
    // Shows it for as long as somebody keeps what this returns: request(...).holds(busy.during(node)).
    [[nodiscard]] std::shared_ptr<void> during(Node& held);
    void end();
    void keepWaiting();  // without a time limit: the login waits in its queue
    bool shown() const { return !overlay_.expired(); }

    double timeLimit = 20;  // seconds; a little longer than a request waits for its answer

private:
    void cover(Node& held);

    Stage& stage_;
    Ui& ui_;
    std::weak_ptr<Node> overlay_;
    std::vector<std::weak_ptr<Node>> covers_;  // take the touches of all that is held
    std::weak_ptr<void> hold_;                 // shared by all who wait behind the present overlay
    Lifetime life_;
};
