/*
 * Draws one picture inside the widget's box, either fitted with its shape kept or stretched. Until
 * a size is set, the box follows the picture.
 */
#include "engine/widget/image_view.h"

#include "engine/layout/ui.h"

ImageView::ImageView(Ui& ui) : ui_(ui) {}

void ImageView::setPicture(std::string_view iconOrFile) {
    if (iconOrFile == name_) return;
    setPicture(ui_.picture(iconOrFile));
    // Stored last, because the other setPicture clears the name.
    name_ = iconOrFile;
}

void ImageView::setPicture(Picture picture) {
    name_.clear();
    picture_ = std::move(picture);
    // Calls the base directly: the class's own setSize would mark the size as given from outside.
    if (!placed_) Widget::setSize(picture_.size);
}

void ImageView::setSize(Size size) {
    // A size of zero both ways lets the next picture set the size again.
    placed_ = size.width > 0 || size.height > 0;
    Widget::setSize(size);
}

Rect ImageView::shown() const {
    if (stretched_ || picture_.size.width <= 0 || picture_.size.height <= 0) return {{}, size()};
    return fitted(picture_.size, {{}, size()});
}

void ImageView::draw(Renderer& renderer) {
    if (picture_) picture_.draw(renderer, world(), shown(), shownColor_, flipX_, flipY_);
}

std::shared_ptr<Widget> ImageView::clone() const {
    auto copy = std::make_shared<ImageView>(ui_);
    copy->name_ = name_;
    copy->picture_ = picture_;
    copy->stretched_ = stretched_;
    copy->flipX_ = flipX_;
    copy->flipY_ = flipY_;
    copyTo(*copy);
    return copy;
}
