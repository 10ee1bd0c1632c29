#pragma once

#include <span>
#include <vector>

#include "config/rows_reward.h"
#include "messages/common.h"

// Award columns hold {mark, item, count}; an item of 0 is no award.
inline std::vector<p_goods> goodsOf(std::span<const MarkedAward> awards) {
    std::vector<p_goods> goods;
    for (const auto& award : awards)
        if (award[1]) goods.push_back({award[1], award[2]});
    return goods;
}
