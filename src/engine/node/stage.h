#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "core/signal.h"
#include "engine/draw/geometry.h"
#include "engine/node/touch_blocker.h"
#include "engine/node/touch_router.h"

class Node;
class Renderer;

constexpr Size designSize{1280, 720};
std::shared_ptr<Node> makeLayer();  // a node of the design size: for a scene, or for what lies over one

// The scenes, what lies above them, time and fingers. It knows no window of the machine: `Display` (or a test, or a
// tour) feeds it with events and asks it to draw.
class Stage {
public:
    Stage();
    ~Stage();
    Stage(const Stage&) = delete;
    Stage& operator=(const Stage&) = delete;

    void runScene(std::shared_ptr<Node> scene, float fadeThroughBlack = 0);  // replaces the running one
    Node* scene() const { return scene_.get(); }
    bool changingScene() const { return fade_.seconds > 0; }
    Node& top() { return *top_; }  // above all scenes; survives their change
    Signal<> sceneEntered;         // its fade has ended
    Signal<> sceneLeaving;         // the fade to the next one has begun

    void step(double seconds);                       // timers, actions, updates
    void setFixedStep(double seconds);               // 0: as measured; otherwise whole steps of this length
    void setSpeed(double ratio) { speed_ = ratio; }  // 0 or 1: normal
    void draw(Renderer& renderer);

    // Fingers, in design units.
    void touchDown(int id, Vec2 place);
    void touchMove(int id, Vec2 place) { router_.move(id, place); }
    void touchUp(int id) { router_.finish(id, TouchPhase::Ended); }
    void touchCancel(int id) { router_.finish(id, TouchPhase::Cancelled); }
    void wheel(Vec2 place, float amount);
    void handOver(int id, Node& next) {
        router_.handOver(id, next);
    }  // the old owner hears `cancelled`, the next one `began`
    std::shared_ptr<Node> touchOwner(int id) const { return router_.owner(id); }
    bool isStrayTap(Vec2 place) const { return router_.isStrayTap(place); }  // a tap here would reach nobody
    void useUpTap() { router_.useUpTap(); }
    const std::vector<Touch>& touches() const { return router_.touches(); }
    TouchEventBlocker blocker;

    // Keys and text.
    Connection onBack(std::function<bool()> handler);  // the latest handler is asked first; true: the key is used up
    void pressBack();
    Signal<std::string_view> textTyped;
    Signal<std::string_view> textComposing;  // an input method's unfinished text
    Signal<int> keyPressed;                  // key codes of the machine's window
    Signal<bool> textInput;                  // a text field wants the keyboard, or no longer
    Rect textPlace;                          // of the text field: the input method shows its words beside it
    Signal<> enteredBackground, leftBackground;

private:
    struct Fade {
        std::shared_ptr<Node> next;  // none in the second half
        double seconds = 0, elapsed = 0;
    };
    struct BackHandler;

    void advance(double seconds);
    void advanceFade(double seconds);
    float darkness() const;
    void enter(std::shared_ptr<Node> scene);
    std::vector<TouchHit> frontFirst(Vec2 place);

    TouchRouter router_;
    std::shared_ptr<Node> top_;
    std::shared_ptr<Node> scene_;
    Fade fade_;
    std::vector<std::shared_ptr<Node>> active_;  // a member only to use its memory again
    std::vector<std::weak_ptr<BackHandler>> backHandlers_;
    double fixedStep_ = 0, unspent_ = 0, speed_ = 0;
};
