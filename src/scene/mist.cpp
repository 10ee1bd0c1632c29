#include "scene/mist.h"

#include "engine/draw/pictures.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "ui/common/depths.h"

namespace {

constexpr float kRollIn = 0.55f, kLift = 0.7f;
constexpr Color kFog{232, 238, 240};

struct Cloud {
    Vec2 place;
    float scale;
};
// The clouds overlap, so that nothing shines through. Each comes in from its nearer side.
constexpr Cloud kClouds[] = {{{120, 120}, 1.7f}, {{160, 380}, 1.5f}, {{90, 640}, 1.7f},   {{420, 240}, 1.6f},
                             {{430, 560}, 1.7f}, {{640, 90}, 1.5f},  {{650, 400}, 1.8f},  {{660, 680}, 1.5f},
                             {{870, 220}, 1.7f}, {{880, 540}, 1.6f}, {{1150, 110}, 1.7f}, {{1130, 370}, 1.6f},
                             {{1190, 640}, 1.7f}};

Vec2 outside(Vec2 place) { return {place.x < designSize.width / 2 ? place.x - 900 : place.x + 900, place.y}; }

std::shared_ptr<Node> makeFog(const Picture& cloud) {
    auto layer = makeLayer();
    auto& veil = layer->make<ColorBox>(designSize, kFog);
    veil.setAnchor({});
    veil.setOpacity(0);
    veil.run(fadeTo(kRollIn, 1).eased(Ease::In));
    if (!cloud) return layer;
    for (const auto& [place, scale] : kClouds) {
        auto& puff = layer->make<Sprite>(cloud);
        puff.setScale(scale);
        puff.setPosition(outside(place));
        puff.run(moveTo(kRollIn, place).eased(Ease::Out));
    }
    return layer;
}

}  // namespace

Mist::~Mist() {
    if (!layer_) return;
    layer_->removeFromParent();
    stage_.blocker.pop();
}

void Mist::rollIn(std::function<void()> covered) {
    layer_ = makeFog(pictures_.find("res/scene/main/mist_cloud.png"));
    layer_->after(kRollIn, std::move(covered));
    stage_.top().add(layer_, depths::mist);
    stage_.blocker.push(true);
}

void Mist::lift(std::function<void()> gone) {
    for (const auto& part : layer_->children()) {
        part->run(fadeTo(kLift, 0).eased(Ease::In));
        if (part != layer_->children().front())
            part->run(moveTo(kLift, outside(part->position())).eased(Ease::In), "leave");
    }
    layer_->after(kLift, [this, gone = std::move(gone)] {
        stage_.blocker.pop();
        const auto then = gone;  // a copy: the call may roll the mist in again
        std::exchange(layer_, nullptr)->removeFromParent();
        then();
    });
}
