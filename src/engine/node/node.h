#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/signal.h"
#include "engine/draw/geometry.h"

class Action;
class ActionRun;
class Renderer;
class Stage;
class TouchArea;
struct TouchHit;

// A thing on the screen with a place, children, actions and timers. Its parent holds it; nobody else needs to.
class Node : public std::enable_shared_from_this<Node> {
public:
    Node();
    virtual ~Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    std::string name;
    int tag = -1;

    // Tree. A child that is moved to another parent keeps its children, listeners, actions and timers.
    template <class T>
    T& add(std::shared_ptr<T> child, int depth = 0) {
        T& reference = *child;
        addChild(std::move(child), depth);
        return reference;
    }
    template <class T, class... Args>
    T& make(Args&&... args) {
        return add(std::make_shared<T>(std::forward<Args>(args)...));
    }
    void addChild(std::shared_ptr<Node> child, int depth = 0);
    std::shared_ptr<Node> removeFromParent();  // the caller may keep it: its actions then stand still
    void removeAllChildren();
    Node* parent() const { return parent_; }
    const std::vector<std::shared_ptr<Node>>& children() const { return children_; }
    Node* find(std::string_view childName);  // anywhere below, first match in tree order
    Node* childByTag(int wanted);
    bool isBelow(const Node& ancestor) const;  // also true for the ancestor itself
    template <class T = Node>
    std::weak_ptr<T> handle() {
        return std::static_pointer_cast<T>(shared_from_this());
    }

    // Place and look.
    Vec2 position() const { return position_; }
    void setPosition(Vec2 position);
    Vec2 anchor() const { return anchor_; }
    void setAnchor(Vec2 ratio);  // 0,0 lower left to 1,1 upper right
    Size size() const { return size_; }
    virtual void setSize(Size size);
    Vec2 scale() const { return scale_; }
    void setScale(float scale) { setScale(Vec2{scale, scale}); }
    void setScale(Vec2 scale);
    float rotation() const { return rotation_; }
    void setRotation(float clockwiseDegrees);
    bool visible() const { return visible_; }
    virtual void setVisible(bool visible);
    Color color() const { return color_; }
    void setColor(Color tint);  // multiplies this node, and nothing below
    float opacity() const { return opacity_; }
    void setOpacity(float opacity);  // 0 to 1, always cascades
    int depth() const { return depth_; }
    void setDepth(int depth);  // among siblings; ties in order of adding
    int globalDepth() const { return globalDepth_; }
    void setGlobalDepth(int depth);  // not 0: drawn out of tree order, below (< 0) or above all
    void setClipping(bool clips) { clips_ = clips; }
    bool clipping() const { return clips_; }
    // Draws the node in grey, which says "not now"; with `below` all its children, too, pictures and texts alike.
    void showGray(bool gray, bool below = true);
    Stage* stage() const { return stage_; }  // null outside the running scene
    bool shownOnStage() const;               // on the running scene, and it and all above are visible

    // Between spaces. World is the design screen.
    const Transform& world() const;
    Vec2 toWorld(Vec2 own) const;
    Vec2 toOwn(Vec2 world) const;
    Rect worldBox() const;

    // Time. Everything here ends with the node, stands still outside the running scene, goes on while hidden.
    // With a key it replaces what runs under the same key; without one it runs beside all others.
    void run(Action action, std::string_view key = {});
    void every(double seconds, std::function<void()> tick, std::string_view key = {});  // first after one interval
    void after(double seconds, std::function<void()> call, std::string_view key = {});
    void eachFrame(std::function<void(double)> update, std::string_view key = {});
    void stop(std::string_view key);  // an action or a timer, also from inside its own call
    void stopAllActions();            // timers go on
    bool running(std::string_view key) const;

    // Keeps listeners (signals, timers, requests) that end with the node.
    void keep(Connection connection);

    // Touch: see touch.h.
    TouchArea& touch();  // made on first use
    TouchArea* touchIfAny() const { return touch_.get(); }
    void pauseTouches(bool paused) { touchesPaused_ = paused; }  // its own and all below

    // For the stage and for kinds of nodes.
    void visit(Renderer& renderer, float opacity);
    void advance(double seconds);  // its own timers and actions, not its children's
    virtual void draw(Renderer&) {}
    virtual void update(double) { updates_ = false; }  // each frame, for kinds that override it without calling this
    void listActive(std::vector<std::shared_ptr<Node>>& active);
    void listHits(Vec2 place, int globalDepth, std::vector<TouchHit>& hits);  // in drawing order
    void setStage(Stage* stage);

protected:
    virtual void entered() {}  // now part of the running scene
    virtual void left() {}
    void markMoved();
    Color shownColor_;  // its own with the opacity of all above, set before draw

private:
    struct Timing;

    Timing& timing();
    const std::vector<Node*>& drawingOrder();
    void drawAll(Renderer& renderer, float opacity);
    void drawSpecially(Renderer& renderer, float opacity);
    void detach(Node& child);

    Node* parent_ = nullptr;
    Stage* stage_ = nullptr;
    std::vector<std::shared_ptr<Node>> children_;  // in order of adding
    std::vector<Node*> drawingOrder_;
    Vec2 position_, anchor_{0.5f, 0.5f}, scale_{1, 1};
    Size size_;
    float rotation_ = 0, opacity_ = 1;
    Color color_;
    int depth_ = 0, globalDepth_ = 0;
    unsigned order_ = 0, nextOrder_ = 0;  // order_: among its siblings; nextOrder_: of its next child
    bool visible_ = true, clips_ = false, unsorted_ = false, updates_ = true, touchesPaused_ = false;
    bool gray_ = false, grayBelow_ = false;
    mutable bool moved_ = true;  // then `world_` is out of date, here and in all below
    mutable Transform world_;
    std::unique_ptr<Timing> timing_;  // most nodes have none
    std::unique_ptr<TouchArea> touch_;
    Connections kept_;
};
