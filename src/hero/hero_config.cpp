/*
 * Looks up the design tables for heroes and works colour, stars and aptitudes into the attributes
 * of a level. Most results are pointers into the configuration, null where no row fits, so callers
 * must test them and must not keep them beyond the tables. Costs for aptitudes are found by bands
 * of the total, the rest by key or column. GetAttributeRealistic joins the factors through
 * `scaled`.
 */
#include "hero/hero_config.h"

#include <algorithm>

#include "config/design_config.h"

namespace {

// Returned as the experience needed where the level or colour has no entry, so that gainExperience
// stops there.
constexpr int unreachable = 99'999'999;

// Percent and tenths of a percent are brought to thousandths: 200 at 110 percent with 55 tenths
// gives 200 * 1155 / 1000 = 231. The product is formed in 64 bits, and the fraction is cut off.
int scaled(int value, int percent, int tenths) {
    return static_cast<int>(std::int64_t{value} * (percent * 10 + tenths) / 1000);
}

template <class Row>
const Row* rowWith(const std::vector<Row>& rows, int Row::* column, int value) {
    const auto row = std::ranges::find(rows, value, column);
    return row == rows.end() ? nullptr : &*row;
}

// The band that a total falls into: the lowest bound above it.
template <class Row>
const Row* bandOf(const std::vector<Row>& rows, int Row::* bound, int total, auto&& counts) {
    // The rows need not be sorted. The bound itself belongs to the next band: with bounds 100, 200
    // and 300, a total of 100 falls to 200, and 300 finds none.
    const Row* band = nullptr;
    for (const Row& row : rows)
        if (counts(row) && row.*bound > total && (!band || row.*bound < band->*bound)) band = &row;
    return band;
}

}  // namespace

const char* GetPropertyTitleString(int property) {
    constexpr std::array titles{"移动速度", "杀伤",   "攻速",     "秒伤",     "生命",
                                "攻击距离", "AI类型", "杀伤范围", "杀伤类型", "韧性"};
    // The titles begin with PROPERTY_FIRST, so property 3 is at index 1. Their order must follow
    // EnumPropertyField.
    return property >= PROPERTY_FIRST && property <= PROPERTY_LAST ? titles[property - PROPERTY_FIRST] : "";
}

int GetColorFactor(int color) {
    const HeroColorRow* row = rowWith(g_CSVConfig.heroColor, &HeroColorRow::color, color);
    return row ? row->property_rate : 0;
}

int GetStarLvlFactor(int stars) {
    const HeroStarUpRow* row = g_CSVHashConfig.heroStarUp.find(stars);
    return row ? row->value_per : 0;
}

// Type and level share one key: type 12 at level 7 is 12007. Levels must stay below 1000, or they
// would run into the next type.
const HeroProRow* GetAttributeCfg(int type, int level) { return g_CSVHashConfig.heroPro.find(type * 1000 + level); }

std::optional<HeroAttributes> GetAttributeRealistic(int type, int level, int color, int stars,
                                                    const Potentials& potentials) {
    const HeroProRow* row = GetAttributeCfg(type, level);
    if (!row) return std::nullopt;
    // Stars add to the colour's percentage and do not multiply it: 120 and 15 make 135.
    const int rate = GetColorFactor(color) + GetStarLvlFactor(stars);
    // Starts from a copy of the row, so what is not scaled below keeps its table value.
    HeroAttributes attributes = *row;
    attributes.move_speed = scaled(row->move_speed, rate, potentials.speed);
    attributes.damage = scaled(row->damage, rate, potentials.damage);
    attributes.hp = scaled(row->hp, rate, potentials.hp);
    return attributes;
}

int GetUpgradeExperience(int level, int color) {
    // An empty table gives 0, which gainExperience takes as no levelling at all; a single missing
    // row gives `unreachable` instead.
    if (g_CSVConfig.heroUpgrade.empty()) return 0;
    const HeroUpgradeRow* row = g_CSVHashConfig.heroUpgrade.find(level);
    return row && color >= 1 && color <= 5 ? row->star[color - 1] : unreachable;
}

const HeroEvolutionRow* GetEvolutionMaterial(int type) {
    return rowWith(g_CSVConfig.heroEvolution, &HeroEvolutionRow::hero_id, type);
}

// Each kind of feed has its own bands. Null means that the total has reached the highest bound for
// this kind.
const HeroAptAddRow* GetAptitudInfo(int total, int feedType) {
    return bandOf(g_CSVConfig.heroAptAdd, &HeroAptAddRow::section, total,
                  [=](const auto& row) { return row.add_type == feedType; });
}

const HeroAptDisRow* GetAptitudDisInfo(int total) {
    return bandOf(g_CSVConfig.heroAptDis, &HeroAptDisRow::dis_section, total, [](const auto&) { return true; });
}

std::vector<const HeroCombinationRow*> GetCombinationList(int type) {
    std::vector<const HeroCombinationRow*> combinations;
    for (const auto& row : g_CSVConfig.heroCombination)
        if (std::ranges::find(row.heros, type) != row.heros.end()) combinations.push_back(&row);
    return combinations;
}

std::vector<const HeroMaterialRow*> GetPromptList(int item) {
    std::vector<const HeroMaterialRow*> sources;
    for (const auto& row : g_CSVConfig.heroMaterial)
        if (row.item_id == item) sources.push_back(&row);
    return sources;
}

const char* GetHeroColorImage(int color) { return g_DesignConfig.hero_icon_color[color]; }
const char* GetHeroFrameImage(int color, bool owned, bool chosen) {
    // Not owned outweighs chosen: a hero who is both gets frame 3.
    return g_DesignConfig.hero_icon_frame(color, !owned ? 3 : chosen ? 2 : 1);
}
const char* GetHeroFrameBackgroud(int color) { return g_DesignConfig.hero_frame_color[color]; }
