/*
 * Keeps the signs above one building in step with its look. show compares the new look with the
 * last one and passes it on to showJob, showTag or showGoods where their part has changed. These
 * make their widgets when first needed and hang them on a shared board, a node on the layer that
 * is itself made on first use. The tag also gives way to the building's name and to the guide's
 * arrow, which showOrHideTag settles for both.
 */
#include "build/build_signs.h"

#include <utility>

#include "common/constants_files.h"
#include "common/constants_map.h"
#include "common/game_types.h"
#include "core/time_text.h"
#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"

namespace {

constexpr int boardDepth = 8000;  // above all buildings, below what flies
constexpr int arrowDepth = 4;     // above the other signs
constexpr Color noRoom{255, 90, 80};

struct TagLook {
    const char* layout;
    const char* text;  // null: the layout's own text
};
TagLook tagLook(BuildLook::Tag tag) {
    constexpr const char *idle = "res/ui/newui/scene_tagitem1.json", *request = "res/ui/newui/scene_tagitem2.json";
    switch (tag) {
        case BuildLook::NoResearch: return {idle, jq_build_tag_text[0]};
        case BuildLook::NoSpell: return {idle, jq_build_tag_text[1]};
        case BuildLook::CoolingDown: return {request, jq_build_tag_text[2]};
        case BuildLook::NoTraining: return {idle, jq_build_tag_text[3]};
        case BuildLook::MayRequest: return {request, nullptr};
        default: return {idle, nullptr};
    }
}

// Swings a little, so that it is noticed.
Action hover() {
    // The two moves cancel out, so the widget doesn't drift however long it swings.
    return repeatForever(
        sequence({moveBy(0.9f, {0, 6}).eased(Ease::SineInOut), moveBy(0.9f, {0, -6}).eased(Ease::SineInOut)}));
}

}  // namespace

BuildSigns::~BuildSigns() {
    // The signs are children of the board, so taking it off the layer takes them along. The layer
    // must outlive this object.
    if (board_) board_->removeFromParent();
}

Node& BuildSigns::board() {
    if (!board_) {
        board_ = std::make_shared<Node>();
        // The board may be made long after the building was placed, so it starts from the
        // remembered foot.
        board_->setPosition(foot_);
        layer_.addChild(board_, boardDepth);
    }
    return *board_;
}

void BuildSigns::setPosition(Vec2 foot) {
    foot_ = foot;
    if (board_) board_->setPosition(foot);
}

std::shared_ptr<Widget> BuildSigns::hang(const char* layout, float height, int depth) {
    auto widget = art_.ui.load(layout);
    // Anchored at the middle of its lower edge: the height is where the widget begins, and it
    // grows upwards from there.
    widget->setAnchor({0.5f, 0});
    widget->setPosition({0, height});
    board().addChild(widget, depth);
    return widget;
}

void BuildSigns::show(const BuildLook& look) {
    if (look.job != shown_.job || look.type != shown_.type) showJob(look);
    // The level counts too, because the tag's height is worked out from the look and is set only
    // when the tag is made.
    if (look.tag != shown_.tag || look.level != shown_.level) showTag(look);
    if (look.goods != shown_.goods) showGoods(look);
    // Must come last, since the comparisons above need the previous look.
    shown_ = look;
}

BuildSigns::Panel BuildSigns::makePanel(const BuildLook& look) {
    constexpr const char* layout = "res/ui/newui/build_main_show_panel.json";
    auto root = hang(layout, nameHeight(look) - 40, 2);
    const Bind bind(art_.ui, *root, layout);
    // The references point into the widget tree under root, which the panel holds on to for as
    // long as they are used.
    return {root, bind("show_icon"), bind("Image_ArmyHead"), bind("show_pro"), bind("show_lbl")};
}

void BuildSigns::showJob(const BuildLook& look) {
    const BuildJob& job = look.job;
    if (job.kind == BuildJob::None) {
        if (panel_) panel_->root->removeFromParent();
        panel_.reset();
        return;
    }
    if (!panel_) panel_ = std::make_unique<Panel>(makePanel(look));
    const bool makes = job.kind == BuildJob::Production;
    panel_->clock.setVisible(!makes);
    // The product's parent is switched, not just the picture, so that whatever else it holds goes
    // with it. Clock and product are never shown together.
    panel_->product.parent()->setVisible(makes);
    // The time changes far more often than the icon, so the picture is set only when it differs.
    if (makes && panel_->product.picture() != job.icon) panel_->product.setPicture(job.icon);
    panel_->bar.setPercent(static_cast<float>(job.percent));
    panel_->time.setText(job.waits ? "已暂停" : getFormatTimeStrBySec(job.secondsLeft));
}

void BuildSigns::showTag(const BuildLook& look) {
    if (tag_) tag_->removeFromParent();
    tag_.reset();
    if (look.tag == BuildLook::NoTag) return;
    const auto [layout, text] = tagLook(look.tag);
    tag_ = hang(layout, tagHeight(look), 1);
    if (text) Bind(art_.ui, *tag_, layout)("Label_Word").operator Label&().setText(text);
    tag_->run(hover());
    showOrHideTag();
}

void BuildSigns::showOrHideTag() {
    // Both reasons for hiding are kept apart, so ending one of them doesn't bring the tag back
    // while the other still holds.
    if (tag_) tag_->setVisible(!tagHidden_ && !arrow_);
}

void BuildSigns::hideTag(bool hidden) {
    tagHidden_ = hidden;
    showOrHideTag();
}

void BuildSigns::showArrow(float height, float scale) {
    if (arrow_) return;
    arrow_ = std::make_shared<Sprite>(art_.pictures.get("res/ui/newui/Arrow.png"));
    arrow_->setScale(scale);
    arrow_->setPosition({0, height});
    // Each half takes 0.5 seconds and the moves cancel out. With a scale of 0.5 the arrow shrinks
    // to 0.5 on the way down and grows to 0.65 on the way up.
    arrow_->run(repeatForever(sequence({together({moveBy(0.5f, {0, -20}), scaleTo(0.5f, scale)}),
                                        together({moveBy(0.5f, {0, 20}), scaleTo(0.5f, 1.3f * scale)})})));
    board().addChild(arrow_, arrowDepth);
    showOrHideTag();
}

void BuildSigns::hideArrow() {
    // Empties arrow_ before showOrHideTag looks at it, or the tag would stay hidden. Without an
    // arrow this changes nothing.
    if (const auto arrow = std::exchange(arrow_, nullptr)) arrow->removeFromParent();
    showOrHideTag();
}

void BuildSigns::showGoods(const BuildLook& look) {
    if (look.goods == BuildLook::Little) {
        if (bubble_) bubble_->removeFromParent();
        bubble_.reset();
        return;
    }
    constexpr const char* layout = "res/ui/newui/scene_tagitem3.json";
    if (!bubble_) {
        bubble_ = hang(layout, nameHeight(look) - 36, 3);
        bubble_->run(hover());
    }
    const Bind bind(art_.ui, *bubble_, layout);
    ImageView& icon = bind("Image_ResIcon");
    // Resources count from 1 and the pictures from 0. Goods other than Little may therefore be set
    // only on a type that produces something.
    icon.setPicture(jq_config_build_gather_png[resourceOfProducer(look.type) - 1]);
    icon.setColor(look.goods == BuildLook::NoRoom ? noRoom : Color{});
    Widget& plate = bind("Panel_SceneTagItem3");
    plate.onTap = [this] {
        // gather is read at the tap, so it may be set after the bubble was made. The copy keeps
        // the function alive even if the call replaces gather.
        if (const auto act = gather) act();
    };
}
