#include "server/balance/cards.h"

#include <algorithm>
#include <utility>

#include "common/constants_card.h"
#include "config/design_config.h"
#include "hero/equipment.h"
#include "hero/hero_store.h"
#include "player/expedition/expedition_rules.h"
#include "player/village.h"
#include "server/card/teams.h"

namespace server::balance {
namespace {

// Whether the hero has joined the player before he reaches this dungeon. Off the map, every hero counts as won.
bool isWonBefore(const HeroRow& hero, int dungeon) {
    constexpr int numbersAKind = 1000;  // an elite dungeon has the number of its chapter too
    return dungeon / numbersAKind > DungeonType::Normal || hero.join_dungeon < dungeon % numbersAKind;
}

const EquipRow* bestPiece(int slot, int level) {
    const EquipRow* best = nullptr;
    for (const EquipRow& row : g_CSVConfig.equip)
        if (isPiece(row.id) && row.type == slot && row.min_level <= level && (!best || row.id > best->id)) best = &row;
    return best;
}

void addHero(Village& village, const HeroRow& plain, int level) {
    constexpr int typesAColour = 10, levelsAColour = 25, levelsAStar = 14, levelsAGrade = 11;
    const int color = std::min(1 + level / levelsAColour, g_DesignConfig.hero_max_color_num);
    const std::int64_t id = joinHero(village, plain.id + (color - 1) * typesAColour);
    Hero& hero = village.heroes[id];
    hero.level = level;
    hero.grade = std::min(level / levelsAStar, g_DesignConfig.hero_max_star_num);
    for (const int slot : {WEAPON, ARMOUR, ACCESSORY})
        if (const EquipRow* row = bestPiece(slot, level)) {
            const std::int64_t piece = std::ssize(village.equips) + 1;
            const int grade = std::min(level / levelsAGrade, g_DesignConfig.max_equip_grade);
            village.equips[piece] = {
                .id = piece, .type_id = row->id, .type = slot, .color = row->color, .grade = grade, .hero_id = id};
        }
}

bool wins(const CardTeam& team, const DungeonRow& dungeon, std::uint64_t seed) {
    return std::all_of(dungeon.m.begin(), dungeon.m.begin() + usualCardWaves,
                       [&](const auto& wave) { return fightCards(team, monsterCards(wave), seed).isWon; });
}

}  // namespace

CardTeam cardsAt(int level, int dungeon) {
    Village village;
    bool isLent = false;
    for (const HeroRow& hero : g_CSVConfig.hero)
        if (hero.color == 1 && (isWonBefore(hero, dungeon) || !std::exchange(isLent, true)))
            addHero(village, hero, level);
    return cardsOf(village, strongestOf(village));
}

int levelFor(const DungeonRow& dungeon) {
    constexpr int fights = 10, mostLost = 1;
    for (int level = 1; level <= g_DesignConfig.hero_max_level_num; ++level) {
        const CardTeam team = cardsAt(level, dungeon.id);
        int lost = 0;
        for (int seed = 1; seed <= fights && lost <= mostLost; ++seed) lost += !wins(team, dungeon, seed);
        if (lost <= mostLost) return level;
    }
    return 0;
}

}  // namespace server::balance
