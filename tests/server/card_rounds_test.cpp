#include <gmock/gmock.h>

#include "server/card/rounds.h"

using namespace server;
using testing::ElementsAre;

namespace {

constexpr int blow = 5010, charge = 5011, healing = 5005;

Card card(int pos, int life, int damage, int skill = 0) {
    return {.pos = pos, .hp = life, .max_hp = life, .damage = damage, .blow = blow, .skill = skill};
}

// "11>22": slot 1 of side 1 acts on slot 2 of side 2.
std::vector<std::string> turnsOf(const p_card_round& round) {
    std::vector<std::string> turns;
    for (const p_card_action& action : round.list) {
        const p_card_target& target = action.list.at(0);
        turns.push_back(std::to_string(action.atk_type * 10 + action.atk_pos) + ">" +
                        std::to_string(target.def_type * 10 + target.def_pos));
    }
    return turns;
}

TEST(CardRounds, SidesTakeTurnsBySlotAndTheFallenNeitherActNorAreHit) {
    const CardFight fight = fightCards({card(4, 100, 5), card(1, 100, 5)}, {card(2, 5, 1), card(3, 10, 1)}, 1);
    ASSERT_EQ(fight.rounds.size(), 2u);
    EXPECT_THAT(turnsOf(fight.rounds[0]), ElementsAre("11>22", "23>11", "14>23"));
    EXPECT_THAT(turnsOf(fight.rounds[1]), ElementsAre("11>23"));
    EXPECT_TRUE(fight.isWon);
    EXPECT_EQ(fight.damage, 15);
    EXPECT_EQ(fight.attackers[0].hp, 99);
    EXPECT_TRUE(unitsOf(fight.defenders).empty());
}

TEST(CardRounds, BlowsVaryByATenthEveryThirdIsDoubledAndThirtyRoundsLose) {
    const auto fightWith = [](std::uint64_t seed) {
        return fightCards({card(1, 1000, 100, charge)}, {card(1, 100'000, 1)}, seed);
    };
    const CardFight fight = fightWith(7);
    ASSERT_EQ(fight.rounds.size(), 30u);
    EXPECT_FALSE(fight.isWon);
    for (std::size_t i = 0; i < fight.rounds.size(); ++i) {
        const p_card_action& action = fight.rounds[i].list.at(0);
        const int factor = i % 3 == 2 ? 2 : 1;
        EXPECT_EQ(action.skill_id, factor == 2 ? charge : blow);
        EXPECT_NEAR(action.list.at(0).effect_val, 100 * factor, 10 * factor);
    }
    EXPECT_EQ(fightWith(7).rounds, fight.rounds);
    EXPECT_NE(fightWith(8).rounds, fight.rounds);
}

TEST(CardRounds, AHealerMendsTheMostWoundedAndNobodyWinsWithoutCards) {
    const CardFight fight = fightCards({card(1, 1000, 1), card(2, 1000, 1, healing)}, {card(1, 1000, 5)}, 1);
    EXPECT_THAT(turnsOf(fight.rounds.at(2)), ElementsAre("11>21", "21>11", "12>11"));
    EXPECT_FALSE(fightCards({}, {}, 1).isWon);
}

}  // namespace
