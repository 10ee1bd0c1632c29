/*
 * Keeps the map of pieces and answers what they cost, add and look like. Who wears a piece stands
 * only in its `hero_id`, so equipping and unequipping rewrite that field, and the worn pieces are
 * found by scanning the map. Promotion and demotion swap the table row behind a piece, while the
 * price functions return no value where no further step exists. The evolvable and upgradable tests
 * feed these prices to canPay, and the counters run the tests over worn pieces.
 */
#include "hero/equipment.h"

#include <algorithm>
#include <tuple>

#include "common/game_types.h"
#include "config/design_config.h"
#include "hero/hero_config.h"
#include "hero/hero_store.h"
#include "hero/items.h"
#include "player/village.h"

// Refuses a record with id 0 or with a type outside firstPiece to lastPiece. Otherwise the whole
// record replaces the old one, its wearer included.
bool AddEquip(EquipMgr& equips, const p_equip& record) {
    if (!record.id || !isPiece(record.type_id)) return false;
    equips[record.id] = record;
    return true;
}

// The pointer leads into the map and holds until that piece is erased.
const p_equip* GetEquip(const EquipMgr& equips, std::int64_t piece) {
    const auto found = equips.find(piece);
    return found == equips.end() ? nullptr : &found->second;
}

// Slot types 1 to 3 land at index 0 to 2, so an ACCESSORY is at index 2. Hero 0 gets three nulls,
// as 0 marks pieces in the bag and must not pass for a wearer.
std::array<const p_equip*, 3> wornPieces(const EquipMgr& equips, std::int64_t hero) {
    std::array<const p_equip*, 3> worn{};
    for (const auto& [id, piece] : equips)
        if (hero && piece.hero_id == hero && piece.type >= WEAPON && piece.type <= ACCESSORY)
            worn[piece.type - WEAPON] = &piece;
    return worn;
}

const p_equip* wornPiece(const EquipMgr& equips, std::int64_t hero, int slot) {
    // The range is tested before the index is formed: slot 0 or 4 gives null.
    return slot >= WEAPON && slot <= ACCESSORY ? wornPieces(equips, hero)[slot - WEAPON] : nullptr;
}

// The piece only tells which slot is meant. Whatever this hero wears of the same type goes into
// the bag, even if it is another piece than the one named; EquipItem relies on that.
void UnEquipItem(EquipMgr& equips, std::int64_t hero, std::int64_t piece) {
    const p_equip* taken = GetEquip(equips, piece);
    if (!taken) return;
    for (auto& [id, other] : equips)
        if (other.hero_id == hero && other.type == taken->type) other.hero_id = 0;
}

void EquipItem(EquipMgr& equips, std::int64_t hero, std::int64_t piece) {
    // Must come first: done after the new wearer is set, it would take the new piece off again.
    UnEquipItem(equips, hero, piece);
    if (const auto worn = equips.find(piece); worn != equips.end()) worn->second.hero_id = hero;
}

Missing canWear(const Village& village, std::int64_t heroId, std::int64_t pieceId) {
    const Hero* hero = GetHeroData(village, heroId);
    const p_equip* piece = GetEquip(village.equips, pieceId);
    // A piece on another hero is refused as Unknown; one that this hero already wears passes.
    if (!hero || !piece || (piece->hero_id && piece->hero_id != heroId)) return {Missing::Unknown};
    // A hero of exactly the piece's level may wear it. The result carries the level needed.
    return piece->level > hero->level ? Missing{Missing::Level, 0, piece->level} : Missing{};
}

namespace {
// Overwrites only what the row decides. Id, wearer, grade and experience survive a promotion or
// demotion.
void turnInto(p_equip& piece, const EquipRow& row) {
    piece.type_id = row.id;
    piece.type = row.type;
    piece.color = row.color;
    piece.level = row.min_level;
}
}  // namespace

bool PromoteEquip(p_equip& piece) {
    const EquipRow* row = GetItem(piece.type_id);
    // Without a `promote_id`, or if it names no known row, the piece stays as it was and the
    // result is false.
    const EquipRow* next = row && row->promote_id ? GetItem(row->promote_id) : nullptr;
    if (next) turnInto(piece, *next);
    return next;
}

bool DemoteEquip(p_equip& piece) {
    // Rows link only upwards, so the lesser one is searched for as the row whose `promote_id`
    // names this piece.
    const auto lesser = std::ranges::find(g_CSVConfig.equip, piece.type_id, &EquipRow::promote_id);
    if (lesser == g_CSVConfig.equip.end()) return false;
    turnInto(piece, *lesser);
    return true;
}

std::optional<Prices> evolutionPrices(const p_equip& piece, bool surely) {
    const EquipRow* row = GetItem(piece.type_id);
    if (!row || !GetItem(row->promote_id)) return std::nullopt;
    Prices prices;
    const bool mayFail = row->succ_rate < 100;
    // The surcharge applies only if there is a risk to remove. With 500 gold and a rate of 80,
    // `surely` makes it 1000; at a rate of 100 it stays 500.
    add(prices, WATER, row->gold * (surely && mayFail ? sureEvolutionFactor : 1));
    add(prices, OIL, row->mithril);
    addItem(prices, row->promote_material[0], row->promote_material[1]);
    return prices;
}

std::optional<Prices> strengthenPrices(const p_equip& piece) {
    // The maximum itself is excluded, since nothing follows it.
    if (piece.grade < g_DesignConfig.min_equip_grade || piece.grade >= g_DesignConfig.max_equip_grade)
        return std::nullopt;
    // The row of the grade to be reached sets the price: a piece of grade 3 pays by row 4.
    const EquipStrengthenRow* row = g_CSVHashConfig.equip_strengthen.find(piece.grade + 1);
    if (!row || !GetItem(piece.type_id)) return std::nullopt;
    Prices prices;
    add(prices, WATER, row->gold);
    add(prices, OIL, row->mithril);
    addItem(prices, row->material_id, row->material_num);
    return prices;
}

// Asks for the ordinary price, as `surely` defaults to false.
bool isEquipEvolvable(const Village& village, const p_equip& piece) { return !canPay(village, evolutionPrices(piece)); }
bool isEquipUpgradable(const Village& village, const p_equip& piece) {
    return !canPay(village, strengthenPrices(piece));
}

namespace {
// Pieces in the bag are not counted, however cheap their next step would be.
int countWorn(const Village& village, bool (*test)(const Village&, const p_equip&)) {
    return static_cast<int>(std::ranges::count_if(
        village.equips, [&](const auto& entry) { return entry.second.hero_id && test(village, entry.second); }));
}
}  // namespace

int GetEvolvableEquip(const Village& village) { return countWorn(village, isEquipEvolvable); }
int GetUpgradableEquip(const Village& village) { return countWorn(village, isEquipUpgradable); }

// Weapons are strengthened in damage, armour in hit points, accessories in both; other properties
// keep the plain value. The percentage is cut to a whole number before the fixed part is added:
// 150 with 15 percent and 10 more gives 150 + 22 + 10 = 182.
int bonusOf(const EquipRow& row, int grade, int property, int value) {
    const EquipStrengthenRow* strengthened = g_CSVHashConfig.equip_strengthen.find(grade);
    if (!strengthened) return value;
    if (property == PROPERTY_DAMAGE && (row.type == WEAPON || row.type == ACCESSORY))
        return value + value * strengthened->damage_per / 100 + strengthened->damage_add;
    if (property == PROPERTY_HP && (row.type == ARMOUR || row.type == ACCESSORY))
        return value + value * strengthened->life_per / 100 + strengthened->life_add;
    return value;
}

std::vector<EquipStack> equipStacks(const EquipMgr& equips, bool includeWorn) {
    constexpr std::size_t maxCascadeCount = 999;
    const auto first = [&](const EquipStack& stack) -> const p_equip& { return equips.at(stack.front()); };
    std::vector<EquipStack> stacks;
    for (const auto& [id, piece] : equips) {
        if (piece.hero_id && !includeWorn) continue;
        // Equal means the same `type_id`; grades may differ. A worn piece matches no stack and so
        // starts its own, and a full stack of 999 makes the next equal piece open another.
        const auto stack = std::ranges::find_if(stacks, [&](const EquipStack& other) {
            return !piece.hero_id && !first(other).hero_id && first(other).type_id == piece.type_id &&
                   other.size() < maxCascadeCount;
        });
        if (stack == stacks.end())
            stacks.push_back({id});
        else
            stack->push_back(id);
    }
    // Whoever takes from a stack gets the piece that any hero may wear, and of these the one most strengthened.
    for (EquipStack& stack : stacks)
        std::ranges::stable_sort(stack, {}, [&](std::int64_t id) {
            const p_equip& piece = equips.at(id);
            // The minus signs turn the order round: at the same level, grade 5 lies before grade
            // 2.
            return std::tuple{piece.level, -piece.grade, -piece.exp};
        });
    // Judges a stack by its first piece, so the stacks must have been sorted inside before this.
    // False sorts before true, which puts worn pieces ahead of the bag; then higher level and
    // colour lead.
    const auto rank = [&](const EquipStack& stack) {
        const p_equip& piece = first(stack);
        return std::tuple{!piece.hero_id, -piece.level, -piece.color, piece.type};
    };
    std::ranges::stable_sort(stacks, {}, rank);
    return stacks;
}

const char* getEquipNameByType(int item) {
    const EquipRow* row = GetItem(item);
    return row ? row->name.c_str() : "";
}

int getEquipColorByType(int item) {
    const EquipRow* row = GetItem(item);
    return row ? row->color : 1;
}

int colorOfAward(int id, bool isHero) {
    if (!isHero) return getEquipColorByType(id);
    const HeroRow* row = g_CSVHashConfig.hero.find(id);
    return row ? row->color : 1;
}

// The plain value from the row, without the bonus of a grade; 0 if the item or the property is
// unknown.
int getEquipPropValueByType(int item, int property) {
    if (const EquipRow* row = GetItem(item))
        for (const auto& [index, value] : row->props)
            if (index == property) return value;
    return 0;
}

std::string getEquipBackgroundImage(int color) {
    return std::string("res/ui/newui/") + g_DesignConfig.item_icon_color[color];
}
std::string getEquipFrameImage(int color) {
    return std::string("res/ui/newui/") + g_DesignConfig.common_icon_frame[color];
}
