#pragma once

#include <utility>

// Levelled things have their design rows under type x 100 + level. Any numbers will do, also those that a stranger has
// sent: what can't be a row gives 0, which no table has.
constexpr int levelRow(int type, int level) {
    const long long id = type * 100LL + level;
    return std::in_range<int>(id) ? static_cast<int>(id) : 0;
}
constexpr int typeOfRow(int id) { return id / 100; }
constexpr int levelOfRow(int id) { return id % 100; }
