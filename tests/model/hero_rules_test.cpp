#include "hero/hero_attributes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "hero/equipment.h"
#include "hero/hero_growth.h"
#include "hero/hero_store.h"
#include "player/village.h"
#include "support/design_tables.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

class HeroRules : public testing::Test {
protected:
    static void SetUpTestSuite() { loadDesignTables(); }

    using List = CSVConfig;
    using Index = CSVHashConfig;
    OtherRows<HeroProRow> levels{
        &List::heroPro, &Index::heroPro, {{.id = 50001, .move_speed = 10, .damage = 200, .hp = 500, .score = 5}}};
    OtherRows<HeroColorRow> colors{&List::heroColor, &Index::heroColor, {{1, 1, 100}, {2, 2, 110}, {3, 3, 120}}};
    OtherRows<EquipRow> items{
        &List::equip,
        &Index::equip,
        {{.id = 4011, .color = 1, .type = WEAPON, .props = {{3, 40}}, .score = 30, .promote_id = 4012, .min_level = 1},
         {.id = 4012, .color = 2, .type = WEAPON, .props = {{3, 60}}, .score = 50, .min_level = 8},
         {.id = 4021, .color = 1, .type = ARMOUR, .props = {{3, 40}, {6, 100}}, .score = 45, .min_level = 1},
         {.id = 4031, .color = 1, .type = ACCESSORY, .props = {{3, 40}, {6, 100}, {2, 7}}, .min_level = 1},
         {.id = 10050, .color = 1, .type = 4}}};
    OtherRows<EquipStrengthenRow> grades{
        &List::equip_strengthen,
        &Index::equip_strengthen,
        {{.id = 0}, {.id = 1, .damage_per = 15, .damage_add = 8, .life_per = 10, .life_add = 5, .gold = 10}}};

    Village village;
    Hero& hero = village.heroes[7] = {.id = 7, .type_id = 50};

    p_equip piece(std::int64_t id, int item, std::int64_t wearer = 0, int grade = 0) const {
        const EquipRow& row = *g_CSVHashConfig.equip.find(item);
        return {.id = id,
                .type_id = item,
                .type = row.type,
                .color = row.color,
                .level = row.min_level,
                .grade = grade,
                .hero_id = wearer};
    }
    void have(const p_equip& piece) { ASSERT_TRUE(AddEquip(village.equips, piece)); }
};

TEST_F(HeroRules, AttributesGrowWithColourStarsAndAptitudes) {
    const OtherRows<HeroStarUpRow> stars{
        &List::heroStarUp, &Index::heroStarUp, {{.id = 1, .value_per = 5}, {.id = 2, .value_per = 10}}};
    struct Case {
        int color, stars;
        Potentials potentials;
        int speed, damage, hp;
    };
    for (const auto& [color, stars, potentials, speed, damage, hp] :
         std::vector<Case>{{1, 0, {}, 10, 200, 500},
                           {1, 2, {.damage = 125}, 11, 245, 550},
                           {2, 1, {.hp = 33, .speed = 50}, 12, 230, 591},
                           {9, 9, {}, 0, 0, 0}}) {
        const auto attributes = GetAttributeRealistic(50, 1, color, stars, potentials).value();
        EXPECT_THAT((std::array{attributes.move_speed, attributes.damage, attributes.hp, attributes.score}),
                    ElementsAre(speed, damage, hp, 5));
    }
    EXPECT_FALSE(GetAttributeRealistic(50, 2, 1, 0));
}

TEST_F(HeroRules, PiecesAddWhatTheirKindAndGradeSay) {
    struct Case {
        int item, grade;
        std::map<int, int> bonus;
    };
    for (const auto& [item, grade, bonus] : std::vector<Case>{{4011, 0, {{3, 40}}},
                                                              {4011, 1, {{3, 54}}},
                                                              {4021, 1, {{3, 40}, {6, 115}}},
                                                              {4031, 1, {{2, 7}, {3, 54}, {6, 115}}},
                                                              {4031, 5, {{2, 7}, {3, 40}, {6, 100}}}}) {
        village.equips = {{1, piece(1, item, hero.id, grade)}};
        EXPECT_EQ(GetHeroEquipAttributeData(village.equips, hero), bonus) << item << " + " << grade;
    }
    EXPECT_EQ(GetHeroAttributeData(village.equips, hero).hp, 600);
    hero.level = 2;  // without a row of his own only his equipment counts
    EXPECT_EQ(GetHeroAttributeData(village.equips, hero).hp, 100);

    village.equips = {{1, piece(1, 4011, hero.id)}, {2, piece(2, 4021, hero.id)}, {3, piece(3, 4012)}};
    EXPECT_EQ(GetHeroFightPowerData(village.equips, hero), 75);
    hero.level = 1;
    hero.color = 3;
    EXPECT_EQ(GetHeroFightPowerData(village.equips, hero), 675);
}

TEST_F(HeroRules, EachSlotHoldsOnePiece) {
    EXPECT_FALSE(AddEquip(village.equips, {.id = 9, .type_id = 3999}));
    EXPECT_FALSE(AddEquip(village.equips, {.id = 9, .type_id = 6001}));
    EXPECT_FALSE(AddEquip(village.equips, {.id = 0, .type_id = 4000}));
    have(piece(1, 4011));
    have(piece(2, 4012));
    have(piece(3, 4021));
    for (const int id : {1, 3, 2}) EquipItem(village.equips, hero.id, id);
    EXPECT_THAT(wornPieces(village.equips, hero.id),
                ElementsAre(GetEquip(village.equips, 2), GetEquip(village.equips, 3), nullptr));
    EXPECT_EQ(canWear(village, hero.id, 2), (Missing{Missing::Level, 0, 8}));

    p_hero record = recordOf(village, hero);
    EXPECT_EQ(record.equips.size(), 2u);
    record.equips.clear();
    EXPECT_TRUE(AddHeroData(village, record));
    EXPECT_EQ(wornPiece(village.equips, hero.id, WEAPON)->id, 2);
    UnEquipItem(village.equips, hero.id, 1);
    EXPECT_EQ(wornPiece(village.equips, hero.id, WEAPON), nullptr);

    p_equip sword = piece(1, 4011, 0, 3);
    sword.exp = 4;
    EXPECT_TRUE(PromoteEquip(sword));
    EXPECT_EQ(sword, (p_equip{.id = 1, .type_id = 4012, .type = WEAPON, .color = 2, .level = 8, .grade = 3, .exp = 4}));
    EXPECT_FALSE(PromoteEquip(sword));
}

TEST_F(HeroRules, EqualPiecesLieInOneStackTheMostStrengthenedOnTop) {
    for (const auto& one : {piece(1, 4021), piece(2, 4011), piece(3, 4011, 7), piece(4, 4012), piece(5, 4011, 0, 1)})
        have(one);
    EXPECT_THAT(equipStacks(village.equips, false), ElementsAre(EquipStack{4}, EquipStack{5, 2}, EquipStack{1}));
    EXPECT_THAT(equipStacks(village.equips, true),
                ElementsAre(EquipStack{3}, EquipStack{4}, EquipStack{5, 2}, EquipStack{1}));
}

TEST_F(HeroRules, BandsEndBeforeTheirBound) {
    const OtherRows<HeroAptAddRow> bands{&List::heroAptAdd,
                                         &Index::heroAptAdd,
                                         {{.id = 1, .section = 200, .add_type = 1},
                                          {.id = 2, .section = 50, .add_type = 1},
                                          {.id = 3, .section = 100, .add_type = 2}}};
    for (const auto& [total, feed, row] :
         std::vector<std::array<int, 3>>{{0, 1, 2}, {49, 1, 2}, {50, 1, 1}, {200, 1, 0}, {50, 2, 3}, {0, 3, 0}}) {
        const HeroAptAddRow* band = GetAptitudInfo(total, feed);
        EXPECT_EQ(band ? band->id : 0, row) << total << " with feed " << feed;
    }
}

TEST_F(HeroRules, CombinationsNeedEveryMemberInTheFormation) {
    const OtherRows<HeroCombinationRow> rows{&List::heroCombination,
                                             &Index::heroCombination,
                                             {{.id = 1, .heros = {50, 52}, .color = 1, .props = {{3, 8}}},
                                              {.id = 2, .heros = {50}, .color = 2, .props = {{3, 1}}},
                                              {.id = 3, .heros = {50}, .color = 1, .props = {{3, 5}, {6, 9}}}}};
    village.heroes[8] = {.id = 8, .type_id = 52};
    EXPECT_THAT(GetCombinationAttributeData(village.heroes, hero, {}), ElementsAre(Pair(3, 5), Pair(6, 9)));
    EXPECT_THAT(GetCombinationAttributeData(village.heroes, hero, std::array<std::int64_t, 3>{7, 8, 9}),
                ElementsAre(Pair(3, 13), Pair(6, 9)));
}

TEST_F(HeroRules, OnlyWhatCanBePaidAndLeadsFurtherIsRecommended) {
    const OtherRows<HeroStarUpRow> stars{
        &List::heroStarUp, &Index::heroStarUp, {{.id = 1, .material_id = 10050, .material_num = 2}, {.id = 8}}};
    EXPECT_THAT(heroesToDevelop(village, EDT_StarUp), IsEmpty());
    EXPECT_EQ(canDevelop(village, hero, EDT_StarUp), (Missing{Missing::Item, 10050, 2}));
    village.items[10050] = 2;
    EXPECT_THAT(heroesToDevelop(village, EDT_StarUp), ElementsAre(7));
    hero.grade = 7;
    EXPECT_EQ(canDevelop(village, hero, EDT_StarUp).what, Missing::TopLevel);

    const OtherRows<HeroAptDisRow> splits{&List::heroAptDis, &Index::heroAptDis, {{.id = 1, .dis_section = 301}}};
    hero.potentials = {30, 10, 10, 10};
    EXPECT_THAT(heroesToDevelop(village, EDT_AptitudeRnd), IsEmpty());
    EXPECT_FALSE(canDevelop(village, hero, EDT_AptitudeRnd));
    hero.potentials.total = 31;
    EXPECT_THAT(heroesToDevelop(village, EDT_AptitudeRnd), ElementsAre(7));
    EXPECT_EQ(GetUpgradableEquip(village), 0);
}

TEST_F(HeroRules, ExperienceFillsLevelsUpToTheTop) {
    const OtherRows<HeroUpgradeRow> needs{&List::heroUpgrade, &Index::heroUpgrade, {{1, {10}}, {2, {20}}, {98, {10}}}};
    for (const auto& [level, gain, after, rest] :
         std::vector<std::array<int, 4>>{{1, 9, 1, 9}, {1, 10, 2, 0}, {1, 35, 3, 5}, {98, 500, 99, 0}}) {
        hero.level = level;
        hero.exp = 0;
        gainExperience(hero, gain);
        EXPECT_THAT((std::array{hero.level, hero.exp}), ElementsAre(after, rest)) << level << " + " << gain;
    }
}
