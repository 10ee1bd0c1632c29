#pragma once

#include <optional>

#include "engine/node/node.h"
#include "guideline/guide_action.h"

class Sprite;
class Ui;

ArrowSide arrowSideFor(Vec2 target);  // towards the middle of the screen

// Darkens the screen around one target, and points at it with a bobbing arrow.
class GuideMask : public Node {
public:
    explicit GuideMask(Ui& ui);

    void begin(const GuideActionDesc& desc);          // for the next target
    void pointAt(std::optional<Rect> target);         // every frame; none: the darkness fades away
    std::optional<Rect> lit() const { return lit_; }  // the target with some room around it, for a finger

    void draw(Renderer& renderer) override;
    void update(double seconds) override;

private:
    void moveArrow();
    void pulse();

    Ui& ui_;
    Sprite &light_, &arrow_;
    std::optional<Rect> lit_;
    Rect hole_;
    std::optional<ArrowSide> side_;
    bool darkens_ = true;
    float darkness_ = 0;  // 0 to 1
    double seconds_ = 0;
};
