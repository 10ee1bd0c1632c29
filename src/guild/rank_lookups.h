#pragma once

#include <cstdint>
#include <string>

// How places in a list and VIP levels are marked. Colours are 0xRRGGBB.

struct Trend {
    const char* picture;
    std::uint32_t color;
};
Trend GetRanklistTrendTexture(int placesWon);
std::string GetRanklistTexture(int rank);  // the badge of the first three; empty for the others
std::uint32_t GetVipNumberColor(int vipLevel);
