#pragma once

#include <memory>
#include <string>

#include "engine/layout/bind.h"

// An item of the bag in the frame of its rarity, with the marks of equipment. For what is won see award_cell.h.
struct ItemIcon {
    int item = 0;       // row of equip.csv; 0: an empty slot
    std::string count;  // empty: none is shown
    Color countColor{};
    bool worn = false, warning = false;
};

std::shared_ptr<Widget> createEquipIcon(Ui& ui, const ItemIcon& shown);  // 106 x 106; scale it where it is smaller
void setEquipIcon(Ui& ui, Widget& icon, const ItemIcon& shown);          // another item in the same icon
Widget& showIconIn(Ui& ui, Widget& place, const ItemIcon& shown);        // as wide as `place`, which holds nothing else
void chooseEquipIcon(Widget& icon, bool chosen);

// Ground, picture and rim alone, for layouts that have a place for them ("Image_RareBG", "Image_Icon", "Image_Rim").
void showItem(const Bind& place, int item);
Color getEquipColorValueByType(int item);  // of its name, by rarity
