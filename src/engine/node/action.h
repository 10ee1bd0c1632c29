#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <vector>

#include "engine/draw/geometry.h"

class Node;

enum class Ease {
    Linear,
    In,
    Out,
    InOut,
    SineInOut,
    ExpoIn,
    ExpoOut,
    ExpoInOut,
    BackIn,
    BackOut,
    BounceIn,
    BounceOut,
    BounceInOut,
    ElasticOut
};
float eased(Ease ease, float rate, float progress);  // rate: the power of In, Out and InOut; 0 is 2

// A movement over time, as a value: node.run(sequence({moveTo(0.2f, {10, 0}), call([&] { ... })})).
// Two actions on one node combine, as each changes only what it must: x, y, scale, rotation, opacity or tint. Of two
// that change the same, the later one wins.
class Action {
public:
    struct Body;
    explicit Action(std::shared_ptr<const Body> body) : body_(std::move(body)) {}
    Action eased(Ease ease, float rate = 0) const;  // in a sequence or together: each part on its own
    const Body& body() const { return *body_; }
    const std::shared_ptr<const Body>& shared() const { return body_; }

private:
    std::shared_ptr<const Body> body_;
};

Action moveTo(float seconds, Vec2 target);
Action moveBy(float seconds, Vec2 distance);
Action moveXTo(float seconds, float x);
Action jumpTo(float seconds, Vec2 target, float height);
Action scaleTo(float seconds, float scale);
Action scaleTo(float seconds, Vec2 scale);
Action rotateBy(float seconds, float clockwiseDegrees);
Action fadeTo(float seconds, float opacity);
Action fadeIn(float seconds);
Action fadeOut(float seconds);
Action tintTo(float seconds, Color color);
Action delay(float seconds);
Action call(std::function<void()> function);
Action hide();
Action show();
Action removeSelf();
Action sequence(std::vector<Action> steps);
Action together(std::vector<Action> parts);
Action repeatForever(Action action);
Action follow(float seconds, std::function<void(Node&, float)> shape);  // gives `shape` 0 to 1
