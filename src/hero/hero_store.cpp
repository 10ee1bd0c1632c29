/*
 * Keeps the village's heroes in step with message records and turns them back into such records.
 * AddHeroData and joinHero are the two ways in, the first with an id from the record and the
 * second with an id made here; the lookups and SortHero read the same map. Worn pieces live in the
 * village's equipment, not in the hero, so both conversions have to go there for them.
 */
#include "hero/hero_store.h"

#include <algorithm>
#include <map>

#include "config/tables.h"
#include "hero/equipment.h"
#include "player/village.h"

bool AddHeroData(Village& village, const p_hero& record) {
    if (!record.id) return false;
    // Inserts a default hero for a new id. For a known one, fields that aren't assigned below,
    // such as isNew and proposal, keep their values.
    Hero& hero = village.heroes[record.id];
    hero.id = record.id;
    hero.type_id = record.type_id;
    hero.color = record.color;
    hero.level = record.level;
    hero.grade = record.grade;
    hero.exp = record.exp;
    hero.star_exp = record.star_exp;
    hero.full_hp = record.full_hp;
    hero.build_idx = record.build_idx;
    hero.potentials = {record.potentials.tatal, record.potentials.damage, record.potentials.hp,
                       record.potentials.speed};
    // A piece is put on only after AddEquip has accepted it into the store.
    for (const p_equip& piece : record.equips)
        if (AddEquip(village.equips, piece)) EquipItem(village.equips, hero.id, piece.id);
    return true;
}

std::int64_t joinHero(Village& village, int type) {
    const HeroRow* row = g_CSVHashConfig.hero.find(type);
    // One past the highest id, as the map is ordered: heroes 2 and 8 give 9, and an empty map
    // gives 1.
    const std::int64_t id = village.heroes.empty() ? 1 : village.heroes.rbegin()->first + 1;
    village.heroes[id] = {.id = id, .type_id = type, .color = row ? row->color : 1};
    return id;
}

p_hero recordOf(const Village& village, const Hero& hero) {
    p_hero record{
        .id = hero.id,
        .type_id = hero.type_id,
        .color = hero.color,
        .level = hero.level,
        .grade = hero.grade,
        .exp = hero.exp,
        .star_exp = hero.star_exp,
        .full_hp = hero.full_hp,
        .build_idx = hero.build_idx,
        .potentials = {hero.potentials.total, hero.potentials.damage, hero.potentials.hp, hero.potentials.speed},
    };
    // Null entries stand for no piece and are left out of the record.
    for (const p_equip* piece : wornPieces(village.equips, hero.id))
        if (piece) record.equips.push_back(*piece);
    return record;
}

namespace {
// Serves both forms of GetHeroData: a const map yields a const pointer. Unlike operator[], it adds
// nothing for an unknown id.
auto* find(auto& heroes, std::int64_t hero) {
    const auto found = heroes.find(hero);
    return found == heroes.end() ? nullptr : &found->second;
}
}  // namespace

const Hero* GetHeroData(const Village& village, std::int64_t hero) { return find(village.heroes, hero); }
Hero* GetHeroData(Village& village, std::int64_t hero) { return find(village.heroes, hero); }

int GetCanActiveHeroCount(const HeroDataMgr& heroes) {
    return static_cast<int>(std::ranges::count_if(heroes, [](const auto& entry) { return entry.second.isNew; }));
}

std::vector<HeroLine> SortHero(const HeroDataMgr& heroes) {
    if (heroes.empty()) return {};
    // Heroes with the same hero_type stay in the order of their ids, since equal keys keep the
    // order of insertion. A hero whose type has no row is left out.
    std::multimap<int, HeroLine> owned;
    for (const auto& [id, hero] : heroes)
        if (const HeroRow* row = g_CSVHashConfig.hero.find(hero.type_id)) owned.insert({row->hero_type, {row->id, id}});
    std::map<int, int> firstForms;
    for (const HeroRow& row : g_CSVConfig.hero) {
        if (owned.contains(row.hero_type)) continue;
        // Keeps the lowest row id of each hero_type that the player lacks, whatever the order of
        // the table: rows 12 and then 11 of one type give 11.
        int& first = firstForms.try_emplace(row.hero_type, row.id).first->second;
        first = std::min(first, row.id);
    }
    std::vector<HeroLine> lines;
    for (const auto& [kind, line] : owned) lines.push_back(line);
    for (const auto& [kind, type] : firstForms) lines.push_back({type});
    return lines;
}
