#pragma once

#include <array>

#include "config/tables.h"

// The league that so many trophies belong to; null below the first.
inline const CupIconRow* GetCupIconConfig(int trophies) {
    const CupIconRow* league = nullptr;
    for (const CupIconRow& row : g_CSVConfig.cupicon)
        if (row.cup <= trophies && (!league || row.cup > league->cup)) league = &row;
    return league;
}

inline const CupIconRow* GetCupIconConfigEx(int league) { return g_CSVHashConfig.cupicon.find(league); }

// Gold, water and oil.
inline std::array<int, 3> GetCupReward(int trophies) {
    const CupIconRow* league = GetCupIconConfig(trophies);
    if (!league) return {};
    return {league->reward_gold, league->reward_water, league->reward_oil};
}
