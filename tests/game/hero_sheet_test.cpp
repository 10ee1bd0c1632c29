#include "ui/hero/hero_sheet.h"

#include <gmock/gmock.h>

#include "player/village.h"
#include "support/design_tables.h"

using testing::ElementsAre;

class HeroSheet : public testing::Test {
protected:
    HeroSheet() { loadDesignTables(); }
};

TEST_F(HeroSheet, OwnHeroesStandBeforeTheFirstFormsOfTheOthers) {
    EXPECT_TRUE(SortHero({}).empty());
    const HeroDataMgr heroes{
        {1, {.id = 1, .type_id = 57}}, {2, {.id = 2, .type_id = 72}}, {3, {.id = 3, .type_id = 9}}};
    std::vector<int> types;
    for (const HeroLine line : SortHero(heroes)) types.push_back(line.type);
    EXPECT_THAT(types, ElementsAre(72, 57, 50, 51, 53, 54, 55, 56, 58));
}

TEST_F(HeroSheet, AnEvolutionRaisesTheBarsUntilTheLastColour) {
    const HeroBars young = evolutionBars({}, {.type_id = 50}), old = evolutionBars({}, {.type_id = 80, .color = 4});
    for (const std::size_t bar : {0, 1, 2}) {
        EXPECT_GT(young[bar].nextProgress, young[bar].progress) << young[bar].desc;
        EXPECT_EQ(old[bar].nextProgress, old[bar].progress) << old[bar].desc;
    }
    EXPECT_EQ(old[2].desc, "蓄力一锤 Lv4 -> Lv4");
}

TEST_F(HeroSheet, AProposalMovesOnlyTheFiguresWhoseSharesChange) {
    const Hero hero{.type_id = 50, .level = 40, .potentials = {300, 50, 200, 50}, .proposal = {{300, 150, 100, 50}}};
    const auto [damage, life, speed] = aptitudeShares({}, hero);
    EXPECT_EQ(aptitudeText(damage.proposed), "15.0");
    EXPECT_GT(damage.figure.nextProgress, damage.figure.progress);
    EXPECT_LT(life.figure.nextProgress, life.figure.progress);
    EXPECT_EQ(speed.figure.nextProgress, speed.figure.progress);
}
