/*
 * Adds up what a hero is worth from his own table row, his colour, stars and aptitudes, and the
 * pieces he wears. Bonuses are gathered in maps from property number to amount, and withEquipment
 * lays such a map over the scaled base values. Fight power goes its own way through the scores of
 * the rows. Combinations are worked out separately, and their bonuses are not part of the
 * attributes returned here.
 */
#include "hero/hero_attributes.h"

#include <algorithm>

#include "config/design_config.h"
#include "hero/equipment.h"
#include "hero/items.h"

namespace {

// Without a base the result is the bonus alone. Bonuses for numbers outside PROPERTY_FIRST to
// PROPERTY_LAST are ignored.
HeroAttributes withEquipment(const std::optional<HeroAttributes>& base, const std::map<int, int>& bonus) {
    HeroAttributes sum;
    for (int property = PROPERTY_FIRST; property <= PROPERTY_LAST; ++property) {
        // The entries below PROPERTY_FIRST are null member pointers, so the loop must not start at
        // 0.
        const auto field = EnumPropertyField[property];
        const auto added = bonus.find(property);
        sum.*field = (base ? *base.*field : 0) + (added == bonus.end() ? 0 : added->second);
    }
    return sum;
}

// Whether another hero of this type stands in the formation, in this colour or a better one.
bool standsBeside(const HeroDataMgr& heroes, const Hero& hero, std::span<const std::int64_t> formation, int type,
                  int color) {
    // The hero himself does not count as his own partner, and ids that are not among the heroes
    // match nothing.
    return std::ranges::any_of(formation, [&](std::int64_t id) {
        const auto other = heroes.find(id);
        return id != hero.id && other != heroes.end() && other->second.type_id == type && other->second.color >= color;
    });
}

}  // namespace

std::map<int, int> GetHeroEquipAttributeData(const EquipMgr& equips, const Hero& hero) {
    std::map<int, int> bonus;
    // Empty slots come as null and are skipped. Equal properties add up: 30 damage from the weapon
    // and 20 from the accessory make 50.
    for (const p_equip* piece : wornPieces(equips, hero.id)) {
        const EquipRow* row = piece ? GetItem(piece->type_id) : nullptr;
        if (!row) continue;
        for (const auto& [property, value] : row->props)
            bonus[property] += bonusOf(*row, piece->grade, property, value);
    }
    return bonus;
}

HeroAttributes GetHeroAttributeData(const EquipMgr& equips, const Hero& hero) {
    return withEquipment(GetAttributeRealistic(hero.type_id, hero.level, hero.color, hero.grade, hero.potentials),
                         GetHeroEquipAttributeData(equips, hero));
}

HeroAttributes GetHeroUltraAttributeData(const EquipMgr& equips, const Hero& hero) {
    // In tenths of a point, so 50 percent more on each attribute. `total` can stay 0, as
    // GetAttributeRealistic does not read it.
    constexpr Potentials most{.damage = 500, .hp = 500, .speed = 500};
    const auto& top = g_DesignConfig;
    // Only level, colour, stars and aptitudes are raised. The type stays the present one, and so
    // do the pieces, with the grades they have.
    return withEquipment(GetAttributeRealistic(hero.type_id, top.hero_max_level_num, top.hero_max_color_num,
                                               top.hero_max_star_num, most),
                         GetHeroEquipAttributeData(equips, hero));
}

int GetHeroFightPowerData(const EquipMgr& equips, const Hero& hero) {
    const HeroProRow* own = GetAttributeCfg(hero.type_id, hero.level);
    // The colour factor is a percentage and is not divided out: a score of 12 at factor 110 counts
    // 1320. The scores of the pieces are added as they are.
    int power = own ? own->score * GetColorFactor(hero.color) : 0;
    for (const p_equip* piece : wornPieces(equips, hero.id))
        if (const EquipRow* row = piece ? GetItem(piece->type_id) : nullptr) power += row->score;
    return power;
}

std::vector<const HeroCombinationRow*> GetCombinationActivated(const HeroDataMgr& heroes, const Hero& hero,
                                                               std::span<const std::int64_t> formation) {
    auto combinations = GetCombinationList(hero.type_id);
    // Drops what does not hold. The colour of the row is the least for the hero and for each
    // partner: a row of colour 3 falls away for a hero of colour 2, whoever stands with him.
    std::erase_if(combinations, [&](const HeroCombinationRow* row) {
        return row->color > hero.color || !std::ranges::all_of(row->heros, [&](int type) {
                   return type == hero.type_id || standsBeside(heroes, hero, formation, type, row->color);
               });
    });
    return combinations;
}

std::map<int, int> GetCombinationAttributeData(const HeroDataMgr& heroes, const Hero& hero,
                                               std::span<const std::int64_t> formation) {
    std::map<int, int> bonus;
    // Several active combinations may raise the same property; their values add up.
    for (const HeroCombinationRow* row : GetCombinationActivated(heroes, hero, formation))
        for (const auto& [property, value] : row->props) bonus[property] += value;
    return bonus;
}
