#include "engine/widget/progress_bar.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/nine_patch.h"
#include "engine/draw/renderer.h"
#include "engine/layout/ui.h"
#include "engine/text/text_wrap.h"

namespace {
constexpr float edge = 4;  // of the trough around its fill
}

ProgressBar::ProgressBar(Ui& ui) : ui_(ui) {}

void ProgressBar::setPercent(float percent) {
    percent_ = std::isfinite(percent) ? std::clamp(percent, 0.0f, 100.0f) : 0;
}

void ProgressBar::setShare(double part, double whole) {
    setPercent(whole > 0 ? static_cast<float>(100 * part / whole) : 0);
}

void ProgressBar::setBoxes(std::string_view trough, std::string_view fill) {
    trough_ = ui_.box(trough);
    fill_ = ui_.box(fill);
}

void ProgressBar::setText(std::string_view text) {
    text_ = text;
    shape();
}

void ProgressBar::setTextStyle(const TextStyle& style) {
    style_ = style;
    shape();
}

void ProgressBar::shape() {
    shape_ = text_.empty() ? TextShape() : TextShape(ui_.fonts().glyphs(style_), decodeUtf8(text_), {});
}

void ProgressBar::draw(Renderer& renderer) {
    const auto [width, height] = size();
    const float border = trough_ ? std::min(edge, height / 5) : 0;
    if (trough_) trough_->draw(renderer, world(), {{}, size()}, shownColor_);
    if (fill_ && percent_ > 0) {
        // The fill keeps its round ends: what is less than they need is cut off.
        const float full = width - 2 * border, filled = full * percent_ / 100,
                    whole = std::max(filled, height - 2 * border);
        const Rect box{{border, border}, {whole, height - 2 * border}};
        if (whole > filled) renderer.pushClip(world().box({{border, 0}, {filled, height}}));
        fill_->draw(renderer, world(), box, shownColor_);
        if (whole > filled) renderer.popClip();
    }
    if (text_.empty()) return;
    const Vec2 corner{(width - shape_.size().width) / 2, (height - shape_.size().height) / 2};
    shape_.draw(renderer, Transform{1, 0, 0, 1, corner.x, corner.y}.then(world()), {}, shownColor_ * style_.color);
}

std::shared_ptr<Widget> ProgressBar::clone() const {
    auto copy = std::make_shared<ProgressBar>(ui_);
    copy->trough_ = trough_;
    copy->fill_ = fill_;
    copy->percent_ = percent_;
    copy->text_ = text_;
    copy->setTextStyle(style_);
    copyTo(*copy);
    return copy;
}
