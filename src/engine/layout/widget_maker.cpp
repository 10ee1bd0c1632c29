/*
 * Builds a tree of widgets from arranged elements, from the top down. makeKind picks a builder by
 * the element's kind, and makeWidget then sets the size, the look common to all kinds and the
 * children. Lists, scrolls and pages take their children in their own builders through Ui::make,
 * which leads back to makeWidget, so the general step has to leave them out. Sizes and positions
 * come from the element, which must therefore be arranged beforehand.
 */
#include "engine/layout/widget_maker.h"

#include "engine/layout/layout_arrange.h"
#include "engine/layout/ui.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/progress_bar.h"
#include "engine/widget/text_field.h"

namespace {

// The sample replaces the text only while samples are shown and there is one. The result refers
// into the element, so it mustn't outlive it.
const std::string& shownText(const Ui& ui, const Element& element) {
    return ui.samples() && !element.sample.empty() ? element.sample : element.text;
}

TextRoom roomOf(const Element& element) {
    TextRoom room;
    room.align = element.textAlign.value_or(Align::Start);
    // Without lines, the room's width and line count keep their defaults, so the arranged width
    // doesn't limit the text here.
    if (element.lines > 0) {
        room.width = element.own.size.width;
        room.lines = element.lines < anyLines ? element.lines : 0;
    }
    // With fitsBox the arranged width is the limit to fit into, in place of the element's own
    // `fit`.
    room.fit = element.fitsBox ? element.own.size.width : element.fit;
    return room;
}

std::shared_ptr<Widget> makeLabel(Ui& ui, const Element& element) {
    auto label = std::make_shared<Label>(ui, element.textStyle);
    label->setRoom(roomOf(element));
    label->setText(shownText(ui, element));
    return label;
}

std::shared_ptr<Widget> makeImage(Ui& ui, const Element& element) {
    auto image = std::make_shared<ImageView>(ui);
    image->setSize(element.own.size);
    image->setStretched(element.stretch);
    image->setFlip(element.flipX, element.flipY);
    // A text on an image names its picture and goes through the theme, so an icon "coin" becomes
    // "icon_coin.png". With no text, element.image is used as it stands.
    image->setPicture(shownText(ui, element).empty() ? element.image : ui.theme().picture(shownText(ui, element)));
    return image;
}

// Buttons and check boxes differ only in the class made here, so Kind needs all the setters below.
template <class Kind>
std::shared_ptr<Widget> makeButton(Ui& ui, const Element& element) {
    auto button = std::make_shared<Kind>(ui);
    button->setSize(element.own.size);
    // The smaller padding counts: 24 on the left and 10 on top give an edge of 10.
    button->setEdge(std::min(element.pad.left, element.pad.top));
    button->setTitleStyle(element.textStyle);
    button->setTitle(shownText(ui, element));
    button->setPicture(element.image);
    button->setBoxes(element.box, element.onBox);
    button->setSelected(element.checked);
    button->silent = element.silent;
    if (element.pack) button->setPacked(element.gap.x);
    return button;
}

std::shared_ptr<Widget> makeField(Ui& ui, const Element& element) {
    auto field = std::make_shared<TextField>(ui);
    field->setBox(element.box);
    field->setEdge(element.pad.left);
    field->setTextStyle(element.textStyle);
    field->setPlaceholder(element.placeholder);
    field->setMaxLength(element.maxLength);
    field->setText(shownText(ui, element));
    return field;
}

std::shared_ptr<Widget> makeProgress(Ui& ui, const Element& element) {
    auto bar = std::make_shared<ProgressBar>(ui);
    bar->setBoxes(element.box, element.fill);
    bar->setTextStyle(element.textStyle);
    bar->setText(shownText(ui, element));
    // A sample bar whose value is 0 is shown at 60, so that its fill can be seen; other values are
    // kept.
    bar->setPercent(ui.samples() && element.value == 0 ? 60 : element.value);
    return bar;
}

// Returns the Kind itself and not a Widget, as the callers go on with setters that only their
// class has.
template <class Kind>
std::shared_ptr<Kind> makePanel(Ui& ui, const Element& element) {
    auto panel = std::make_shared<Kind>(ui);
    panel->setBox(element.box);
    panel->setBlocking(element.blocks);
    if (element.pack) panel->setPacked(element.gap.x);
    return panel;
}

std::shared_ptr<Widget> makeScroll(Ui& ui, const Element& element) {
    auto scroll = makePanel<ScrollView>(ui, element);
    scroll->setAcross(element.across);
    scroll->setSize(element.own.size);
    // Children go into the content, not the scroll view itself. The content's size is `inner`,
    // apart from the visible size set above.
    for (const auto& child : element.children) scroll->content().add(ui.make(child));
    scroll->setContentSize(element.inner);
    return scroll;
}

std::shared_ptr<Widget> makePage(Ui& ui, const Element& element) {
    auto pages = makePanel<PageView>(ui, element);
    pages->setSize(element.own.size);
    for (const auto& child : element.children) pages->addPage(ui.make(child));
    return pages;
}

std::shared_ptr<Widget> makeList(Ui& ui, const Element& element) {
    auto list = makePanel<ListView>(ui, element);
    list->setAcross(element.across);
    list->setRowModel(element.rowModel);
    list->setColumns(element.columns);
    list->setGap(element.gap);
    list->setSize(element.own.size);
    // Children written in the layout become rows at once, apart from any made by the row model.
    for (const auto& child : element.children) list->append(ui.make(child));
    // Sample rows need a row model. A sampleRows of 3 passes three zero ids, and the empty
    // function leaves each row as it was made.
    if (ui.samples() && element.rowModel)
        list->showRows(std::vector<std::uint64_t>(element.sampleRows), [](std::size_t, Widget&) {});
    return list;
}

std::shared_ptr<Widget> makeKind(Ui& ui, const Element& element) {
    switch (element.kind) {
        case ElementKind::Label: return makeLabel(ui, element);
        case ElementKind::Image: return makeImage(ui, element);
        case ElementKind::Button: return makeButton<Button>(ui, element);
        case ElementKind::Check: return makeButton<CheckBox>(ui, element);
        case ElementKind::Field: return makeField(ui, element);
        case ElementKind::Progress: return makeProgress(ui, element);
        case ElementKind::List: return makeList(ui, element);
        case ElementKind::Scroll: return makeScroll(ui, element);
        case ElementKind::Page: return makePage(ui, element);
        // Leaves the switch for the plain panel below, which a value outside the enum would get
        // too.
        case ElementKind::Panel: break;
    }
    return makePanel<Panel>(ui, element);
}

// A box around nothing but a list ends after the last row.
void endAfterRows(Widget& panel, const Element& element) {
    if (element.kind != ElementKind::Panel || element.box.empty() || element.flow != Flow::Stack) return;
    // Checks for emptiness before front() is called. The first child has to be stretched across,
    // and the cast then tells whether it is a list.
    const bool isFilled = !element.children.empty() && element.children.front().at.x == Align::Stretch;
    auto* list = isFilled ? dynamic_cast<ListView*>(panel.children().front().get()) : nullptr;
    // The cast to Panel holds because the first check let through only ElementKind::Panel, for
    // which makeKind makes a Panel.
    if (list && !list->across()) list->setGround(static_cast<Panel&>(panel));
}

void setLook(Widget& widget, const Element& element) {
    widget.name = element.name;
    widget.tag = element.tag;
    const Vec2 anchor = anchorOf(element);
    widget.setAnchor(anchor);
    // A position is that of the anchor, not of the upper left corner: origin (10, 20), size 100 by
    // 40 and anchor (0.5, 0.5) give (60, 40).
    widget.setPosition(element.own.origin +
                       Vec2{anchor.x * element.own.size.width, anchor.y * element.own.size.height});
    widget.setScale(element.scale);
    widget.setRotation(element.rotation);
    widget.setOpacity(element.opacity);
    if (element.tint) widget.setColor(*element.tint);
    // These switches go one way: an unset flag leaves the widget's own default untouched.
    if (element.hidden) widget.setVisible(false);
    if (element.disabled) widget.setEnabled(false);
    if (element.gray) widget.setGray(true);
    if (element.clips) widget.setClipping(true);
    if (element.touch > 0) widget.touch().margin = element.touch;
}

}  // namespace

std::shared_ptr<Widget> makeWidget(Ui& ui, const Element& element) {
    auto widget = makeKind(ui, element);
    // A label gets no size from here; makeLabel has given it a room and a text instead.
    const bool ownSize = element.kind == ElementKind::Label;
    if (!ownSize) widget->setSize(element.own.size);
    setLook(*widget, element);
    const bool hasContent =
        element.kind == ElementKind::List || element.kind == ElementKind::Scroll || element.kind == ElementKind::Page;
    // Adding the children of the three content kinds here would make them a second time.
    if (!hasContent)
        for (const auto& child : element.children) widget->add(makeWidget(ui, child));
    // Has to come after the children are added, as it looks for the list among the panel's
    // children.
    endAfterRows(*widget, element);
    return widget;
}
