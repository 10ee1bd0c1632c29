#pragma once

#include <span>
#include <vector>

#include "config/rows_reward.h"
#include "messages/common.h"

// Items that rules name. The ids 1 to 4 are those of RESOURCE_TYPE.
constexpr int experienceItem = 5, honourItem = 9, wheelTicket = 10100, refreshTicket = 10101;

// Where a reward stands: what its button shows, and what the badges count.
enum class Claim { Unearned, Ready, Asked, Taken };

struct GoalRewarded {  // a mission, a daily task or an achievement has brought this
    std::vector<p_goods> goods;
};

// Award columns hold {mark, item, count}; a mark or an item of 0 is no award.
template <std::size_t entries, std::size_t columns>
    requires(entries >= 3)
std::vector<p_goods> goodsOf(const std::array<std::array<int, entries>, columns>& awards) {
    std::vector<p_goods> goods;
    for (const auto& award : awards)
        if (award[0] && award[1]) goods.push_back({award[1], award[2]});
    return goods;
}

// Other award columns hold only {item, count}.
inline std::vector<p_goods> goodsOf(std::span<const IdCount> awards) {
    std::vector<p_goods> goods;
    for (const auto& [item, count] : awards)
        if (item && count > 0) goods.push_back({item, count});
    return goods;
}
