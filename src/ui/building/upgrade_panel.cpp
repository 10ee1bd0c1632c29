/*
 * Displays an upgrade offer: price, time, the list of needs and the button. show makes the panel
 * visible and fills it, and showNeeds decides whether the area for needs is there at all. height
 * depends on both, so the window must ask for it after show or hide.
 */
#include "ui/building/upgrade_panel.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/time_text.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "ui/building/upgrade_offer.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"

namespace {

constexpr Color white{}, red = lackingColor;
constexpr int mostLines = 4;
constexpr float lineHeight = 30;

}  // namespace

// linesTop_ is read once, before anything moves the panel, and showNeeds measures from it. It must
// stay declared after linesPanel_, since members are initialised in the order of declaration.
UpgradePanel::UpgradePanel(const Bind& bind)
    : button(bind("Button_upgrade")),
      panel_(bind("Panel_upgrade")),
      needs_(bind("Image_townhallLimit")),
      time_(bind("Label_upgradetime")),
      townHall_(bind("Label_townhallLimitTips")),
      linesPanel_(bind("Panel_Needs")),
      linesTop_(linesPanel_.position()) {
    for (int i = 1; i <= mostLines; ++i)
        lines_.push_back({bind(fmt::format("Label_HallCondition_{}", i)), bind(fmt::format("Image_IMGBG{}", i))});
}

void UpgradePanel::hide() { panel_.setVisible(false); }

float UpgradePanel::height() const {
    if (!panel_.visible()) return 0;
    // Without needs their area isn't counted: a panel of 260 with an area of 90 takes 170.
    return panel_.size().height - (needs_.visible() ? 0 : needs_.size().height);
}

void UpgradePanel::show(const UpgradeOffer& offer) {
    panel_.setVisible(true);
    // Whether the price can be paid only affects how it is shown. The button stays enabled, so
    // that the order can go on to offer what is lacking.
    showPrice(button, getResourceIcon(offer.price.type), offer.price.amount, offer.payable);
    time_.setText(convertTimeAsDHMS(offer.seconds));
    showNeeds(offer);
}

void UpgradePanel::Line::show(const std::string& text, bool met) {
    words.setVisible(true);
    words.setText(text);
    words.setTextColor(met ? white : red);
    mark.setVisible(true);
    mark.setPicture(met ? "tick" : "cross");
    mark.setColor(met ? white : red);
}

void UpgradePanel::Line::hide() {
    words.setVisible(false);
    mark.setVisible(false);
}

// Only what is seen to be missing stops the button; the order itself checks everything.
void UpgradePanel::showNeeds(const UpgradeOffer& offer) {
    for (Line& line : lines_) line.hide();
    // Needs that have no line are neither shown nor counted for the button.
    const std::size_t shown = std::min(offer.needs.size(), lines_.size());
    bool met = !offer.townHallLevel;
    for (std::size_t i = 0; i < shown; ++i) {
        lines_[i].show(offer.needs[i].words, offer.needs[i].met);
        met = met && offer.needs[i].met;
    }
    // With 2 of 4 lines in use, 60 stay free below, and the panel moves down by half of that, 30.
    const float below = lineHeight * static_cast<float>(lines_.size() - shown);
    linesPanel_.setPosition(linesTop_ - Vec2{0, below / 2});  // in the middle, however few they are
    // The separate label is for a town hall that is the only need; otherwise the offer already has
    // it among the lines.
    townHall_.setVisible(offer.townHallLevel && !shown);
    townHall_.setText(fmt::format("大本营等级需要达到{}级", offer.townHallLevel));
    needs_.setVisible(offer.townHallLevel || shown);
    button.setEnabled(met);
    button.showGray(!met, false);
}
