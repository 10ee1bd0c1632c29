/*
 * Draws troops and heroes by filling the named widgets inside a cell, and lists the units that the
 * training buildings offer. An empty slot goes through the same calls with empty values, so a cell
 * that is used again keeps nothing of its former unit.
 */
#include "ui/common/pieces/unit_cells.h"

#include <algorithm>
#include <initializer_list>
#include <iterator>

#include "common/constants_files.h"
#include "common/game_types.h"
#include "config/tables.h"
#include "hero/hero_config.h"
#include "player/army/research.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"

namespace {

std::string numberOrNone(int number) { return number > 0 ? std::to_string(number) : ""; }

void grayFace(Widget& cell, bool gray) {
    if (Widget* face = inner::named(cell, "face")) face->setGray(gray);
}

void showHeroStars(Widget& cell, int count) {
    constexpr float narrowest = 112;  // cell that has room for all stars at their full size
    Widget* stars = inner::named(cell, "stars");
    if (!stars) return;
    showStars(*stars, count, count);
    // In a cell 84 wide the stars shrink to 84 / 112 = 0.75; a cell wider than 112 doesn't enlarge
    // them.
    stars->setScale(std::min(1.0f, cell.size().width / narrowest));
}

// The units come out building by building in the order given, and TroopPicker numbers its cells by
// that order.
std::vector<int> madeBy(std::initializer_list<int> buildings) {
    std::vector<int> units;
    for (const int building : buildings) std::ranges::copy(researchable(building), std::back_inserter(units));
    return units;
}

}  // namespace

std::vector<int> troopTypes() { return madeBy({BARRACK, DARK_BARRACKS}); }
std::vector<int> profileUnits() { return madeBy({BARRACK, DARK_BARRACKS, SPELL_FACTORY}); }

void showTroop(Widget& cell, const TroopLook& troop) {
    const bool filled = troop.type != 0;
    inner::setPicture(cell, "ground", filled ? GetHeroColorImage(1) : DEFAULT_BG_IMAGE);
    // A unit of level 0 still needs a picture and borrows that of level 1, while its plate stays
    // empty.
    inner::setPicture(cell, "face", filled ? getUnitIcon(troop.type, std::max(troop.level, 1)) : "");
    inner::show(cell, "rim", filled);
    inner::setPlate(cell, "level_plate", filled ? numberOrNone(troop.level) : "");
    // A count that is set to 0 is written as "x0"; only an unset one leaves the text empty.
    inner::setText(cell, "count", filled && troop.count ? "x" + std::to_string(*troop.count) : "");
    cell.setGray(troop.gray);
}

void showHero(Widget& cell, const HeroLook& hero) {
    const HeroRow* row = g_CSVHashConfig.hero.find(hero.type);
    // A type without a row in the table is drawn as an empty slot, whatever level came with it.
    const bool owned = row && hero.level > 0;
    inner::setPicture(cell, "ground", row ? GetHeroColorImage(hero.color) : DEFAULT_BG_IMAGE);
    inner::setPicture(cell, "face", row ? row->icon : "");
    inner::setPicture(cell, "rim", row ? GetHeroFrameImage(hero.color, owned) : "");
    grayFace(cell, !owned);
    inner::setPlate(cell, "level_plate", owned ? std::to_string(hero.level) : "");
    inner::setPlate(cell, "state_plate", hero.state);
    inner::setPlate(cell, "badge", numberOrNone(hero.news));
    inner::show(cell, "chosen", hero.chosen);
    showHeroStars(cell, owned && hero.state.empty() ? hero.stars : 0);
}
