/*
 * Tests the record of a clan war: events added one by one feed the figures of both sides, the
 * choice of best attacks and defences, the rewards and the attacks left. Rosters come first, since
 * they decide to which side an event belongs. The donations to castles and the sorted log of past
 * wars are checked apart from that.
 */
#include "guild/war/war_record.h"

#include <gmock/gmock.h>

namespace {

// The members 1 to 3 against 11 to 13.
QorGuildWarData warOfThree() {
    // The last figure of an enemy is the strength that sets the reward for the base: 2000, 30 and
    // 1.
    QorGuildWarData war(7);
    war.setRosters({{1, 1}, {2, 2}, {3, 3}}, {{11, 1, "", 1, 2000}, {12, 2, "", 1, 30}, {13, 3, "", 1, 1}});
    return war;
}

p_war_event attack(std::int64_t id, std::int64_t attacker, std::int64_t defender, int star, int damage, int power = 0) {
    return {.id = id,
            .attacker_id = attacker,
            .defender_id = defender,
            .star = star,
            .damage = damage,
            .duration = 100,
            .attack_power = power};
}

TEST(WarRecord, CountsEachAttackOnceAndForItsSide) {
    QorGuildWarData war = warOfThree();
    // Without attacks the average must be 0 and not a division by zero.
    EXPECT_EQ(war.myClan.GetAvgDestroy(), 0);
    // Event 2 comes twice and is dropped by its id the second time. Attacker 99 is on no roster:
    // the event is listed and counts as an attack on base 11, but adds nothing to the clan's
    // figures.
    for (const p_war_event& event : {attack(1, 1, 11, 3, 100), attack(2, 1, 12, 0, 31), attack(2, 1, 12, 0, 31),
                                     attack(3, 11, 2, 1, 50), attack(4, 99, 11, 2, 60)})
        war.AddEventInfo(event);
    EXPECT_EQ(war.GetEventInfoList().size(), 4);
    EXPECT_EQ(war.myClan.GetAttackedNum(), 2);
    EXPECT_EQ(war.myClan.GetWinNum(), 1);
    EXPECT_EQ(war.myClan.GetStarNum(3), 1);
    EXPECT_EQ(war.myClan.GetAvgStarNum(), 1.5);
    // (100 + 31) / 2, so an attack without stars still weighs in the averages.
    EXPECT_EQ(war.myClan.GetAvgDestroy(), 65.5);
    EXPECT_EQ(war.enemyClan.GetSumStarNum(), 1);
    EXPECT_EQ(war.GetDefenseEvent(11).size(), 2);
    EXPECT_EQ(war.attacksLeft(1), 0);
    // Member 2 has only been attacked, which uses up none of the two attacks; a stranger has none
    // to begin with.
    EXPECT_EQ(war.attacksLeft(2), 2);
    EXPECT_EQ(war.attacksLeft(99), 0);

    war.ClearEventInfo();
    EXPECT_EQ(war.myClan.GetSumStarNum(), 0);
    EXPECT_EQ(war.myClan.GetWarBestAttackEvent(), nullptr);
    EXPECT_EQ(war.enemyClan.GetWarBestDefenseEvent(), nullptr);
}

// Stars and then damage come first, more being better for an attack and less for a defence. After
// them the smaller power delta, the smaller attack power and the earlier end win for both.
TEST(WarRecord, TheFirstFigureThatDiffersDecidesTheBetterAttackAndDefence) {
    const p_war_event b{.star = 2, .damage = 70, .end_time = 50, .fight_power_delta = 5, .attack_power = 40};
    const struct {
        p_war_event a;
        bool betterAttack, betterDefence;
    } cases[]{
        {{.star = 3, .damage = 1, .end_time = 99, .fight_power_delta = 0, .attack_power = 99}, true, false},
        {{.star = 1, .damage = 99, .end_time = 99, .fight_power_delta = 9, .attack_power = 99}, false, true},
        {{.star = 2, .damage = 71, .end_time = 99, .fight_power_delta = 9, .attack_power = 99}, true, false},
        {{.star = 2, .damage = 70, .end_time = 99, .fight_power_delta = 4, .attack_power = 99}, true, true},
        {{.star = 2, .damage = 70, .end_time = 99, .fight_power_delta = 5, .attack_power = 39}, true, true},
        {{.star = 2, .damage = 70, .end_time = 49, .fight_power_delta = 5, .attack_power = 40}, true, true},
        {b, false, false},
    };
    for (const auto& each : cases) {
        // The rules return one of their arguments by reference, so the address tells which one
        // won. On a full tie it is the second.
        EXPECT_EQ(&ruleBestAttack(each.a, b) == &each.a, each.betterAttack) << &each - cases;
        EXPECT_EQ(&ruleBestDefense(each.a, b) == &each.a, each.betterDefence) << &each - cases;
    }
}

TEST(WarRecord, TheBestDefenceIsAgainstTheStrongerHalfOfTheAttacks) {
    QorGuildWarData war = warOfThree();
    war.AddEventInfo(attack(1, 11, 1, 1, 50, 20));
    war.AddEventInfo(attack(2, 12, 2, 3, 100, 30));
    // Of two attacks only the one with power 30 belongs to the stronger half, so it is chosen
    // despite its three stars.
    EXPECT_EQ(war.myClan.GetWarBestDefenseEvent()->id, 2);
    war.AddEventInfo(attack(3, 13, 3, 0, 5, 10));
    // Half of three rounds up to two, the powers 30 and 20, and of these one star beats three. The
    // new attack held off without a star is the weakest and stays out.
    EXPECT_EQ(war.myClan.GetWarBestDefenseEvent()->id, 1);
}

TEST(WarRecord, ABaseShowsTheMoreDestructiveOfItsFirstTwoAttacks) {
    QorGuildWarData war = warOfThree();
    for (const p_war_event& event : {attack(1, 1, 11, 2, 70), attack(2, 2, 11, 1, 80), attack(3, 3, 11, 3, 100)})
        war.AddEventInfo(event);
    // The third attack comes too late despite its 100, and of the first two damage decides over
    // stars: 80 beats 70.
    EXPECT_EQ(war.GetDefenseEvent_BestAttack(11)->id, 2);
    EXPECT_EQ(war.GetDefenseEvent_BestAttack(12), nullptr);
}

TEST(WarRecord, WonAttacksPayByTheBasesStrengthAndADrawAQuarter) {
    QorGuildWarData war = warOfThree();
    EXPECT_EQ(war.CalculateRewardNum(11), (WarReward{90000, 90000, 500}));
    EXPECT_EQ(war.CalculateRewardNum(12), (WarReward{1300, 1300, 0}));
    EXPECT_EQ(war.CalculateExtraRewardNum(12), (WarReward{2000, 2000, 20}));
    EXPECT_EQ(war.CalculateExtraRewardNum(13), WarReward{});
    war.AddEventInfo(attack(1, 1, 11, 1, 50));
    war.AddEventInfo(attack(2, 1, 12, 0, 49));
    war.AddEventInfo(attack(3, 11, 1, 1, 50));
    // Attack 2 has no star and is not won, so only base 11 pays.
    EXPECT_EQ(war.rewardOf(1), (WarReward{180000, 180000, 1800}));
    war.SetClanWarState(stateFinish);
    war.SetClanWarState(6);
    // Each side has one star, which is a draw although the damage differs; each part of the reward
    // is divided by four.
    EXPECT_EQ(war.rewardOf(1), (WarReward{45000, 45000, 450}));
    war.AddEventInfo(attack(4, 2, 13, 1, 50));
    // The further star makes it 2 to 1, and the reward is computed anew in full.
    EXPECT_EQ(war.rewardOf(1), (WarReward{180000, 180000, 1800}));
}

TEST(WarRecord, SendingTroopsAwayTakesOnlyTheFirstDonors) {
    QorGuildWarData war = warOfThree();
    war.AddDonateInfo({.role_id = 1, .capacity = 15, .castle_troops = {{2, 4, 1, 1}, {3, 4, 2, 1}}});
    // The same troop from the same donor adds up to 2 of type 4; the next line's type 5 brings
    // donor 2 to 3 in all.
    war.UpdateDonateInfo(1, {2, 4, 1, 1});
    war.UpdateDonateInfo(1, {2, 5, 1, 1});
    EXPECT_EQ(war.GetMyClanDonateNumber(2, 1), 3);
    EXPECT_EQ(war.GetMyClanDonateNumberByTypeID(2, 1, 4), 2);
    // Both type 4 troops of donor 2 go, while the two from donor 3 stay. The second call names a
    // member without donations and must not create an entry.
    war.KickOutDonateInfo(1, 4, 1);
    war.KickOutDonateInfo(2, 4, 1);
    EXPECT_EQ(war.GetMyClanDonateNumber(2, 1), 1);
    EXPECT_EQ(war.GetMyClanDonateNumber(3, 1), 2);
    EXPECT_EQ(war.GetMyClanDonateInfo(2), nullptr);
}

TEST(WarLog, ListsEachWarOnceTheNewestFirst) {
    QorClanWarLog log;
    for (const p_war_log& entry : {p_war_log{1, 200}, {2, 300}, {3, 100}, {1, 999}}) log.AddClanWarLog(entry);
    // War 1 appears once with its later figure 999, yet keeps the place its 200 gave it between
    // 300 and 100.
    EXPECT_THAT(log.GetSortedClanWarLogList(),
                testing::ElementsAre(p_war_log{2, 300}, p_war_log{1, 999}, p_war_log{3, 100}));
}

}  // namespace
