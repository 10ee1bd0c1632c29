#include "engine/widget/panel.h"

#include "engine/draw/nine_patch.h"
#include "engine/layout/ui.h"

Panel::Panel(Ui& ui) : ui_(ui) {}

void Panel::setBox(std::string_view box) { box_ = ui_.box(box); }

void Panel::draw(Renderer& renderer) {
    if (box_) box_->draw(renderer, world(), {{0, foot_}, {size().width, size().height - foot_}}, shownColor_);
}

void Panel::update(double seconds) {
    if (gap_ < 0) return Widget::update(seconds);
    pack();
}

void Panel::pack() {
    float width = -gap_;
    for (const auto& child : children())
        if (child->visible()) width += child->size().width * child->scale().x + gap_;
    if (width == packedWidth_) return;
    packedWidth_ = width;
    float x = (size().width - width) / 2;
    for (const auto& child : children()) {
        if (!child->visible()) continue;
        const float own = child->size().width * child->scale().x;
        child->setPosition({x + child->anchor().x * own, child->position().y});
        x += own + gap_;
    }
}

std::shared_ptr<Widget> Panel::clone() const {
    auto copy = std::make_shared<Panel>(ui_);
    copyLook(*copy);
    copyTo(*copy);
    return copy;
}

void Panel::copyLook(Panel& copy) const {
    copy.box_ = box_;
    copy.blocks_ = blocks_;
    copy.gap_ = gap_;
}
