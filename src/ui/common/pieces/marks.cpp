/*
 * Fills small parts of a layout without knowing their names: pictures are taken by their order
 * among the direct children, and the text goes to the last label. Prices, flags and leagues share
 * `setPicture`, which skips a picture that isn't there. Each call sets the state afresh, so a part
 * can be filled again for other data.
 */
#include "ui/common/pieces/marks.h"

#include <string>

#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "player/league.h"
#include "player/village.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/one_by_one.h"

namespace {

constexpr std::string_view litStar = "star", darkStar = "star_off";

// The last label of the part, as a caption may stand before it.
Label* labelOf(const Widget& part) {
    const auto labels = inner::children<Label>(part);
    return labels.empty() ? nullptr : labels.back();
}

// `index` counts image views only, so labels between them don't matter. An empty picture hides the
// view, and a later one brings it back.
void setPicture(const Widget& part, std::size_t index, std::string_view picture) {
    const auto images = inner::children<ImageView>(part);
    if (index >= images.size()) return;
    images[index]->setPicture(picture);
    images[index]->setVisible(!picture.empty());
}

// The colour is written each time, or a price that was once too high would stay red after the
// player can pay.
void writePrice(Widget& price, std::string_view picture, std::string_view text, Color color) {
    setPicture(price, 0, picture);
    Label* label = labelOf(price);
    if (!label) return;
    label->setText(text);
    label->setTextColor(color);
}

}  // namespace

void setUsable(Widget& control, bool usable) {
    control.setEnabled(usable);
    control.setGray(!usable);
}

// Negative counts give an empty text too, and so hide the badge.
void showBadge(Widget& badge, int count) { showBadge(badge, count > 0 ? std::to_string(count) : ""); }

void showBadge(Widget& badge, std::string_view text) {
    badge.setVisible(!text.empty());
    if (Label* label = labelOf(badge)) label->setText(text);
}

// The search begins with the part itself and climbs through its parents, so a price nested deep
// within a button still gets the paler red.
Color lackingOn(const Node& part) {
    constexpr Color paleRed{255, 176, 156};
    for (const Node* node = &part; node; node = node->parent())
        if (dynamic_cast<const Button*>(node)) return paleRed;
    return lackingColor;
}

void showPrice(Widget& price, Cost cost, const Village& payer) {
    showPrice(price, getResourceIcon(cost.type), cost.amount, !checkResourseEnough(payer, cost));
}

void showPrice(Widget& price, std::string_view picture, int amount, bool affordable) {
    writePrice(price, picture, std::to_string(amount), affordable ? Color{} : lackingOn(price));
}

// The empty picture hides the icon, and the word gets the default colour. A later `showPrice`
// restores both.
void showPriceWord(Widget& price, std::string_view word) { writePrice(price, "", word, {}); }

void showClanFlag(Widget& part, int flag, std::string_view clanName) {
    part.setVisible(!clanName.empty());
    setPicture(part, 0, getClanFlagIcon(flag));
    if (Label* label = labelOf(part)) label->setText(clanName);
}

void showLeague(Widget& part, int trophies) {
    // Without a row for these trophies both pictures are hidden.
    const CupIconRow* league = GetCupIconConfig(trophies);
    setPicture(part, 0, league ? league->logo1 : "");
    setPicture(part, 1, league ? league->logo2 : "");
}

// Counting all children gives at least the number of stars, so none is hidden.
void showStars(Widget& row, int lit) { showStars(row, lit, static_cast<int>(row.children().size())); }

// With `lit` 2 and `of` 3 in a row of five stars, two shine, the third is dark and the last two
// are hidden.
void showStars(Widget& row, int lit, int of) {
    int number = 0;
    for (ImageView* star : inner::children<ImageView>(row)) {
        ++number;
        star->setVisible(number <= of);
        star->setPicture(number <= lit ? litStar : darkStar);
    }
}

// Touches one star and leaves its neighbours as they are. A number outside the row does nothing.
void lightStar(Widget& row, int number) {
    const auto stars = inner::children<ImageView>(row);
    if (number < 1 || number > std::ssize(stars)) return;
    stars[number - 1]->setPicture(litStar);
    stampIn(*stars[number - 1]);
}
