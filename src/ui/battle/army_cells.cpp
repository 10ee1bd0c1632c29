#include "ui/battle/army_cells.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/layout/bind.h"
#include "messages/fight.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/unit_cells.h"

namespace {

constexpr std::string_view troopLayout = "res/ui/newui/armyinbattle.json";

}  // namespace

void showCount(Widget& cell, int count) { inner::setText(cell, "count", fmt::format("x{}", count)); }

std::shared_ptr<Widget> getSoldierItemUI(Ui& ui, const p_troop_info& troopOrSpell) {
    auto cell = ui.load(troopLayout);
    showTroop(*cell, {.type = troopOrSpell.type, .level = troopOrSpell.level, .count = troopOrSpell.num});
    return cell;
}

// Who has no clan gets the first flag.
void showClanTroops(Widget& cell, int clanFlag) {
    showTroop(cell, {});
    inner::setPicture(cell, "face", getClanFlagIcon(std::max(clanFlag, 1)));
    inner::show(cell, "rim", true);
    inner::setText(cell, "count", "援军");
}

std::shared_ptr<Widget> getClanTroopItemUI(Ui& ui, int clanFlag) {
    auto cell = ui.load(troopLayout);
    showClanTroops(*cell, clanFlag);
    return cell;
}

std::shared_ptr<Widget> getHeroItemUI(Ui& ui, const p_battle_hero& hero) {
    auto cell = ui.load("res/ui/newui/heroincamp.json");
    showHero(*cell, {.type = hero.hero_typeid, .color = hero.color, .level = hero.level});
    return cell;
}
