/*
 * Keeps a tree of nodes consistent in three respects: who holds whom, which stage a branch belongs
 * to, and where each node lies in the world. Links change in `addChild`, `detach` and
 * `removeAllChildren`; `setStage` then carries the stage down the branch and calls `entered` or
 * `left`. Setters that affect the place mark the branch as moved, and `world` works the transform
 * out when it is next asked for. If a node is marked as moved, so is all below it, and `markMoved`
 * and `world` both rely on that.
 */
#include "engine/node/node.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "engine/node/node_timing.h"
#include "engine/node/touch.h"

Node::Node() = default;

Node::~Node() {
    // Children that somebody else still holds outlive this node, so their pointer to it must go.
    for (const auto& child : children_) {
        child->parent_ = nullptr;
        child->setStage(nullptr);
    }
}

void Node::addChild(std::shared_ptr<Node> child, int depth) {
    // Tested before anything changes, so a refused child stays where it was.
    if (isBelow(*child)) throw std::logic_error("a node cannot hang on itself");
    // The argument keeps the child alive while its old parent lets go. The stage is left alone
    // here: a move within one stage calls neither `left` nor `entered`, and timers run on.
    if (child->parent_) child->parent_->detach(*child);
    Node& added = *child;
    added.parent_ = this;
    added.depth_ = depth;
    added.order_ = nextOrder_++;
    added.markMoved();
    drawingOrder_.push_back(&added);
    unsorted_ = true;
    children_.push_back(std::move(child));
    added.setStage(stage_);
}

void Node::detach(Node& child) {
    std::erase(drawingOrder_, &child);
    child.parent_ = nullptr;
    child.markMoved();
    // Comes last, because this may drop the last reference and destroy the child. Taking one out
    // of `drawingOrder_` leaves the rest in order, so no new sort is needed.
    std::erase_if(children_, [&](const auto& each) { return each.get() == &child; });
}

std::shared_ptr<Node> Node::removeFromParent() {
    auto self = shared_from_this();
    if (parent_) parent_->detach(*this);
    setStage(nullptr);
    return self;
}

void Node::removeAllChildren() {
    // The list is emptied first, so that a `left` callback may change the children without
    // disturbing this loop.
    const auto gone = std::exchange(children_, {});
    drawingOrder_.clear();
    for (const auto& child : gone) {
        child->parent_ = nullptr;
        child->markMoved();
        child->setStage(nullptr);
    }
}

Node* Node::find(std::string_view childName) {
    for (const auto& child : children_) {
        if (child->name == childName) return child.get();
        if (Node* found = child->find(childName)) return found;
    }
    return nullptr;
}

Node* Node::childByTag(int wanted) {
    // Looks at direct children only. An untagged node has -1, so asking for -1 finds the first of
    // those.
    const auto found = std::ranges::find(children_, wanted, [](const auto& child) { return child->tag; });
    return found == children_.end() ? nullptr : found->get();
}

bool Node::isBelow(const Node& ancestor) const {
    for (const Node* node = this; node; node = node->parent_)
        if (node == &ancestor) return true;
    return false;
}

void Node::setStage(Stage* stage) {
    if (stage_ == stage) return;
    const auto self = weak_from_this().lock();  // a callback may drop this node
    stage_ = stage;
    // Time stops before `left` is called, so what that callback starts is not broken off along
    // with the rest.
    if (!stage && timing_) timing_->stand();
    if (stage)
        entered();
    else
        left();
    // Callbacks may add or remove children, hence the copy and the test of the parent. `stage_` is
    // passed rather than the argument, since a callback may have changed it meanwhile.
    const auto children = children_;
    for (const auto& child : children)
        if (child->parent_ == this) child->setStage(stage_);
}

void Node::setPosition(Vec2 position) {
    if (position_ == position) return;
    position_ = position;
    markMoved();
}

void Node::setAnchor(Vec2 ratio) {
    if (anchor_ == ratio) return;
    anchor_ = ratio;
    markMoved();
}

void Node::setSize(Size size) {
    if (size_ == size) return;
    size_ = size;
    markMoved();
}

void Node::setScale(Vec2 scale) {
    if (scale_ == scale) return;
    scale_ = scale;
    markMoved();
}

void Node::setRotation(float clockwiseDegrees) {
    if (rotation_ == clockwiseDegrees) return;
    rotation_ = clockwiseDegrees;
    markMoved();
}

void Node::setVisible(bool visible) { visible_ = visible; }
void Node::setColor(Color tint) { color_ = tint; }
void Node::setOpacity(float opacity) { opacity_ = std::clamp(opacity, 0.0f, 1.0f); }

void Node::setDepth(int depth) {
    if (depth_ == depth) return;
    depth_ = depth;
    // Only marks the order as stale; the parent sorts when it is next walked.
    if (parent_) parent_->unsorted_ = true;
}

void Node::setGlobalDepth(int depth) { globalDepth_ = depth; }

void Node::showGray(bool gray, bool below) {
    gray_ = gray;
    grayBelow_ = gray && below;
}

bool Node::shownOnStage() const {
    for (const Node* node = this; node; node = node->parent_)
        if (!node->visible_) return false;
    return stage_;
}

void Node::markMoved() {
    // Stopping here is right only while all below is marked already. It makes repeated moves
    // between two uses of `world` cheap.
    if (moved_) return;
    moved_ = true;
    for (const auto& child : children_) child->markMoved();
}

const Transform& Node::world() const {
    if (!moved_) return world_;
    float cosine = 1, sine = 0;
    if (rotation_ != 0) {
        const float angle = -rotation_ * std::numbers::pi_v<float> / 180;
        cosine = std::cos(angle);
        sine = std::sin(angle);
    }
    Transform own{cosine * scale_.x, sine * scale_.x, -sine * scale_.y, cosine * scale_.y, 0, 0};
    // Taken while the offset is still zero, then used to put the anchor on `position_`. Unscaled
    // and unturned, a size of 100 x 50 with the anchor 0.5, 0.5 gives 50, 25; at position 200, 100
    // the offset becomes 150, 75.
    const Vec2 anchor = own.apply({anchor_.x * size_.width, anchor_.y * size_.height});
    own.tx = position_.x - anchor.x;
    own.ty = position_.y - anchor.y;
    // Asking the parent brings all above up to date first, so a node that is not marked never has
    // a marked one above it.
    world_ = parent_ ? own.then(parent_->world()) : own;
    moved_ = false;
    return world_;
}

Vec2 Node::toWorld(Vec2 own) const { return world().apply(own); }
Vec2 Node::toOwn(Vec2 place) const { return world().inverse().apply(place); }
Rect Node::worldBox() const { return world().box({{}, size_}); }

TouchArea& Node::touch() {
    if (!touch_) touch_ = std::make_unique<TouchArea>();
    return *touch_;
}

void Node::keep(Connection connection) { kept_ += std::move(connection); }
