#include "ui/hero/wear_page.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "hero/equip_requests.h"
#include "hero/hero_attributes.h"
#include "hero/items.h"
#include "item/equip_icon.h"
#include "messages/equip.h"
#include "net/requests.h"
#include "player/player.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/unit_cells.h"
#include "ui/hero/hero_parts.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/hero_equip.json";
constexpr int firstHeroType = 50, typesAColor = 10, heroButtons = 9, propertyLines = 3;
constexpr float gridGap = 3;

const char* slotName(int slot) {
    switch (slot) {
        case WEAPON: return "武器";
        case ARMOUR: return "防具";
        case ACCESSORY: return "首饰";
        default: return "未知";
    }
}

// This page shows stars only from the third colour on.
void showStarPlaces(Widget& row, const Hero& hero) {
    const bool hasPlaces = hero.color == 3 || hero.color == 4;
    showStars(row, hero.grade, hasPlaces ? std::max(hero.grade, hero.color + 1) : 0);
}

const Hero* heroOfKind(const HeroDataMgr& heroes, int kind) {
    for (const auto& [id, hero] : heroes)
        if (hero.type_id % typesAColor == kind) return &hero;
    return nullptr;
}

std::string propertyLine(const EquipRow& row, std::size_t line) {
    if (line >= row.props.size() || !row.props[line][0]) return "";
    const auto [property, value] = row.props[line];
    return fmt::format("{} + {}", GetPropertyTitleString(property), value);
}

}  // namespace

VynHeroUIPanel_WearEquip::VynHeroUIPanel_WearEquip(Game& game, Widget& place)
    : game_(game),
      root_(loadInto(game.host.ui, place, layout)),
      bind_(game.host.ui, root_, layout),
      equipView_(game.host.ui, bind_("ScrollView_EquipList"), *game.MyPlayer, gridGap) {
    root_.onTap = [this] { hideEquipPopup(); };
    equipView_.touchFunc = [this](std::int64_t piece) { showEquipPopup(piece, 0); };
    for (const int slot : {WEAPON, ARMOUR, ACCESSORY})
        bind_.button(numbered("Button_Equit", slot)).onTap = [this, slot] { showEquipPopup(0, slot); };
    for (int kind = 0; kind < heroButtons; ++kind)
        bind_.button(numbered("Button_Hero", kind + 1)).onTap = [this, kind] {
            if (const Hero* tapped = heroOfKind(game_.MyPlayer->heroes, kind)) curHeroId_ = tapped->id;
            update();
        };
    bind_.button("Button_WearOn").onTap = [this] { request_equip_load(*game_.MyPlayer, curHeroId_, curEquipId_); };
    bind_.button("Button_WearOff").onTap = [this] {
        if (comparedPiece()) request_equip_unload(*game_.MyPlayer, curHeroId_, comparedPiece()->id);
    };
}

void VynHeroUIPanel_WearEquip::Refresh() {
    curHeroId_ = 0;
    game_.g_GuideLine->setKeyNode("WearEquip", targetOf(bind_.widget("Button_WearOn")));
    hideEquipPopup();
}

void VynHeroUIPanel_WearEquip::update() {
    if (!hero()) {
        const auto lines = SortHero(game_.MyPlayer->heroes);
        curHeroId_ = lines.empty() ? 0 : lines.front().id;
    }
    if (!bagPiece() || bagPiece()->hero_id) curEquipId_ = 0;
    if (!comparedPiece()) choosedWearedEquip_ = 0;
    equipView_.init(false);
    equipView_.chooseEquip(curEquipId_);
    bind_.widget("Panel_EmptyBag").setVisible(equipView_.isEmpty());
    initHeroPages();
    updateHeroData();

    describe("Panel_ChoseEquip", bagPiece());
    describe("Panel_Equiping", comparedPiece());
    bind_.widget("Label_Choose").setVisible(!bagPiece() && !comparedPiece());
    setUsable(bind_("Button_WearOn"), !canWear(*game_.MyPlayer, curHeroId_, curEquipId_));
    setUsable(bind_("Button_WearOff"), choosedWearedEquip_ != 0);
}

const Hero* VynHeroUIPanel_WearEquip::hero() const { return GetHeroData(*game_.MyPlayer, curHeroId_); }

const p_equip* VynHeroUIPanel_WearEquip::bagPiece() const { return GetEquip(game_.MyPlayer->equips, curEquipId_); }

const p_equip* VynHeroUIPanel_WearEquip::comparedPiece() const {
    return wornPiece(game_.MyPlayer->equips, curHeroId_, bagPiece() ? bagPiece()->type : choosedWearedEquip_);
}

void VynHeroUIPanel_WearEquip::showEquipPopup(std::int64_t piece, int wornSlot) {
    curEquipId_ = piece;
    choosedWearedEquip_ = wornSlot;
    update();
}

void VynHeroUIPanel_WearEquip::initHeroPages() {
    for (int kind = 0; kind < heroButtons; ++kind) {
        const Hero* owned = heroOfKind(game_.MyPlayer->heroes, kind);
        HeroLook look = owned ? heroLook(*owned) : HeroLook{.type = firstHeroType + kind};
        look.chosen = owned && owned->id == curHeroId_;
        Widget& button = bind_(numbered("Button_Hero", kind + 1));
        showHero(button, look);
        button.setEnabled(owned != nullptr);
    }
}

void VynHeroUIPanel_WearEquip::updateHeroData() {
    const Player& player = *game_.MyPlayer;
    showHeroPicture(bind_, player, lineOf(player, curHeroId_));
    for (const int slot : {WEAPON, ARMOUR, ACCESSORY}) {
        const p_equip* worn = wornPiece(player.equips, curHeroId_, slot);
        Widget& icon = showIconIn(game_.host.ui, bind_(numbered("Button_Equit", slot)),
                                  {.item = worn ? worn->type_id : 0, .worn = true});
        chooseEquipIcon(icon, slot == choosedWearedEquip_);
        bind_.label(numbered("Label_Slot", slot)).setText(worn ? "" : slotName(slot));
    }
    for (const char* name : {"Panel_Figures", "Panel_Star", "Panel_Slots", "Panel_SlotNames"})
        bind_.widget(name).setVisible(hero() != nullptr);
    if (!hero()) return;
    showStarPlaces(bind_("Panel_Star"), *hero());
    const HeroAttributes figures = GetHeroAttributeData(player.equips, *hero());
    showFigure("AttackValue", 1, figures.damage, PROPERTY_DAMAGE);
    showFigure("HPValue", 2, figures.hp, PROPERTY_HP);
}

// The preview exchanges the pieces' plain values, without what strengthening has added.
void VynHeroUIPanel_WearEquip::showFigure(std::string_view figure, int number, int now, int property) {
    const auto valueOf = [&](const p_equip* piece) {
        return piece ? getEquipPropValueByType(piece->type_id, property) : 0;
    };
    const int gain = bagPiece() ? valueOf(bagPiece()) - valueOf(comparedPiece()) : 0;
    bind_.label(fmt::format("Label_{}", figure)).setNumber(now);
    bind_.label(fmt::format("Label_New{}", figure)).setText(bagPiece() ? std::to_string(now + gain) : "");
    bind_.widget(numbered("Image_Arrow", number)).setVisible(bagPiece() != nullptr);
    ImageView& mark = bind_(numbered("Image_ChangeArrow", number));
    mark.setVisible(gain != 0);
    mark.setPicture(gain > 0 ? "res/ui/newui/h_arm7.png" : "res/ui/newui/h_arm8.png");
    mark.setFlip(false, gain < 0);
}

void VynHeroUIPanel_WearEquip::describe(std::string_view name, const p_equip* piece) {
    const EquipRow* row = piece ? GetItem(piece->type_id) : nullptr;
    bind_.widget(name).setVisible(row != nullptr);
    if (!row) return;
    const Bind card = bind_.below(name);
    Label &type = card("Label_Type"), &level = card("Label_Level");
    card.label("title").setText(row->name);
    type.setText(fmt::format("类型：{}", slotName(piece->type)));
    level.setText(fmt::format("使用等级: {}", piece->level));
    level.setTextColor(hero() && piece->level > hero()->level ? lackingColor : type.textStyle().color);
    for (int line = 0; line < propertyLines; ++line)
        card.label(numbered("Label_Prop", line + 1)).setText(propertyLine(*row, line));
}
