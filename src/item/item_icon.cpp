#include "item/item_icon.h"

#include "config/design_config.h"
#include "engine/widget/image_view.h"
#include "hero/items.h"

namespace {

constexpr int resourceType = 0;

const char* frameOf(const EquipRow* row) {
    if (!row) return g_DesignConfig.material_icon_frame[1];
    return row->type == resourceType ? g_DesignConfig.resource_icon_frame : GetItemIconFrame(row->color);
}

void fill(ImageView* image, std::string_view picture) {
    if (!image) return;
    image->setPicture(picture);
    image->setVisible(!picture.empty());
}

}  // namespace

const char* GetItemIconColorImage(int color) { return g_DesignConfig.item_icon_color[color]; }

const char* GetItemIconFrame(int color) { return g_DesignConfig.common_icon_frame[color]; }

std::string getItemName(int item) {
    const EquipRow* row = GetItem(item);
    return row ? row->name : "";
}

std::string getItemIcon(int item) {
    const EquipRow* row = GetItem(item);
    return row ? "res/ui/" + row->icon : "";
}

void setItemIconColorFM(int item, ImageView* icon, ImageView* ground, ImageView* frame) {
    const EquipRow* row = GetItem(item);
    fill(icon, getItemIcon(item));
    fill(ground, row ? GetItemIconColorImage(row->color) : "");
    fill(frame, frameOf(row));
}
