// Actions that lead values of a node from where they are to where they shall be.
#include <algorithm>
#include <cmath>

#include "engine/node/action_run.h"
#include "engine/node/node.h"

namespace {
enum class Property { X, Y, ScaleX, ScaleY, Rotation, Opacity, Red, Green, Blue };

// `value` is the goal itself or, if relative, what is added to the value found at the start.
struct Channel {
    Property property;
    float value;
    bool relative = false;
};

float read(const Node& node, Property property) {
    switch (property) {
        case Property::X: return node.position().x;
        case Property::Y: return node.position().y;
        case Property::ScaleX: return node.scale().x;
        case Property::ScaleY: return node.scale().y;
        case Property::Rotation: return node.rotation();
        case Property::Opacity: return node.opacity();
        case Property::Red: return node.color().r;
        case Property::Green: return node.color().g;
        case Property::Blue: return node.color().b;
    }
    return 0;
}

unsigned char toByte(float value) { return static_cast<unsigned char>(std::clamp(std::round(value), 0.0f, 255.0f)); }

// Writes one component and reads its neighbours back from the node at that moment, so separate
// actions can lead x and y at the same time. The colours share the `setColor` at the end.
void write(Node& node, Property property, float value) {
    Color color = node.color();
    switch (property) {
        case Property::X: return node.setPosition({value, node.position().y});
        case Property::Y: return node.setPosition({node.position().x, value});
        case Property::ScaleX: return node.setScale({value, node.scale().y});
        case Property::ScaleY: return node.setScale({node.scale().x, value});
        case Property::Rotation: return node.setRotation(value);
        case Property::Opacity: return node.setOpacity(value);
        case Property::Red: color.r = toByte(value); break;
        case Property::Green: color.g = toByte(value); break;
        case Property::Blue: color.b = toByte(value); break;
    }
    node.setColor(color);
}

// Holds the settings only; progress lives in a `TweenRun`, so one action can be started many
// times.
struct Tween : Action::Body {
    float seconds = 0;
    std::vector<Channel> channels;
    std::function<void(Node&, float)> shape;
    float hop = 0;  // height of the jump on the way, in y
    Ease ease = Ease::Linear;
    float rate = 0;

    std::unique_ptr<ActionRun> start() const override;
    Action eased(Ease wanted, float wantedRate) const override {
        // Changes a copy, as others may share this body and keep their own easing.
        auto copy = std::make_shared<Tween>(*this);
        copy->ease = wanted;
        copy->rate = wantedRate;
        return Action(std::move(copy));
    }
};

// Refers to its `Tween` without owning it, so the body must outlive the run.
class TweenRun : public ActionRun {
public:
    explicit TweenRun(const Tween& tween) : tween_(tween), ways_(tween.channels.size()) {}

    // The start values are read anew on the next `advance`: a `moveBy` of 10 that began at 0 goes
    // on from 10 to 20.
    void restart() override {
        elapsed_ = 0;
        started_ = false;
    }

    bool advance(Node& node, ActionTime& time) override {
        if (!started_) begin(node);
        elapsed_ += time.left;
        const bool ended = elapsed_ >= tween_.seconds;
        // Hands back the time it didn't need: at 0.25 of 0.3 seconds, a step of 0.1 ends the tween
        // and leaves 0.05.
        time.left = ended ? elapsed_ - tween_.seconds : 0;
        // A tween of 0 seconds has ended at its first step, so nothing is divided by zero.
        show(node, ended ? 1 : static_cast<float>(elapsed_ / tween_.seconds));
        return ended;
    }

private:
    struct Way {
        float from = 0, to = 0;
    };

    // Runs at the first `advance`, not when the action is made, so it starts from wherever earlier
    // actions have left the node. A relative 90 found at 30 leads to 120.
    void begin(const Node& node) {
        started_ = true;
        for (std::size_t i = 0; i < ways_.size(); ++i) {
            const Channel& channel = tween_.channels[i];
            const float from = read(node, channel.property);
            ways_[i] = {from, channel.relative ? from + channel.value : channel.value};
        }
    }

    void show(Node& node, float progress) const {
        const float part = ::eased(tween_.ease, tween_.rate, progress);
        for (std::size_t i = 0; i < ways_.size(); ++i) {
            const auto [from, to] = ways_[i];
            const Property property = tween_.channels[i].property;
            const float lift = property == Property::Y ? height(part) : 0;
            // A value that is already at its goal isn't written, which leaves it free for other
            // actions; a jump writes even so, as it may rise and land on the same spot. At the end
            // `to` is taken as it is, without the rounding errors of the sum.
            if (from != to || tween_.hop != 0)
                write(node, property, (progress < 1 ? from + (to - from) * part : to) + lift);
        }
        if (tween_.shape) tween_.shape(node, part);
    }

    // A parabola over the eased part: 0 at both ends and the full `hop` halfway. With a hop of 40,
    // a quarter of the way gives 40 * 4 * 0.25 * 0.75 = 30.
    float height(float part) const { return tween_.hop * 4 * part * (1 - part); }

    const Tween& tween_;
    std::vector<Way> ways_;
    double elapsed_ = 0;
    bool started_ = false;
};

std::unique_ptr<ActionRun> Tween::start() const { return std::make_unique<TweenRun>(*this); }

Action tween(float seconds, std::vector<Channel> channels) {
    auto body = std::make_shared<Tween>();
    body->seconds = seconds;
    body->channels = std::move(channels);
    return Action(std::move(body));
}
}  // namespace

Action moveTo(float seconds, Vec2 target) { return tween(seconds, {{Property::X, target.x}, {Property::Y, target.y}}); }
Action moveXTo(float seconds, float x) { return tween(seconds, {{Property::X, x}}); }
Action moveBy(float seconds, Vec2 way) {
    return tween(seconds, {{Property::X, way.x, true}, {Property::Y, way.y, true}});
}
Action scaleTo(float seconds, float scale) { return scaleTo(seconds, Vec2{scale, scale}); }
Action scaleTo(float seconds, Vec2 scale) {
    return tween(seconds, {{Property::ScaleX, scale.x}, {Property::ScaleY, scale.y}});
}
// Relative, so 360 makes a whole turn instead of ending where it began without moving.
Action rotateBy(float seconds, float degrees) { return tween(seconds, {{Property::Rotation, degrees, true}}); }
Action fadeTo(float seconds, float opacity) { return tween(seconds, {{Property::Opacity, opacity}}); }
Action fadeIn(float seconds) { return fadeTo(seconds, 1); }
Action fadeOut(float seconds) { return fadeTo(seconds, 0); }
Action tintTo(float seconds, Color color) {
    return tween(
        seconds,
        {{Property::Red, float(color.r)}, {Property::Green, float(color.g)}, {Property::Blue, float(color.b)}});
}
// Without channels or a shape nothing is written; only the time passes.
Action delay(float seconds) { return tween(seconds, {}); }

// The lift is added to the straight way in y and follows the eased part, so easing changes the
// pace of rise and fall along with the way.
Action jumpTo(float seconds, Vec2 target, float height) {
    auto body = std::make_shared<Tween>();
    body->seconds = seconds;
    body->channels = {{Property::X, target.x}, {Property::Y, target.y}};
    body->hop = height;
    return Action(std::move(body));
}

// `shape` gets the eased part, not seconds, at each step including the last.
Action follow(float seconds, std::function<void(Node&, float)> shape) {
    auto body = std::make_shared<Tween>();
    body->seconds = seconds;
    body->shape = std::move(shape);
    return Action(std::move(body));
}
