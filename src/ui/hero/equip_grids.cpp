#include "ui/hero/equip_grids.h"

#include <algorithm>

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "hero/hero_config.h"
#include "item/equip_icon.h"
#include "player/village.h"

namespace {

constexpr float iconWidth = 72;
constexpr auto heroRow = "res/ui/newui/hero_equip_item.json";

std::shared_ptr<const Element> cell() {
    auto element = std::make_shared<Element>();
    element->own.size = {iconWidth, iconWidth};
    return element;
}

std::size_t fitting(float room, float gap) { return std::max(1, static_cast<int>((room - gap) / (iconWidth + gap))); }

}  // namespace

EquipScrollView::EquipScrollView(Ui& ui, ListView& view, const Village& village, float gap)
    : ui_(ui),
      view_(view),
      village_(village),
      columns_(fitting(view.size().width, gap)),
      visible_(columns_ * fitting(view.size().height, gap)) {
    view.setRowModel(cell());
    view.setGap({gap, gap});
    view.setColumns(static_cast<int>(columns_));
    view.onRow = [this](std::size_t slot) {
        if (slot < equipGroup_.size() && touchFunc) touchFunc(equipGroup_[slot].front());
    };
}

void EquipScrollView::init(bool includeWorn) {
    chosen_ = 0;
    equipGroup_ = equipStacks(village_.equips, includeWorn);
    std::vector<std::uint64_t> keys;
    for (const EquipStack& stack : equipGroup_) keys.push_back(static_cast<std::uint64_t>(stack.front()));
    for (std::uint64_t empty = ~0ull; keys.size() < visible_ || keys.size() % columns_; --empty) keys.push_back(empty);
    view_.showRows(std::move(keys), [this](std::size_t slot, Widget& cell) { fill(slot, cell); });
}

void EquipScrollView::fill(std::size_t slot, Widget& cell) {
    if (slot >= equipGroup_.size()) {
        showIconIn(ui_, cell, {});
        return;
    }
    const EquipStack& stack = equipGroup_[slot];
    const p_equip& piece = village_.equips.at(stack.front());
    Widget& icon = showIconIn(ui_, cell,
                              {.item = piece.type_id,
                               .count = stack.size() > 1 ? std::to_string(stack.size()) : "",
                               .worn = piece.hero_id != 0,
                               .warning = notifyFunc && notifyFunc(piece)});
    chooseEquipIcon(icon, piece.id == chosen_);
}

void EquipScrollView::chooseEquip(std::int64_t piece) {
    chosen_ = piece;
    view_.refresh();
}

std::int64_t EquipScrollView::autoChoose() {
    chooseEquip(equipGroup_.empty() ? 0 : equipGroup_.front().front());
    return chosen_;
}

WearedEquipScrollView::WearedEquipScrollView(Ui& ui, ListView& view, const Village& village, float gap)
    : ui_(ui), view_(view), village_(village) {
    if (const Element* row = ui.element(heroRow)) view.setRowModel(std::make_shared<Element>(*row));
    view.setGap({gap, gap});
}

void WearedEquipScrollView::init() {
    chosen_ = 0;
    std::vector<std::int64_t> heroes;
    for (const auto& [id, hero] : village_.heroes) heroes.push_back(id);
    view_.show(std::move(heroes), std::identity{},
               [this](std::int64_t id, Widget& row) { initItem(village_.heroes.at(id), row); });
}

void WearedEquipScrollView::initItem(const Hero& hero, Widget& row) {
    const Bind bind(ui_, row, heroRow), head = bind.below("Panel_HeroHead");
    const HeroRow* design = g_CSVHashConfig.hero.find(hero.type_id);
    const int color = design ? design->color : hero.color;
    head.label("Label_Level").setNumber(hero.level);
    head.image("Image_Icon").setPicture(design ? "res/ui/newui/" + design->icon : "");
    head.image("Image_Rim").setPicture(GetHeroFrameImage(color));
    head.image("Image_RareBG").setPicture(GetHeroColorImage(color));
    for (const int slot : {WEAPON, ARMOUR, ACCESSORY}) {
        const std::string name = "Panel_Equip" + std::to_string(slot);
        showSlot(bind.below(name), bind(name), wornPiece(village_.equips, hero.id, slot));
    }
}

void WearedEquipScrollView::showSlot(const Bind& slot, Widget& panel, const p_equip* piece) {
    showItem(slot, piece ? piece->type_id : 0);
    const int grade = piece ? piece->grade : 0;
    slot.label("Label_Level").setText("+" + std::to_string(grade));
    for (const auto& [mark, visible] : {std::pair{"Image_Level", grade > 0},
                                        {"Label_Level", grade > 0},
                                        {"Image_Chosen", piece && piece->id == chosen_},
                                        {"Image_Warning", piece && notifyFunc && notifyFunc(*piece)}})
        slot.widget(mark).setVisible(visible);
    panel.tag = piece ? static_cast<int>(piece->id) : 0;  // the tutorial finds a piece by it
    panel.onTap = nullptr;
    if (piece)
        panel.onTap = [this, id = piece->id] {
            if (touchFunc) touchFunc(id);
        };
}

void WearedEquipScrollView::chooseEquip(std::int64_t piece) {
    chosen_ = piece;
    view_.refresh();
}
