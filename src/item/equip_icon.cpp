/*
 * Draws bag items into an icon layout. showItem fills ground, picture and rim wherever a layout
 * has these names, setEquipIcon adds count and marks on top of it, and showIconIn makes the icon
 * on first use and refills it afterwards.
 */
#include "item/equip_icon.h"

#include "common/constants_files.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "hero/equipment.h"
#include "item/item_icon.h"

namespace {
constexpr auto layout = "res/ui/newui/item_icon.json";
}  // namespace

void showItem(const Bind& place, int item) {
    ImageView &ground = place("Image_RareBG"), &picture = place("Image_Icon"), &rim = place("Image_Rim");
    const int color = getEquipColorByType(item);
    ground.setPicture(item ? getEquipBackgroundImage(color) : DEFAULT_BG_IMAGE);
    picture.setPicture(getItemIcon(item));
    rim.setPicture(item ? getEquipFrameImage(color) : "");
}

std::shared_ptr<Widget> createEquipIcon(Ui& ui, const ItemIcon& shown) {
    auto icon = ui.load(layout);
    setEquipIcon(ui, *icon, shown);
    return icon;
}

void setEquipIcon(Ui& ui, Widget& icon, const ItemIcon& shown) {
    const Bind bind(ui, icon, layout);
    showItem(bind, shown.item);
    Label& count = bind("Label_Number");
    count.setText(shown.item ? shown.count : "");
    count.setTextColor(shown.countColor);
    // Both marks need an item, so an empty slot shows neither even if its flags are set.
    for (const auto& [mark, visible] : {std::pair{"Image_Equip", shown.worn}, {"Image_10", shown.warning}})
        bind.widget(mark).setVisible(shown.item && visible);
    // Filling also takes away the mark of choice, so chooseEquipIcon has to come after it.
    for (const char* mark : {"Image_Chosen", "Image_Level", "Label_Level"}) bind.widget(mark).setVisible(false);
}

Widget& showIconIn(Ui& ui, Widget& place, const ItemIcon& shown) {
    // The first child is taken for the icon on later calls, so the place must hold nothing else.
    // Only the width sets the scale: a place 53 wide halves an icon of 106.
    if (place.children().empty()) {
        Widget& made = place.add(createEquipIcon(ui, {}));
        made.setAnchor({});
        made.setPosition({});
        made.setScale(place.size().width / made.size().width);
    }
    Widget& icon = static_cast<Widget&>(*place.children().front());
    setEquipIcon(ui, icon, shown);
    return icon;
}

void chooseEquipIcon(Widget& icon, bool chosen) {
    if (Node* mark = icon.find("Image_Chosen")) mark->setVisible(chosen);
}

Color getEquipColorValueByType(int item) {
    // Green, blue and magenta for rarities 2 to 4; the rest get the default colour.
    switch (getEquipColorByType(item)) {
        case 2: return {0, 255, 0};
        case 3: return {0, 0, 255};
        case 4: return {255, 0, 255};
        default: return {};
    }
}
