#include "config/design_config.h"
#include "hero/equipment.h"
#include "support/design_data.h"

#include <map>
#include <set>

using namespace testing;

namespace {

int damageOf(const EquipRow& piece) { return piece.props[0][1]; }  // or its hit points, if it is worn for them

}  // namespace

TEST_F(DesignData, HeroesGrowFromColourToColour) {
    for (const HeroRow& hero : g_CSVConfig.hero) {
        const std::string name = fmt::format("hero {}", hero.id);
        require(hero.color == (hero.id - 50) / 10 + 1, name + " has another colour than its id");
        refer(rows.heroSkill, hero.skill, name);
        refer(rows.skill, hero.skill2 * 100 + 1, name);
        refer(rows.heroaction, hero.id * 1000 + 1, name);
        if (hero.join_dungeon) refer(rows.expedition, hero.join_dungeon, name);
        for (int stars = 0; stars <= g_DesignConfig.hero_max_star_num; ++stars)
            refer(rows.hero_command, hero.hero_type * 100 + stars, name);

        const auto evolution = std::ranges::find(g_CSVConfig.heroEvolution, hero.id, &HeroEvolutionRow::hero_id);
        const bool evolves = evolution != g_CSVConfig.heroEvolution.end();
        require(evolves == (hero.color < g_DesignConfig.hero_max_color_num), name + " evolves too far or not at all");
        if (!evolves) continue;
        const HeroRow* next = rows.hero.find(evolution->next_id);
        require(next && next->hero_type == hero.hero_type && next->color == hero.color + 1,
                name + " evolves into another hero");
        for (const auto& [item, count] : evolution->item)
            if (item) refer(rows.equip, item, name);
    }
}

// Only one leader counts for each type: a second one's page would promise what no fight gives.
TEST_F(DesignData, EachTroopAndEachBuildingHasOneLeader) {
    std::map<int, int> ofTroop, ofBuilding;
    for (const HeroCommandRow& row : g_CSVConfig.hero_command) {
        const int hero = row.id / 100;
        for (const int type : row.armytype)
            require(ofTroop.try_emplace(type, hero).first->second == hero,
                    fmt::format("troop {} has two leaders", type));
        for (const int type : row.d_armytype)
            require(ofBuilding.try_emplace(type, hero).first->second == hero,
                    fmt::format("building {} has two leaders", type));
    }
}

TEST_F(DesignData, HeroLevelsHaveNoGapsAndNeverWeaken) {
    for (const HeroRow& hero : g_CSVConfig.hero) {
        const HeroProRow* before = nullptr;
        for (int level = 1; level <= g_DesignConfig.hero_max_level_num; ++level) {
            const HeroProRow* row = rows.heroPro.find(hero.id * 1000 + level);
            ASSERT_TRUE(row) << hero.id << " level " << level;
            require(!before || (row->hp >= before->hp && row->damage >= before->damage && row->score >= before->score),
                    fmt::format("hero {} is weaker at level {}", hero.id, level));
            before = row;
        }
        // A fight takes the reach, the targets and the pace from the unit's row, and rests a moment between two blows.
        constexpr int rest = 100;
        const SoldierRow* unit = rows.soldier.find(hero.id * 1000 + 1);
        require(unit && unit->attack_range == before->attack_range && unit->damage_count == before->damage_count &&
                    unit->damage_range == before->damage_range && unit->ai_area == before->ai_area &&
                    unit->attack_speed + rest == before->attack_speed,
                fmt::format("hero {} and its unit fight differently", hero.id));
    }
}

TEST_F(DesignData, EachStepOfGrowthAsksForMoreAndGivesMore) {
    const auto grows = [this](const auto& table, const char* name, auto... figures) {
        for (std::size_t i = 1; i < table.size(); ++i)
            require(((std::invoke(figures, table[i]) >= std::invoke(figures, table[i - 1])) && ...),
                    fmt::format("{} {} is cheaper or weaker", name, table[i].id));
    };
    grows(g_CSVConfig.heroStarUp, "heroStarUp", &HeroStarUpRow::value_per, &HeroStarUpRow::gold,
          &HeroStarUpRow::progress_limit);
    grows(g_CSVConfig.equip_strengthen, "equip_strengthen", &EquipStrengthenRow::damage_per,
          &EquipStrengthenRow::life_per, &EquipStrengthenRow::gold, &EquipStrengthenRow::material_id,
          &EquipStrengthenRow::progress_limit);
    grows(g_CSVConfig.heroColor, "heroColor", &HeroColorRow::property_rate);
    for (int color = 0; color < 5; ++color)
        grows(g_CSVConfig.heroUpgrade, "heroUpgrade", [=](const HeroUpgradeRow& row) { return row.star[color]; });
    for (int stars = 1; stars <= g_DesignConfig.hero_max_star_num; ++stars) refer(rows.heroStarUp, stars, "a hero");
    for (int grade = 0; grade <= g_DesignConfig.max_equip_grade; ++grade)
        refer(rows.equip_strengthen, grade, "a piece");
}

TEST_F(DesignData, PiecesEvolveIntoBetterOnes) {
    constexpr int toTheNextSetsFourthColor = 99;  // from the fifth colour of this set
    for (const EquipRow& piece : g_CSVConfig.equip) {
        const EquipRow* better = piece.color == 5 ? rows.equip.find(piece.id + toTheNextSetsFourthColor) : nullptr;
        require(!better || !isPiece(piece.id) || damageOf(*better) > damageOf(piece),
                fmt::format("the set after equip {} is no better", piece.id));
        if (!piece.promote_id) continue;
        const std::string name = fmt::format("equip {}", piece.id);
        const EquipRow* next = rows.equip.find(piece.promote_id);
        require(next && next->type == piece.type && next->color == piece.color + 1 &&
                    damageOf(*next) > damageOf(piece) && next->min_level >= piece.min_level &&
                    next->score > piece.score,
                name + " evolves into something worse");
        refer(rows.equip, piece.promote_material[0], name);
    }
}

// The window that names a missing material also leads to a place that drops it.
TEST_F(DesignData, MissingMaterialsCanBeLookedUp) {
    std::set<int> asked;
    for (const HeroEvolutionRow& row : g_CSVConfig.heroEvolution)
        for (const auto& [item, count] : row.item) asked.insert(item);
    for (const HeroStarUpRow& row : g_CSVConfig.heroStarUp) asked.insert(row.material_id);
    for (const HeroAptAddRow& row : g_CSVConfig.heroAptAdd) asked.insert(row.material_id);
    for (const HeroAptDisRow& row : g_CSVConfig.heroAptDis) asked.insert(row.dis_material_id);
    for (const EquipStrengthenRow& row : g_CSVConfig.equip_strengthen) asked.insert(row.material_id);
    for (const EquipRow& row : g_CSVConfig.equip) asked.insert(row.promote_material[0]);
    for (const LabRow& row : g_CSVConfig.lab) asked.insert(row.cost_item[0]);
    for (const int item : asked)
        require(!item || std::ranges::find(g_CSVConfig.heroMaterial, item, &HeroMaterialRow::item_id) !=
                             g_CSVConfig.heroMaterial.end(),
                fmt::format("nobody is told where to win item {}", item));
}

// An aptitude total without its band would leave a hero without a price.
TEST_F(DesignData, AptitudeBandsReachTheHighestTotal) {
    for (int feed = 1; feed <= 3; ++feed)
        require(std::ranges::any_of(g_CSVConfig.heroAptAdd,
                                    [=](const HeroAptAddRow& row) {
                                        return row.add_type == feed &&
                                               row.section >= g_DesignConfig.hero_max_aptitude_num;
                                    }),
                fmt::format("feed {} ends early", feed));
    require(std::ranges::any_of(
                g_CSVConfig.heroAptDis,
                [](const HeroAptDisRow& row) { return row.dis_section > g_DesignConfig.hero_max_aptitude_num; }),
            "redistribution ends early");
}
