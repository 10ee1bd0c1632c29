#pragma once

#include "config/tables.h"

// The league that so many trophies belong to; null below the first.
inline const CupIconRow* GetCupIconConfig(int trophies) {
    const CupIconRow* league = nullptr;
    for (const CupIconRow& row : g_CSVConfig.cupicon)
        if (row.cup <= trophies && (!league || row.cup > league->cup)) league = &row;
    return league;
}
