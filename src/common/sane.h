#pragma once

#include <algorithm>
#include <cstdint>

// Figures from a server, cut to sizes that no game reaches and with which sums and products can't overflow.

constexpr int saneAmount(std::int64_t amount) {  // gems, resources
    constexpr std::int64_t most = 1'000'000'000;
    return static_cast<int>(std::clamp(amount, -most, most));
}

constexpr int saneCount(std::int64_t units) { return static_cast<int>(std::clamp<std::int64_t>(units, 0, 100'000)); }

constexpr int saneLevel(int level) { return std::clamp(level, 0, 99); }

constexpr std::int64_t saneTime(std::int64_t seconds) { return std::clamp<std::int64_t>(seconds, -1, 1LL << 40); }
