/*
 * Fights whole battles without a window and checks their outcome. A test builds a setup, hands it
 * to a battle, adds orders and then steps the battle, since orders are carried out by steps and
 * not when they are added. Afterwards it reads the field, the log or the result for the server.
 * Many tests share a small skirmish around a single building; the others make their own setup
 * because they need heroes, other places or a bare battle.
 */
#include "battle/battle.h"

#include <gtest/gtest.h>

#include "battle/battle_result.h"
#include "battle/building/build_class.h"
#include "battle/fight_support.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"

// Each case places all its troops on one cell away from the buildings, lets the battle run to its
// end and compares the stars. The expected outcomes depend on the design tables, so new balance
// values can change them.
TEST(Battle, WhoWins) {
    struct Case {
        const char* about;
        std::vector<Stands> village;
        int troop, count;
        int stars;
    };
    const Stands home{TOWN_HALL, 1, {20, 20}};
    const Case cases[]{
        {"ten men take a lonely cannon and the hall", {home, {CANNON, 1, {26, 20}}}, 1, 10, 3},
        {"one man doesn't", {home, {CANNON, 1, {26, 20}}}, 1, 1, 0},
        {"a cannon can't hit a dragon", {home, {CANNON, 5, {26, 20}}}, 9, 1, 3},
        {"rockets can",
         {home, {AIR_DEFENSE, 5, {26, 20}}, {AIR_DEFENSE, 5, {26, 24}}, {AIR_DEFENSE, 5, {22, 26}}},
         9,
         1,
         0},
        {"archers die under a mortar's shells",
         {home, {MORTAR, 5, {20, 26}}, {MORTAR, 5, {26, 26}}, {MAGE_TOWER, 5, {20, 16}}},
         2,
         8,
         0},
    };
    for (const Case& its : cases) {
        Battle battle(setupOf(villageOf(its.village), {{.type = its.troop, .num = its.count, .level = 1}}));
        // One order places one man, so ten men take ten orders, and the setup must hold as many as
        // are ordered.
        for (int i = 0; i < its.count; ++i) battle.add({PlaceTroop{1, its.troop, {60, 40}}});
        battle.runToEnd();
        EXPECT_EQ(battle.battleStar(), its.stars)
            << its.about << ": " << battle.battleBroke() << " %, " << battle.battleTime() << " s left";
    }
}

namespace {

// One building and the town hall far from it; troops come down right beside the building, or on a trap.
struct Skirmish {
    // The setup has to be complete before the battle is built from it, so a lambda prepares it
    // within the initializer. Troops are copied into the setup because the loop below still needs
    // them.
    Skirmish(int building, int level, Troops troops, BuildRecord held = {}, std::vector<p_troop_info> clanTroops = {},
             int spell = 0)
        : battle([&] {
              BattleSetup setup = setupOf(villageOf({{TOWN_HALL, 10, {38, 38}}, {building, level, {12, 12}}}), troops);
              // Buildings are numbered from 1 in the order given: the hall is 1, the building
              // under test 2.
              BuildRecord& record = setup.defender.buildings.at(2);
              // Only what it holds and its state are taken over; type, level and place stay as the
              // village set them.
              record.gold = held.gold;
              record.water = held.water;
              record.state = held.state;
              setup.defender.clanTroops = std::move(clanTroops);
              // Zero means no spell. Otherwise the attacker gets one of it, at level 1.
              if (spell) setup.attacker.spells = {{.type = spell, .num = 1, .level = 1}};
              return setup;
          }()) {
        // Troops must step on a hidden building to wake it, while other buildings are approached
        // from just beside.
        const MapPoint cell = isHidden(building) ? MapPoint{24, 24} : MapPoint{25, 25};
        for (const auto& troop : troops)
            for (int i = 0; i < troop.num; ++i) battle.add({PlaceTroop{troop.level, troop.type, cell}});
    }
    // Whole steps only, so the time is rounded up to the next step. A second call goes on where
    // the first one stopped.
    void run(double seconds) {
        for (double time = 0; time < seconds; time += battleStep) battle.step();
    }
    // Also works after the building has fallen, as a destroyed one stays in the list.
    const Build_Class& building() const { return *battle.field().buildItemList.at(2); }

    Battle battle;
};

}  // namespace

// A trap that wakes must both write its report to the log and end up destroyed; one that can't hit
// the troop must do neither. Type 9 flies, so it sets off the air traps but walks over no bomb.
TEST(Battle, TrapsWakeForThoseTheyCanHit) {
    struct Case {
        int trap, troop;
        bool springs;
    };
    for (const Case& its : {Case{BOMB, 1, true},
                            {BOMB, 9, false},
                            {LARGE_BOMB, 2, true},
                            {FLING_TRAP, 1, true},
                            {AIR_BOMB, 9, true},
                            {AIR_BOMB, 1, false},
                            {HOMING_AIR_MINE, 9, true}}) {
        Skirmish fight(its.trap, 1, {{.type = its.troop, .num = 1, .level = 1}});
        fight.run(12);
        const auto& log = fight.battle.log();
        const auto reports =
            std::ranges::count_if(log, [](const Operation& it) { return std::holds_alternative<TrapSprung>(it.deed); });
        // `springs` counts as 0 or 1 here, so a trap that reports twice fails as well.
        EXPECT_EQ(reports, its.springs) << its.trap << " and " << its.troop;
        EXPECT_EQ(fight.building().battleState == Build_Class::Destroyed, its.springs)
            << its.trap << " and " << its.troop;
    }
}

// Seven troops are more than the five flames, so it is the tower and not the number of targets
// that limits what it spends.
TEST(Battle, AFireTowerSpendsABulletForEachOfFiveFlames) {
    Skirmish fight(FIRE_TOWER, 1, {{.type = 4, .num = 7, .level = 5}});
    fight.run(0.9);
    EXPECT_EQ(fight.building().bulletCount, 995);
}

// The men come out in the order in which the clan troops are listed, so the single one of type 2
// is last. A second later the attacker must have lost life to them.
TEST(Battle, AClanCastleSendsOutItsMen) {
    Skirmish fight(CLAN_CASTLE, 1, {{.type = 4, .num = 1, .level = 5}}, {},
                   {{.type = 1, .num = 2, .level = 1}, {.type = 2, .num = 1, .level = 1}});
    fight.run(1.2);
    const auto& men = fight.battle.field().campSoldierList;
    // An assertion, because reading the last man of an empty list would be undefined.
    ASSERT_EQ(men.size(), 3u);
    EXPECT_EQ(men.back()->sId, 2);
    fight.run(1);
    EXPECT_LT(fight.battle.field().soldierList.front()->curLife, fight.battle.field().soldierList.front()->allLife);
}

// Loot is paid out while the storage is being hit, so it may only grow from step to step. An
// amount like 901 doesn't split evenly, which shows whether rounding loses anything. The 5 water
// never appear in the loot, because this storage gives gold.
TEST(Battle, AFallenStorageHasGivenAllItHeld) {
    Skirmish fight(GOLD_STORAGE, 1, {{.type = 1, .num = 10, .level = 5}}, {.gold = 901, .water = 5});
    // Ends only when the storage falls, so the ten men have to be strong enough for it.
    while (fight.building().lives()) {
        const int before = fight.battle.field().getResourseList.gold;
        fight.battle.step();
        ASSERT_GE(fight.battle.field().getResourseList.gold, before);
    }
    EXPECT_EQ(fight.battle.field().getResourseList, (Loot{.gold = 901}));
}

TEST(Battle, SpellsActAroundTheirPlace) {
    struct Lives {
        double troop, building;
    };
    constexpr int healer = 8, ogre = 4;
    // Each call fights a new battle from the same seed, so two calls that differ only in the
    // seconds look at the same fight at two moments.
    const auto after = [](int spell, int building, int troop, double seconds) {
        Skirmish fight(building, 8, {{.type = troop, .num = 1, .level = 1}}, {}, {}, spell);
        fight.battle.add({CastSpell{1, spell, middleOf({12, 12}, 3)}});
        fight.run(seconds);
        return Lives{fight.battle.field().unit(0)->curLife, fight.building().curLife};
    };
    // Table rows are found by type * 100 + level: spell 5000 at level 1 is row 500001, and the
    // storage, type 5 at level 8, is row 508. After 5 seconds the spell has taken its effect five
    // times.
    const int thunder = 5 * g_CSVHashConfig.spell.find(500001)->effect1;
    // The exact sum only works with a troop that does no damage itself, hence the healer.
    EXPECT_EQ(after(5000, GOLD_STORAGE, healer, 5).building, g_CSVHashConfig.build.find(508)->HP - thunder);
    EXPECT_EQ(after(5004, CANNON, ogre, 4.5).troop, after(5004, CANNON, ogre, 2).troop) << "a frozen cannon is silent";
    EXPECT_LT(after(5004, CANNON, ogre, 8).troop, after(5004, CANNON, ogre, 2).troop) << "until it thaws";
    // Both times an ogre strikes the storage for 5 seconds; the freezing spell serves as the fight
    // without rage.
    EXPECT_LT(after(5002, GOLD_STORAGE, ogre, 5).building, after(5004, GOLD_STORAGE, ogre, 5).building) << "rage";
}

// No troops are there, so any life the storage loses is the spell's doing.
TEST(Battle, ASpellBesideTheGridHitsOnlyWhatItReaches) {
    constexpr int thunder = 5000;
    const auto hurts = [](int cellsOutside) {
        BattleSetup setup = setupOf(villageOf({{TOWN_HALL, 10, {38, 38}}, {GOLD_STORAGE, 10, {3, 12}}}), {});
        setup.attacker.spells = {{.type = thunder, .num = 1, .level = 1}};
        Battle battle(setup);
        // Points from column 2 to column 1 and therefore, added to the middle of column 1, off the
        // grid.
        const Offset oneCell = middleOf({1, 10}, 1) - middleOf({2, 10}, 1);
        battle.add({CastSpell{1, thunder, middleOf({1, 10}, 1) + oneCell * cellsOutside}});
        for (int i = 0; i < 150; ++i) battle.step();
        const Build_Class& storage = *battle.field().buildItemList.at(2);
        return storage.curLife < storage.allLife;
    };
    EXPECT_TRUE(hurts(1));
    EXPECT_FALSE(hurts(12));
}

// Fights the same battle with and without the skill and compares. Most types must do more damage
// with it; 53 and 57 must keep more life instead.
TEST(Battle, SkillsOfHeroes) {
    const auto damageWith = [](int type, bool skill) {
        BattleSetup setup =
            setupOf(villageOf({{TOWN_HALL, 10, {38, 38}}, {GOLD_STORAGE, 10, {12, 12}}, {CANNON, 8, {12, 15}}}), {});
        // Orders name a hero by this key, 1, and not by his type.
        setup.attacker.heroes[1] = heroOf(type);
        Battle battle(setup);
        battle.add({PlaceHero{1, {25, 25}}});
        for (int i = 0; i < 300; ++i) {
            // Thirty steps in, the hero is on the field; both fights last 300 steps, so the totals
            // can be compared.
            if (i == 30 && skill) battle.add({PlayHeroSkill{1}});
            battle.step();
        }
        double lost = 0;
        for (const auto& [id, building] : battle.field().buildItemList) lost += building->allLife - building->curLife;
        return std::pair(lost, battle.heroOnField(1)->curLife);
    };
    for (const int type : {51, 52, 54, 55, 58})
        EXPECT_GT(damageWith(type, true).first, damageWith(type, false).first) << type;
    for (const int type : {53, 57}) EXPECT_GT(damageWith(type, true).second, damageWith(type, false).second) << type;
}

TEST(Battle, AHeroGuardsHisHallAndGoesHome) {
    BattleSetup setup =
        setupOf(villageOf({{TOWN_HALL, 10, {38, 38}}, {HERO_HALL, 1, {12, 12}}}), {{.type = 1, .num = 2, .level = 1}});
    setup.defender.heroes[9] = heroOf(50);
    // Ties the hero to building 2, his hall.
    setup.defender.heroes[9].build_idx = 2;
    Battle battle(setup);
    // He is on the field from the start and so comes before all troops, which makes the intruder
    // unit 1. The reference follows him as he moves, while `home` is a copy of his first place.
    const SoldierBase& hero = *battle.field().unit(0);
    const MapPoint home = hero.mapPos;

    battle.add({PlaceTroop{1, 1, {32, 16}}});
    battle.step();
    battle.step();
    const SoldierBase& intruder = *battle.field().unit(1);
    // The limit of 400 steps ends the loop even if the hero never wins; the check after it then
    // fails.
    for (int i = 0; i < 400 && intruder.lives(); ++i) battle.step();
    EXPECT_FALSE(intruder.lives());
    EXPECT_NE(hero.mapPos, home);
    for (int i = 0; i < 200; ++i) battle.step();
    EXPECT_EQ(hero.mapPos, home);
}

// Neither hero is ever placed: having them is enough for the wall to gain life and the soldier to
// gain damage from the command row.
TEST(Battle, HeroesLeadTheirKind) {
    const HeroCommandRow& command =
        *g_CSVHashConfig.hero_command.find(101);  // infantry strikes harder, walls stand longer
    BattleSetup setup =
        setupOf(villageOf({{TOWN_HALL, 1, {30, 30}}, {WALL, 1, {10, 10}}}), {{.type = 1, .num = 1, .level = 1}});
    setup.attacker.heroes[1] = setup.defender.heroes[2] = heroOf(50);
    Battle battle(setup);
    battle.add({PlaceTroop{1, 1, {5, 5}}});
    battle.step();
    const BattleField& field = battle.field();
    EXPECT_EQ(field.buildItemList.at(2)->allLife, g_CSVHashConfig.build.find(1801)->HP + command.d_hp);
    EXPECT_EQ(field.unit(0)->configData.damage, g_CSVHashConfig.soldier.find(101)->damage + command.damage);
}

// The result must agree with the battle whichever way it ended: either the hall is in the list of
// destroyed buildings with no damage told, or it is told with its damage and isn't in that list.
TEST(Battle, TheServerHearsWhatAFightHasCost) {
    Skirmish fight(CLAN_CASTLE, 1, {{.type = 1, .num = 30, .level = 5}}, {}, {{.type = 1, .num = 2, .level = 1}});
    for (int i = 0; i < 3000 && fight.battle.battleState() != Battle::Over; ++i) fight.battle.step();
    // Making a result takes the new tombstones out of the battle, so a second one for the same
    // battle has none.
    const c2s_fight_result result = fightResult(fight.battle, 77);
    EXPECT_EQ(result.key, 77);
    EXPECT_EQ(result.star, fight.battle.battleStar());
    EXPECT_EQ(result.defender_clan_troops, (std::vector<p_troop_info>{{.type = 1, .num = 2, .level = 1}}));
    ASSERT_EQ(result.build_damage.size(), 1u) << "the town hall";
    EXPECT_EQ(result.build_damage[0].damage == 0,
              result.destroy_lst == (std::vector<p_type_num>{{.type = TOWN_HALL, .num = 1}}));
    EXPECT_EQ(fightResult(fight.battle, 77).tombstone.size(), 0u) << "each tombstone is told once";
}

// A raid against a stronger village can win more and lose less: 1500 against 1700 plays for 35 and
// risks 24. At large differences the numbers stop at 45 and 1.
TEST(Trophies, TheStakeFollowsTheDifference) {
    struct Case {
        int attacker, defender;
        TrophyStakes stakes;
    };
    for (const auto& [attacker, defender, stakes] :
         {Case{1000, 1000, {30, 30}}, {1500, 1700, {35, 24}}, {2050, 1000, {1, 45}}, {0, 3000, {45, 1}}})
        EXPECT_EQ(trophyStakes(BATTLE_TYPE::Raid, attacker, defender), stakes) << attacker << " against " << defender;
    for (const auto type : {BATTLE_TYPE::ClanWar, BATTLE_TYPE::Conquest})
        EXPECT_EQ(trophyStakes(type, 1500, 1700), TrophyStakes{});
    // Two stars bring two thirds of the stake, 25 * 2 / 3, rounded down to 16, and one star brings
    // 8. Without a star the second number is lost whole.
    EXPECT_EQ(trophiesWon({25, 12}, 2), 16);
    EXPECT_EQ(trophiesWon({25, 12}, 1), 8);
    EXPECT_EQ(trophiesWon({25, 12}, 0), -12);
}

TEST(Battle, EveryExpeditionVillageCanBeFought) {
    // Needed before the loop, which already reads the list of villages from the tables.
    loadDesignTables();
    for (const auto& village : g_CSVConfig.jq_fb_map) {
        BattleSetup setup = setupOf(expeditionVillage(village.id), {{.type = 9, .num = 10, .level = 3}});
        setup.battleType = BATTLE_TYPE::Expedition;
        Battle battle(setup);
        const auto& buildings = battle.field().buildItemList;
        EXPECT_EQ(buildings.size(), village.buildInfo.size()) << village.id;
        // A village without a building that counts can't show any destruction, so only its number
        // of buildings is checked.
        if (std::ranges::none_of(buildings, [](const auto& entry) { return entry.second->counts(); })) continue;
        for (int i = 0; i < 10; ++i) battle.add({PlaceTroop{3, 9, {2 + i, 2}}});
        battle.runToEnd();
        EXPECT_GT(battle.battleBroke(), 0) << village.id;
    }
}
