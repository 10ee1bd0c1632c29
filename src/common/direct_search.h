#pragma once

#include <charconv>
#include <cstdint>
#include <string_view>

// Searching for one player by his id is free once an hour. Sooner it costs a gem for each minute begun of the wait.
constexpr int directSearchSeconds = 3600;
constexpr int directSearchPrice(int secondsLeft) { return (secondsLeft + 59) / 60; }

// The id that a player has typed, or 0. Only digits, and no more than fit: "1e5" names nobody.
inline std::int64_t playerIdOf(std::string_view typed) {
    std::int64_t id = 0;
    const char* end = typed.data() + typed.size();
    const auto [read, error] = std::from_chars(typed.data(), end, id);
    return error == std::errc() && read == end && id > 0 ? id : 0;
}
