/*
 * Marks the loaded content with the layout's name and compares that mark on the next call, so a
 * reused holder keeps its widgets.
 */
#include "ui/common/pieces/row_layout.h"

Bind holdLayout(Ui& ui, Widget& holder, std::string_view layout) {
    if (holder.children().empty() || holder.children().front()->name != layout) {
        holder.removeAllChildren();
        Widget& content = holder.add(ui.load(layout));
        content.name = layout;
        content.setAnchor({0, 0});
        content.setPosition({0, 0});
    }
    holder.setSize(holder.children().front()->size());
    return {ui, holder, layout};
}
