/*
 * Checks which orders a battle accepts, what it reports about them, and the rewards and healing
 * times that follow a fight. Orders go through `add`, which answers at once with a reason or
 * accepts them into a queue; stepping the battle then carries them out. The limits therefore have
 * to count what is still waiting, not only what stands on the field. The tests on rewards call
 * plain functions and need no battle.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "battle/battle_result.h"
#include "battle/fight_support.h"
#include "battle/rewards.h"
#include "battle/unit/soldier_base.h"

TEST(Orders, AreRefusedWithTheirReasonAndThenDontStartTheFight) {
    BattleSetup setup = setupOf(villageOf({{TOWN_HALL, 1, {20, 20}}}), {{.type = 1, .num = 1, .level = 2}});
    setup.attacker.spells = {{.type = 5000, .num = 1, .level = 1}};
    setup.attacker.heroes[54] = heroOf(54);
    const MapPoint open{5, 5}, inside{38, 38};
    // Each reason has a deed that breaks one rule, such as a troop nobody brought, a cell off the
    // map or a place that isn't a number. A sprung trap is something the battle logs itself, so it
    // can't be ordered.
    const std::pair<Deed, Forbidden> cases[]{
        {PlaceTroop{1, 2, open}, Forbidden::NoneLeft},    {PlaceTroop{1, 1, inside}, Forbidden::Place},
        {PlaceTroop{1, 1, {0, 81}}, Forbidden::Place},    {CastSpell{1, 5001, {}}, Forbidden::NoneLeft},
        {CastSpell{1, 5000, {NAN, 0}}, Forbidden::Place}, {PlaceClanTroops{open}, Forbidden::NoneLeft},
        {PlaceHero{3, open}, Forbidden::NoneLeft},        {PlaceHero{54, inside}, Forbidden::Place},
        {PlayHeroSkill{54}, Forbidden::HeroIsNotThere},   {TrapSprung{1}, Forbidden::NotAnOrder}};
    Battle battle(setup);
    for (const auto& [deed, reason] : cases) EXPECT_EQ(battle.add({deed}), reason) << textOf({deed});
    // Ten refusals later the fight still hasn't begun.
    EXPECT_EQ(battle.battleState(), Battle::Scouting);

    // The order claims level 6, but the unit appears with level 2, as in the setup.
    EXPECT_EQ(battle.add({PlaceTroop{6, 1, open}}), Forbidden::No);
    EXPECT_EQ(battle.add({PlaceTroop{2, 1, open}}), Forbidden::NoneLeft) << "the first one is still in the queue";
    battle.step();
    EXPECT_EQ(battle.field().unit(0)->lev, 2);
    battle.leave();
    EXPECT_EQ(battle.add({PlaceHero{54, open}}), Forbidden::BattleOver);
}

TEST(Orders, HeroesAreLimitedByHallsAndGemsAndHaveOneSkillEach) {
    BattleSetup setup = setupOf(villageOf({{TOWN_HALL, 1, {30, 30}}, {CANNON, 8, {8, 8}}}), {});
    // With a single point of life the heroes fall to the cannon within the 5 seconds the test
    // waits.
    for (const int type : {50, 52, 54}) setup.attacker.heroes[type] = heroOf(type, 1);
    setup.heroes = {.halls = 1, .gems = 39};
    const MapPoint open{5, 5};
    Battle battle(setup);

    ASSERT_EQ(battle.add({PlaceHero{52, open}}), Forbidden::No);
    EXPECT_EQ(battle.add({PlaceHero{52, open}}), Forbidden::HeroIsOut);
    EXPECT_EQ(battle.add({PlaceHero{50, open}}), Forbidden::TooManyHeroes);
    // No step has passed yet: a hero who is only waiting in the queue can already be given his
    // skill, but once only.
    EXPECT_EQ(battle.add({PlayHeroSkill{52}}), Forbidden::No);
    EXPECT_EQ(battle.add({PlayHeroSkill{52}}), Forbidden::NoSkill);
    run(battle, 5);
    ASSERT_FALSE(battle.heroOnField(52)->lives());

    // The first hero was free. The second costs 20 of the 39 gems, and the 19 left are too few for
    // the third.
    EXPECT_EQ(battle.army().nextHeroPrice(), 20);
    ASSERT_EQ(battle.add({PlaceHero{50, open}}), Forbidden::No);
    EXPECT_FALSE(battle.skillIsReady(50)) << "his skill needs no order";
    run(battle, 5);
    EXPECT_EQ(battle.add({PlaceHero{54, open}}), Forbidden::TooFewGems);
    EXPECT_EQ(battle.army().gemsSpent(), 20);
}

// Leaves while orders still wait. The end must be the last event, and each entry of the log must
// have been told before it.
TEST(Orders, TheLogEndsWithEveryReportBeforeTheEndIsTold) {
    Battle battle(
        setupOf(villageOf({{CROSSBOW_TOWER, 1, {30, 30}}, {BOMB, 1, {3, 3}}}), {{.type = 1, .num = 40, .level = 1}}));
    for (int i = 0; i < 40; ++i) battle.add({PlaceTroop{1, 1, {5, 5}}});  // the trap's report waits behind them
    battle.leave();
    run(battle, 1.1);
    const auto events = battle.takeEvents();
    ASSERT_TRUE(std::holds_alternative<Ended>(events.back()));
    const auto told = only<Performed>(events);
    // An assertion, because the lines below reach for the last two entries.
    ASSERT_EQ(told.size(), battle.log().size());
    EXPECT_EQ(fightOp(told[told.size() - 2].operation).op, "0,3,2");
    EXPECT_EQ(fightOp(told.back().operation).op, "0,4,1,1000");
    // Each step takes one order from the queue, so after n steps n men are gone from the 40.
    EXPECT_EQ(numOf(battle.army().troopsLeft(), 1), 40 - battle.steps()) << "who still waited stays at home";
    EXPECT_EQ(dungeonFightOp(told[1].operation)->op, "9,1,1,1,4,5");
}

TEST(Rewards, TheLeagueBonusFollowsTrophiesAndStars) {
    struct Case {
        int trophies, stars;
        Loot bonus;
    };
    // The bonus starts at 399 trophies, not at 400, and without a star there is none, however many
    // trophies.
    for (const auto& [trophies, stars, bonus] : {Case{398, 3, {}},
                                                 {399, 1, {150, 150, 0}},
                                                 {499, 2, {400, 400, 0}},
                                                 {2000, 0, {}},
                                                 {9999, 3, {180000, 180000, 1200}}})
        EXPECT_EQ(leagueBonus(BATTLE_TYPE::Raid, trophies, stars), bonus) << trophies;
    // Only the raid pays it; the same fight in a clan war brings nothing.
    EXPECT_EQ(leagueBonus(BATTLE_TYPE::ClanWar, 2000, 3), Loot{});
}

TEST(Rewards, AHeroHealsLongerTheHigherHisLevel) {
    // Level, life left and full life go in. A hero with all his life needs no time, even at level
    // 31.
    EXPECT_EQ(heroHealTime(10, 450, 900, nullptr), 5);
    EXPECT_EQ(heroHealTime(12, 300, 900, nullptr), 400);
    EXPECT_EQ(heroHealTime(31, 0, 900, nullptr), 8370);
    EXPECT_EQ(heroHealTime(31, 900, 900, nullptr), 0);
}
