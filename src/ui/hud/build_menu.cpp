/*
 * Shows a row of action buttons and keeps it in step with a content callback. The callback is
 * asked again when the menu is stale, at least once a second; equal actions are refilled in place,
 * while different ones send the whole row out and a new one in. A row that leaves has to be gone
 * before the next is built, so show, hide and refresh all meet in gone, which looks at content_ to
 * decide whether another row follows.
 */
#include "ui/hud/build_menu.h"

#include <algorithm>

#include "core/text.h"
#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "ui/common/depths.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/build_btn.json";
constexpr float gap = 15, rise = 30, fall = 200;
constexpr Color coolingColor{105, 105, 105};

// Long labels end in a word of four characters, which gets the second line.
std::string inLines(std::string label) {
    constexpr int fitsOneLine = 11;
    constexpr std::size_t lastWord = 4;
    if (utf8_strlen(label) <= fitsOneLine) return label;
    // The letters are views into label, so the pointer difference below is an offset in bytes,
    // which insert needs where a character takes several bytes.
    const auto letters = characters(label);
    return label.insert(static_cast<std::size_t>(letters[letters.size() - lastWord].data() - label.data()), "\n");
}

// A label of two lines takes its room from the icon, whose upper edge stays where it is.
void makeRoom(ImageView& icon, const Label& label) {
    constexpr float oneLine = 36, smaller = 0.7f;
    const float height = icon.size().height, above = 1 - icon.anchor().y;
    // With height 100, anchor 0.5, scale 1 and y 50 the upper edge is at 100; at scale 0.7 the
    // icon moves to y 65 and the edge stays. Since the edge is taken from the current scale and
    // position, filling a cell again doesn't shift the icon.
    const float top = icon.position().y + above * height * icon.scale().y;
    icon.setScale(label.size().height > oneLine ? smaller : 1);
    icon.setPosition({icon.position().x, top - above * height * icon.scale().y});
}

void fill(Ui& ui, Widget& cell, const MenuButton& content) {
    const Bind bind(ui, cell, layout);
    Button& button = bind("button");
    ImageView &icon = bind("displaySpr"), &sign = bind("coinSpr");
    Label &figure = bind("lbl_top"), &label = bind("lbl_bottom"), &hint = bind("Label_SpecialHint");
    Widget& over = bind("Panel_Figure");
    button.tag = static_cast<int>(content.action);
    icon.setPicture(content.icon);
    icon.setColor(content.coolsDown ? coolingColor : Color{});
    label.setText(inLines(content.label));
    makeRoom(icon, label);

    // A price wins over a figure, as both use the same label.
    const std::string amount = content.price ? std::to_string(content.price->amount) : content.figure;
    over.setVisible(!amount.empty() || !content.hint.empty());
    figure.setVisible(!amount.empty());
    figure.setText(amount);
    figure.setTextColor(content.lacking ? lackingColor : Color{});
    sign.setVisible(content.price.has_value());
    if (content.price) sign.setPicture(getResourceIcon(content.price->type));
    hint.setVisible(!content.hint.empty());
    hint.setText(content.hint);

    // The green box is never set back: a cell keeps its action for life, since refresh refills
    // cells only when the actions are the same.
    if (content.action == BuildAction::FinishNow) button.setBoxes("btn_green");
    button.setGray(content.idle);
}

bool sameActions(const MenuButtons& left, const MenuButtons& right) {
    return std::ranges::equal(left, right, {}, &MenuButton::action, &MenuButton::action);
}

}  // namespace

BuildMenu::BuildMenu(Ui& ui, Node& parent, float height) : ui_(ui), place_(std::make_shared<Node>()) {
    place_->setPosition({designSize.width / 2, height});
    parent.addChild(place_, depths::buildMenu);
    place_->every(1, [this] { markStale(); });  // times run down
    // The flag is cleared before the refresh, so any number of markStale calls within a frame cost
    // one refresh.
    place_->eachFrame([this](double) {
        if (std::exchange(stale_, false)) refresh();
    });
}

BuildMenu::~BuildMenu() { place_->removeFromParent(); }

void BuildMenu::show(std::function<BuildMenuContent()> content, std::function<void(BuildAction)> tapped) {
    content_ = std::move(content);
    tapped_ = std::move(tapped);
    // With a row still on screen the new content waits in content_ until gone builds it. If show
    // is called again meanwhile, the last content wins.
    if (row_)
        slideOut();
    else
        build(content_());
}

void BuildMenu::hide() {
    content_ = nullptr;
    if (row_) slideOut();
}

Widget* BuildMenu::hud_getInfoBtnByIndex(int index) const {
    return index > 0 && index <= static_cast<int>(cells_.size()) ? cells_[index - 1] : nullptr;
}

void BuildMenu::build(BuildMenuContent content) {
    shown_ = std::move(content.buttons);
    row_ = std::make_shared<Widget>();
    float x = 0;
    for (const MenuButton& button : shown_) x += addButton(button, x) + gap;
    if (!content.title.empty()) addTitle(content.title);
    // x counts a gap after the last button too. Three buttons of width 100 give x = 345, a row 330
    // wide and a start at -165, which centres it on place_.
    row_->setPosition({(gap - x) / 2, 0});
    place_->addChild(row_);
    slideIn();
}

float BuildMenu::addButton(const MenuButton& content, float x) {
    Widget& cell = row_->add(ui_.load(layout));
    cells_.push_back(&cell);
    cell.name = "operation_" + std::to_string(static_cast<int>(content.action));
    fill(ui_, cell, content);
    cell.setAnchor({0, 0.5f});
    cell.setPosition({x, 0});
    Button& button = Bind(ui_, cell, layout)("button");
    button.onTap = [this, action = content.action] {
        markStale();
        // The copy keeps the callback alive if it calls show, which replaces tapped_ while it
        // runs.
        if (const auto tapped = tapped_) tapped(action);  // may end the selection, and this row with it
    };
    return cell.size().width;
}

void BuildMenu::addTitle(const std::string& title) {
    const float width = cells_.empty() ? 0 : cells_.back()->position().x + cells_.back()->size().width;
    const float top = cells_.empty() ? 0 : cells_.back()->size().height / 2;
    title_ = &row_->make<Label>(ui_, "heading");
    title_->setText(title);
    title_->setPosition({width / 2, top + jq_show_btn_levLbl_Y});
}

// The buttons rise one after the other, and each takes taps once it has arrived.
void BuildMenu::slideIn() {
    // All cells start together but take 0.1, 0.15, 0.2 seconds and so on, which makes them arrive
    // in turn.
    float seconds = 0.1f;
    for (Widget* cell : cells_) {
        const Vec2 rest = cell->position();
        cell->pauseTouches(true);
        cell->setPosition(rest - Vec2{0, rise});
        cell->run(sequence({moveTo(seconds, rest), call([cell] { cell->pauseTouches(false); })}));
        seconds += 0.05f;
    }
}

// Needs a row; the callers check for it. A second call while the row is leaving does nothing, so
// gone is scheduled once per row.
void BuildMenu::slideOut() {
    if (std::exchange(leaving_, true)) return;
    row_->pauseTouches(true);
    float seconds = 0.1f;
    for (const auto& child : row_->children()) {
        child->run(moveBy(seconds, {0, -fall}));
        seconds += 0.02f;
    }
    // By now seconds is one step longer than the last child's move: four children take 0.10 to
    // 0.16, and gone comes at 0.18.
    row_->after(seconds, [this] { gone(); });
}

void BuildMenu::gone() {
    leaving_ = false;
    // cells_ and title_ point into the row without owning anything, so they are emptied before it
    // goes.
    cells_.clear();
    title_ = nullptr;
    std::exchange(row_, nullptr)->removeFromParent();
    if (content_) build(content_());
}

void BuildMenu::refresh() {
    if (!row_ || leaving_ || !content_) return;
    BuildMenuContent now = content_();
    // The old row stays in shown_ here; gone asks for the content anew when it builds the next
    // one.
    if (!sameActions(now.buttons, shown_)) return slideOut();
    for (std::size_t i = 0; i < cells_.size(); ++i)
        if (now.buttons[i] != shown_[i]) fill(ui_, *cells_[i], now.buttons[i]);
    shown_ = std::move(now.buttons);
    if (title_) title_->setText(now.title);
}
