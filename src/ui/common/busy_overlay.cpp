/*
 * Puts a waiting animation on the running scene and lays covers over the nodes whose touches must
 * stop. Both are held here by weak pointers only, since the node tree owns them. Whichever way a
 * wait finishes, by a call, by its timer or by the release of the last hold, it goes through the
 * same clean-up of overlay, covers and hold.
 */
#include "ui/common/busy_overlay.h"

#include <string>

#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "engine/widget/label.h"
#include "ui/common/depths.h"

namespace {

constexpr std::string_view limit = "limit";
constexpr Vec2 middle{designSize.width / 2, designSize.height / 2};

template <class Kind = Sprite>
Kind& addPicture(Node& overlay, Ui& ui, const char* name, float raised) {
    auto& picture = overlay.make<Kind>(ui.picture(name));
    picture.setPosition(middle + Vec2{0, raised});
    return picture;
}

// The outer ring runs out in a second; then the light flares up, and it begins again.
void turnForever(Progress& outer, Progress& inner, Node& light) {
    const auto showShare = [](Progress& ring, float share) { return call([&ring, share] { ring.setShare(share); }); };
    // One round takes 1.8 seconds: 1 for the outer ring, then 0.8 in which the inner ring is
    // empty. The flare runs on the light itself, 0.4 seconds up and 0.4 down, and so fills just
    // that delay.
    outer.run(repeatForever(sequence({
        follow(1, [&outer](Node&, float done) { outer.setShare(1 - done); }),
        showShare(inner, 0),
        call([&light] { light.run(sequence({show(), fadeTo(0.4f, 200 / 255.0f), fadeTo(0.4f, 0), hide()})); }),
        delay(0.8f),
        showShare(inner, 1),
    })));
}

void countDots(Label& label) {
    // The counter lives in the handler and goes 0, 1, 2, 3 and back to 0, so the text repeats
    // every two seconds.
    label.every(0.5, [&label, dots = 0]() mutable {
        label.setText("努力加载中" + std::string(dots, '.'));
        dots = (dots + 1) % 4;
    });
}

std::shared_ptr<Node> makeOverlay(Ui& ui) {
    auto overlay = makeLayer();
    const auto& base = addPicture(*overlay, ui, "Sloading01.png", 0);
    auto& outer = addPicture<Progress>(*overlay, ui, "Sloading01_d.png", 0);
    auto& light = addPicture(*overlay, ui, "light.png", 6);
    light.setScale(3);
    light.setOpacity(0);
    light.setVisible(false);
    addPicture(*overlay, ui, "Sloading02.png", 6);
    auto& inner = addPicture<Progress>(*overlay, ui, "Sloading02_d_l.png", 6);
    turnForever(outer, inner, light);

    TextStyle style = ui.textStyle("title");
    style.size = 50;
    auto& label = overlay->make<Label>(ui, style);
    // Anchored at its left edge, the text grows to the right and doesn't shift as dots are added.
    label.setAnchor({0, 0.5f});
    label.setPosition(middle + Vec2{30 - base.size().width / 2, 0});
    label.setText("努力加载中");
    countDots(label);
    return overlay;
}

}  // namespace

void BusyOverlay::show(Node& held) {
    // The earlier wait ends even when there is no scene to show a new one on.
    end();
    if (!stage_.scene()) return;
    cover(held);
    auto overlay = makeOverlay(ui_);
    // The timer belongs to the overlay and goes with it; its name lets keepWaiting stop it and
    // leave the animation running.
    overlay->after(timeLimit, [this] { end(); }, limit);
    overlay_ = overlay;
    stage_.scene()->add(std::move(overlay), depths::busy);
}

// Lays a cover over `held` that takes its touches. Pausing them wouldn't do: windows pause and free their own touches
// as they close and open.
void BusyOverlay::cover(Node& held) {
    auto cover = makeLayer();
    cover->touch().hits = [](Vec2) { return true; };
    cover->touch().began = [](const Touch&) { return true; };
    covers_.push_back(cover);
    held.add(std::move(cover), depths::busy);
}

std::shared_ptr<void> BusyOverlay::during(Node& held) {
    // A later caller joins the present wait: it adds a cover for its own node and shares the hold,
    // so the overlay stays until the last of them lets go.
    if (const auto shared = hold_.lock(); shared && shown()) {
        cover(held);
        return shared;
    }
    show(held);
    const auto endOwn = whileAlive(life_, [this, own = overlay_](void*) {
        // A hold may outlive its overlay, so it ends only the one it was made for. Two expired
        // pointers would compare as equal, hence the first test.
        if (!own.expired() && own.lock() == overlay_.lock()) end();
    });
    // The pointer owns nothing; only its deleter matters, which runs when the last copy is gone.
    const std::shared_ptr<void> hold(this, endOwn);
    hold_ = hold;
    return hold;
}

void BusyOverlay::end() {
    hold_.reset();
    // The list is emptied before the covers are removed, so a nested call would find none of them
    // again.
    for (const auto& each : std::exchange(covers_, {}))
        if (const auto cover = each.lock()) cover->removeFromParent();
    if (const auto overlay = std::exchange(overlay_, {}).lock()) overlay->removeFromParent();
}

void BusyOverlay::keepWaiting() {
    if (const auto overlay = overlay_.lock()) overlay->stop(limit);
}
