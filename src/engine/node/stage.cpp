/*
 * Drives the running scene and the layer above it: time, drawing, touches and the back key. `step`
 * passes time to the router, then `advance` moves the fade on and advances the nodes that are
 * active. A change of scene with a fade swaps the scenes at the darkest moment; without one it
 * happens at once. While a fade runs, new touches, the wheel and the back key are ignored.
 */
#include "engine/node/stage.h"

#include <algorithm>
#include <limits>

#include "engine/draw/renderer.h"
#include "engine/node/node.h"

namespace {
constexpr int aboveAll = std::numeric_limits<int>::max();

std::shared_ptr<Node> makeTop() {
    auto top = makeLayer();
    top->setGlobalDepth(aboveAll);
    return top;
}
}  // namespace

std::shared_ptr<Node> makeLayer() {
    auto layer = std::make_shared<Node>();
    // With the anchor at 0, 0 the layer's own coordinates equal those of the design screen.
    layer->setAnchor({});
    layer->setSize(designSize);
    return layer;
}

struct Stage::BackHandler : Listening {
    std::function<bool()> function;
};

Stage::Stage()
    : blocker([this] { router_.cancelAll(); }),
      router_([this](Vec2 place) { return frontFirst(place); }),
      top_(makeTop()) {
    top_->setStage(this);
}

Stage::~Stage() {
    // Nodes may be held elsewhere and outlive the stage, so they must let go of it while its
    // members still exist.
    if (scene_) scene_->setStage(nullptr);
    top_->setStage(nullptr);
}

void Stage::runScene(std::shared_ptr<Node> scene, float fadeThroughBlack) {
    if (fadeThroughBlack > 0) {
        const bool first = !scene_;
        const double dark = first ? 1 : darkness();  // goes on from the darkness that the player sees
        // The first scene has nothing to fade out, so it starts at half time, fully dark.
        // Otherwise the time is chosen to match: a darkness of 0.5 and a new fade of 1 second
        // start at 0.25. `darkness` has to be read before `fade_` is overwritten.
        fade_ = {first ? nullptr : scene, fadeThroughBlack, dark * fadeThroughBlack / 2};
        if (first)
            enter(std::move(scene));
        else
            sceneLeaving();
        return;
    }
    fade_ = {};
    // Listeners still find the old scene in place.
    if (scene_) sceneLeaving();
    enter(std::move(scene));
    sceneEntered();
}

void Stage::enter(std::shared_ptr<Node> scene) {
    // `scene_` is already null when the old scene hears `left`, and `last` keeps that scene alive
    // until it has.
    if (const auto last = std::exchange(scene_, nullptr)) last->setStage(nullptr);
    scene_ = std::move(scene);
    scene_->setStage(this);
}

void Stage::setFixedStep(double seconds) {
    fixedStep_ = seconds;
    unspent_ = 0;
}

void Stage::step(double seconds) {
    constexpr double rounding = 1e-9;
    // Touches get the time as measured, without speed or fixed steps.
    router_.pass(seconds);
    seconds *= speed_ > 0 ? speed_ : 1;
    if (fixedStep_ <= 0) return advance(seconds);
    unspent_ += seconds;
    // What is left over is carried on: with steps of 0.02, a frame of 0.05 makes two and keeps
    // 0.01, and the next makes three. `rounding` keeps a sum that falls short by a hair from
    // losing a step. `fixedStep_` is tested again because a callback may set it to 0, and the loop
    // would then never end.
    while (fixedStep_ > 0 && unspent_ >= fixedStep_ - rounding) {
        unspent_ -= fixedStep_;
        advance(fixedStep_);
    }
}

// Nodes that a callback adds begin with the next frame, and those that it removes are left out of this one.
void Stage::advance(double seconds) {
    advanceFade(seconds);
    // Taken out of the member, so that a nested call would not change the list being walked. The
    // list also holds its nodes, so none is destroyed before its turn.
    auto active = std::move(active_);
    if (scene()) scene()->listActive(active);
    top_->listActive(active);
    for (const auto& node : active)
        if (node->stage()) node->advance(seconds);
    // Lets go of the nodes now rather than in the next frame, but keeps the memory.
    active.clear();
    active_ = std::move(active);
    router_.leaveGone();
}

void Stage::advanceFade(double seconds) {
    if (!changingScene()) return;
    fade_.elapsed += seconds;
    if (fade_.next && fade_.elapsed >= fade_.seconds / 2) enter(std::exchange(fade_.next, nullptr));
    // Entering a scene may itself have begun another fade; its `next` is then set, and that fade
    // must not be ended here.
    if (fade_.elapsed < fade_.seconds || fade_.next) return;
    // Cleared before the signal, so listeners see the change as over and may start another.
    fade_ = {};
    sceneEntered();
}

float Stage::darkness() const {
    if (!changingScene()) return 0;
    // Rises to 1 at half time and falls again: for a fade of 1 second, 0.5 at 0.25, 1 at 0.5 and
    // 0.5 at 0.75.
    return static_cast<float>(1 - std::abs(2 * fade_.elapsed / fade_.seconds - 1));
}

void Stage::draw(Renderer& renderer) {
    if (scene()) scene()->visit(renderer, 1);
    if (const float dark = darkness(); dark > 0) {
        // Covers nodes of the scene that have a global depth, too. The top layer is drawn after it
        // and stays clear of the dark.
        const int depth = renderer.setDepth(aboveAll);
        renderer.fill({}, {{}, designSize}, {0, 0, 0, static_cast<unsigned char>(std::min(dark, 1.0f) * 255)});
        renderer.setDepth(depth);
    }
    top_->visit(renderer, 1);
}

std::vector<TouchHit> Stage::frontFirst(Vec2 place) {
    std::vector<TouchHit> hits;
    if (scene()) scene()->listHits(place, 0, hits);
    top_->listHits(place, aboveAll, hits);
    std::ranges::reverse(hits);
    // Priority goes before depth: priority 1 in the scene comes ahead of priority 0 in the top
    // layer. The sort must be stable, since ties rely on the reversed drawing order.
    std::ranges::stable_sort(hits, [](const TouchHit& left, const TouchHit& right) {
        return left.priority != right.priority ? left.priority > right.priority : left.globalDepth > right.globalDepth;
    });
    return hits;
}

void Stage::touchDown(int id, Vec2 place) {
    if (!blocker.blocking() && !changingScene()) router_.down(id, place);
}

void Stage::wheel(Vec2 place, float amount) {
    if (!blocker.blocking() && !changingScene()) router_.wheel(place, amount);
}

Connection Stage::onBack(std::function<bool()> handler) {
    std::erase_if(backHandlers_, [](const auto& each) { return each.expired(); });
    auto entry = std::make_shared<BackHandler>();
    entry->function = std::move(handler);
    backHandlers_.push_back(entry);
    // The list holds weak pointers, so the connection alone keeps the handler; dropping it is
    // enough to take the handler out.
    return Connection(std::move(entry));
}

void Stage::pressBack() {
    if (blocker.blocking() || changingScene()) return;
    // A copy, as a handler may add others; those are not asked for this press.
    const auto handlers = backHandlers_;
    for (auto each = handlers.rbegin(); each != handlers.rend(); ++each)
        if (const auto handler = each->lock(); handler && handler->on && handler->function()) return;
}
