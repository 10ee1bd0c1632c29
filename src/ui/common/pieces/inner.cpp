/*
 * Each function looks up a widget by name and kind, and does nothing if it is absent or of another
 * kind. `setPlate` hands the widget to `showBadge`, which writes the text and hides the box when
 * it is empty.
 */
#include "ui/common/pieces/inner.h"

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "ui/common/pieces/marks.h"

namespace inner {

void show(Widget& part, std::string_view name, bool shown) {
    if (Widget* widget = named(part, name)) widget->setVisible(shown);
}

void setText(Widget& part, std::string_view name, std::string_view text) {
    if (Label* label = named<Label>(part, name)) label->setText(text);
}

void setPicture(Widget& part, std::string_view name, std::string_view picture) {
    if (ImageView* image = named<ImageView>(part, name)) image->setPicture(picture);
}

void setPlate(Widget& part, std::string_view name, std::string_view text) {
    if (Widget* plate = named(part, name)) showBadge(*plate, text);
}

}  // namespace inner
