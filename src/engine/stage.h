#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "core/signal.h"
#include "engine/geometry.h"
#include "engine/touch.h"

class Node;
class Renderer;

constexpr Size designSize{1280, 720};

// The scenes, what lies above them, time and fingers. It knows no window of the machine: `Window` (or a test, or a
// tour) feeds it with events and asks it to draw.
class Stage {
public:
    Stage();
    ~Stage();

    // Scenes are plain nodes of the design size.
    void runScene(std::shared_ptr<Node> scene, float fadeThroughBlack = 0);    // replaces the running one
    void pushScene(std::shared_ptr<Node> scene);
    void popScene();
    Node* scene() const;
    Node& top();                                            // above all scenes; survives their change
    Signal<> sceneEntered;                                  // its fade has ended
    Signal<> sceneLeaving;                                  // the fade to the next one has begun

    void step(double seconds);                              // timers, actions, updates
    void setFixedStep(double seconds) { fixedStep_ = seconds; }    // 0: as measured
    void setSpeed(double ratio) { speed_ = ratio; }                // 0 or 1: normal
    void draw(Renderer& renderer);

    // Fingers, in design units.
    void touchDown(int id, Vec2 place);
    void touchMove(int id, Vec2 place);
    void touchUp(int id);
    void touchCancel(int id);
    void wheel(Vec2 place, float amount);
    void handOver(int id, Node& next);                      // the old owner hears `cancelled`, the next one `began`
    const std::vector<Touch>& touches() const { return touches_; }
    Node* nodeAt(Vec2 place);                               // who would be asked first

    // Keys and text.
    Connection onBack(std::function<bool()> handler);       // latest first; true: taken
    void pressBack();
    Signal<std::string_view> textTyped;
    Signal<std::string_view> textComposing;                 // an input method's unfinished text
    Signal<int> keyPressed;                                 // key codes of the machine's window
    Signal<bool> textInput;                                 // a text field wants the keyboard, or no longer
    Signal<> enteredBackground, leftBackground;

    double now() const { return now_; }                     // seconds of stage time

private:
    struct Scenes;    // the stack, the fade and who owns which finger

    std::unique_ptr<Scenes> scenes_;
    std::vector<Touch> touches_;
    std::vector<std::pair<int, std::function<bool()>>> backHandlers_;
    double now_ = 0, fixedStep_ = 0, speed_ = 0;
};
