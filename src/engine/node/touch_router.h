#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/draw/geometry.h"
#include "engine/node/touch.h"

class Node;

// A node under a finger. Whoever is asked first: highest priority, then highest global depth, then drawn last.
struct TouchHit {
    std::shared_ptr<Node> node;
    int priority = 0, globalDepth = 0;
};

// Which finger belongs to whom. The second half of a double tap belongs to what took the first, or to nobody: it never
// hits a window that the first has opened, nor what lay behind one that it has closed.
class TouchRouter {
public:
    static constexpr double doubleTapSeconds = 0.4;  // from the finger's going up to its coming down again
    static constexpr float doubleTapReach = 40;

    explicit TouchRouter(std::function<std::vector<TouchHit>(Vec2)> frontFirst) : frontFirst_(std::move(frontFirst)) {}

    void down(int id, Vec2 place);
    void move(int id, Vec2 place);
    void finish(int id, TouchPhase phase);  // ended or cancelled
    void handOver(int id, Node& next);
    void wheel(Vec2 place, float amount);
    void cancelAll();  // all owners lose their fingers, which stay on the screen
    void leaveGone();  // owners that have left the scene lose their fingers
    void pass(double seconds) { lastTap_.secondsLeft -= seconds; }
    void useUpTap() {
        lastTap_.isUsedUp = true;
    }  // it must not be repeated by accident: no second half reaches anybody

    bool isStrayTap(Vec2 place) const;  // a finger here would end a double tap, but not on what the first tap hit
    std::shared_ptr<Node> owner(int id) const;
    const std::vector<Touch>& touches() const { return touches_; }

private:
    using Nodes = std::vector<std::weak_ptr<Node>>;
    struct Hold {
        int id;
        std::weak_ptr<Node> owner;
        Nodes watchers;
        Nodes asked;  // at its start, from the front to the node that took it
    };
    struct Tap {
        Vec2 place;
        Nodes asked;
        double secondsLeft = 0;
        bool isUsedUp = false;
    };

    Touch* find(int id);
    Hold* hold(int id);
    void offer(int id, const std::vector<TouchHit>& candidates);
    void startWatching(int id, const std::shared_ptr<Node>& node);
    void tellWatchers(const Hold& hold, const Touch& touch, TouchPhase phase);
    void release(int id);

    std::function<std::vector<TouchHit>(Vec2)> frontFirst_;
    std::vector<Touch> touches_;
    std::vector<Hold> holds_;  // one for each touch
    Tap lastTap_;
};
