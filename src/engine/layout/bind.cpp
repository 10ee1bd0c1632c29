/*
 * Holds the lookups by type here, where Button, Label and ImageView are complete, as the
 * dynamic_cast in get() needs them to be.
 */
#include "engine/layout/bind.h"

#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"

Widget& Bind::widget(std::string_view name) const { return get<Widget>(name); }
Button& Bind::button(std::string_view name) const { return get<Button>(name); }
Label& Bind::label(std::string_view name) const { return get<Label>(name); }
ImageView& Bind::image(std::string_view name) const { return get<ImageView>(name); }

// The number is not padded: "btn_", 3 and "_icon" give "btn_3_icon".
std::string numbered(std::string_view name, int number, std::string_view rest) {
    return std::string(name) + std::to_string(number) + std::string(rest);
}
