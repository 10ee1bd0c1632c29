/*
 * Lists the expeditions where a chosen item can be won and leads the player to them. Opening looks
 * up the item, fills the heading and hands the prompts to the list, which calls fillRow for its
 * rows. There the expedition rules decide between a way to the map and a reason for the lock.
 */
#include <fmt/format.h>

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "hero/hero_config.h"
#include "item/item_icon.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/expedition_looks.h"
#include "ui/expedition/pages.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/material_guide.json";

// The expeditions that drop an item, each with the way to it.
class VynUIPanel_MaterialGuide : public Window {
public:
    explicit VynUIPanel_MaterialGuide(const WindowSetup& setup) : Window(setup, layout) {
        closeWith({"Button_close", "Panel_close"});
    }
    void opened(const MaterialPage& page);
    static std::vector<MaterialPage> examples(Game&) { return {{10050}, {10070}, {0}}; }

private:
    void fillRow(const HeroMaterialRow& prompt, Widget& row);

    ListView& places_ = bind("ListView_DungeonList");
};

void VynUIPanel_MaterialGuide::opened(const MaterialPage& page) {
    // An unknown item gives null. The heading is then hidden and the list stays empty, so the
    // label for items found nowhere appears as well.
    const EquipRow* item = GetItem(page.item);
    bind.widget("Panel_Item").setVisible(item);
    setItemIconColorFM(page.item, bind("Image_ItemIcon"), bind("Image_ItemGround"), bind("Image_ItemRim"));
    bind.label("Label_MaterialName").setText(item ? item->name : "");
    bind.label("Label_Held").setText(item ? fmt::format("拥有：{}", GetItemNum(player().items, page.item)) : "");
    const auto prompts = item ? GetPromptList(page.item) : std::vector<const HeroMaterialRow*>{};
    bind.widget("Label_Nowhere").setVisible(prompts.empty());
    places_.show(prompts, &HeroMaterialRow::id,
                 [this](const HeroMaterialRow* prompt, Widget& row) { fillRow(*prompt, row); });
    // The list may still be scrolled down from the item shown before.
    places_.scrollTo(0);
}

void VynUIPanel_MaterialGuide::fillRow(const HeroMaterialRow& prompt, Widget& row) {
    // Names are looked up inside this row, since every row holds widgets of the same names.
    const Bind in(ui(), row, layout);
    const ExpeditionRules rules = expeditions(player());
    // Null if the prompt names an expedition that isn't configured. Picture and chapter then stay
    // blank, and a fixed text takes the place of the reason for the lock.
    const ExpeditionRow* place = getDungeonCSVConfig(prompt.dungeon_id);
    const bool isUnlocked = rules.isDungeonUnlock(prompt.dungeon_id);
    in.label("Label_DugeonName").setText(prompt.dungeon_name);
    in.image("Image_Village").setPicture(place ? smallPictureOf(*place) : "");
    in.image("Image_Village").setGray(!isUnlocked);
    in.label("Label_Chapter").setText(place ? chapterTitle(chapterOf(*place)) : "");
    in.label("Label_Locked").setText(place ? whyLocked(rules, *place) : "尚未开放");
    in.widget("Panel_CantMove_BG").setVisible(!isUnlocked);
    Widget& go = in("Button_GOTO");
    go.setVisible(isUnlocked);
    go.onTap = [this, expedition = prompt.dungeon_id] {
        // Closing comes first, as it would otherwise close the map too. The map gets the
        // expedition's id, so it turns to that chapter and marks the point.
        windows.closeAll();
        windows.openPage(dungeon_map_ui, {expedition});
    };
}

}  // namespace

void registerMaterialGuide(WindowRegistry& windows) { windows.add<VynUIPanel_MaterialGuide>(ui_MaterialGuide); }
