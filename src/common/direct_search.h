#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>

#include "core/text.h"

// Searching for one player by his id is free once an hour. Sooner it costs a gem for each minute begun of the wait.
constexpr int directSearchSeconds = 3600;
constexpr int directSearchPrice(int secondsLeft) { return (secondsLeft + 59) / 60; }

// The id that a player has typed, or 0. Only digits, and no more than fit: "1e5" names nobody.
inline std::int64_t playerIdOf(std::string_view typed) {
    return std::max<std::int64_t>(wholeNumberOf(typed).value_or(0), 0);
}
