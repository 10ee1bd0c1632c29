#include <gtest/gtest.h>

#include "battle/battle_result.h"
#include "battle/fight_rules.h"
#include "battle/fight_support.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"

namespace {

constexpr int guard = 7;

BattleSetup setupOfTheGreatFight() {
    BattleSetup setup = setupOf(fullVillage(), {{.type = 1, .num = 60, .level = 3},
                                                {.type = 2, .num = 40, .level = 3},
                                                {.type = 4, .num = 5, .level = 3},
                                                {.type = 5, .num = 6, .level = 2},
                                                {.type = 8, .num = 2, .level = 1},
                                                {.type = 9, .num = 3, .level = 2}});
    setup.attacker.spells = {{.type = 5000, .num = 1, .level = 1}, {.type = 5002, .num = 2, .level = 1}};
    setup.attacker.clanTroops = {{.type = 101, .num = 3, .level = 1}, {.type = 105, .num = 2, .level = 1}};
    for (const int hero : {50, 61, 53, 58}) setup.attacker.heroes[hero] = heroOf(hero);
    setup.defender.heroes[guard] = heroOf(54);
    for (const auto& [id, building] : setup.defender.buildings)
        if (getMapPointByNum(building.pos) == MapPoint{28, 20}) setup.defender.heroes[guard].build_idx = id;
    setup.defender.clanTroops = {{.type = 2, .num = 6, .level = 3}, {.type = 106, .num = 1, .level = 1}};
    return setup;
}

// The player's orders of step i. The tapped cells lie on the village's border, so units step aside into it.
void play(Battle& live, int i) {
    const Troops& left = live.army().troopsLeft();
    if (i % 3 == 0 && i < 330 && !left.empty())
        live.add(
            {PlaceTroop{.type = left[static_cast<std::size_t>(i / 3) % left.size()].type, .cell = {14 + i / 30, 10}}});
    for (const auto& [id, hero] : live.setup().attacker.heroes) {
        if (i == 300) live.add({PlaceHero{id, {60, 3}}});
        if (i == 350) live.add({PlayHeroSkill{id}});
    }
    if (i == 200) live.add({PlaceClanTroops{{40, 3}}});
    if (i == 99) live.add({CastSpell{.type = 5000, .point = {1280.123, 1500 - 1.0 / 3}}});
    if (i == 199) live.add({CastSpell{.type = 5002, .point = {-40.5, 1400}}});
}

std::uint64_t hashOf(const std::vector<std::uint64_t>& states) {
    StateHash all;
    for (const std::uint64_t state : states) all(state);
    return all.value();
}

void expectSameReplay(Battle& live, const std::vector<std::uint64_t>& hashes) {
    const BattleSetup& setup = live.setup();
    Battle replay(battleSetupOf(ReplayData{.attacker = setup.attacker,
                                           .defender = setup.defender,
                                           .duration = fightResult(live, 1).duration,
                                           .rand_seed = static_cast<int>(setup.seed)}));
    replay.addRecording(textOf(live.log()));
    for (std::size_t i = 0; i < hashes.size(); ++i) {
        replay.step();
        ASSERT_EQ(replay.hash(), hashes[i]) << "differs from step " << i + 1 << " of " << hashes.size();
    }
    EXPECT_EQ(replay.battleState(), Battle::Over);
    EXPECT_EQ(replay.battleStar(), live.battleStar());
}

}  // namespace

TEST(Replay, TakesTheSameStepsAndEndsWithTheSameOne) {
    constexpr int never = -1, atAWholeSecond = 1000;
    for (const int leavesAt : {never, 0, 415, atAWholeSecond - 1, atAWholeSecond}) {
        SCOPED_TRACE(leavesAt);
        Battle live(setupOfTheGreatFight());
        run(live, 1.3);  // a look around changes nothing
        std::vector<std::uint64_t> hashes;
        const SoldierBase& hero = *live.field().defaneHeroList.at(guard);
        bool hopsOut = false, hopsHome = false;
        for (int i = 0; live.battleState() != Battle::Over; ++i) {
            play(live, i);
            if (i == leavesAt) live.leave();
            live.step();
            hashes.push_back(live.hash());
            if (hero.isJumping()) (hero.isGohome ? hopsHome : hopsOut) = true;
        }
        if (leavesAt == never) {
            ASSERT_GT(live.battleBroke(), 10);
            EXPECT_TRUE(hopsOut && hopsHome) << "the guard, over his village's wall";
            EXPECT_EQ(hashOf(hashes), greatFight) << "Have the rules of fights changed? Then take this value.";
        } else {
            EXPECT_LE(live.steps(), leavesAt + 31);
        }
        expectSameReplay(live, hashes);
    }
}

TEST(Replay, OfAFightThatRanOutOfTimeEndsAt180Seconds) {
    Battle live(setupOf(villageOf({{TOWN_HALL, 10, {20, 20}}}), {{.type = 1, .num = 2, .level = 1}}));
    live.add({PlaceTroop{.type = 1, .cell = {5, 5}}});
    std::vector<std::uint64_t> hashes;
    while (live.battleState() != Battle::Over) {
        live.step();
        hashes.push_back(live.hash());
    }
    EXPECT_EQ(live.duration(), 181);
    expectSameReplay(live, hashes);
}

TEST(Replay, AForgedRecordingBringsOnlyWhatTheArmyHolds) {
    BattleSetup setup =
        setupOf(villageOf({{TOWN_HALL, 1, {20, 20}}, {WALL, 1, {10, 10}}}), {{.type = 1, .num = 2, .level = 1}});
    setup.attacker.heroes[5] = heroOf(54, 100);
    setup.isVedio = true;
    Battle replay(setup);
    replay.addRecording(
        "0,1,6,1,5,5;"                     // a level that the player hasn't researched
        "0,1,1,1,38,38;0,1,1,1,19,19;"     // in the town hall, on a wall
        "0,1,1,9,5,5;0,2,1,5000,900,900;"  // a dragon and a spell that he hasn't brought
        "0,7,5;0,6,5,1,99999,999,5,5,1,58,99;0,6,5,1,100,60,5,5,1,54,16;"  // a hero with forged figures, then his own
        "0,7,5;0,7,5;nonsense;0,1,1,1,5,5;0,1,1,1,5,5");
    run(replay, 1);
    std::string deeds;
    for (const Operation& operation : replay.log()) deeds += textOf({operation.deed}) + ";";
    EXPECT_EQ(deeds, "0,1,1,1,5,5;0,6,5,1,100,60,5,5,1,54,16;0,7,5;0,1,1,1,5,5;");
    EXPECT_EQ(replay.heroOnField(5)->allLife, 100);
}
