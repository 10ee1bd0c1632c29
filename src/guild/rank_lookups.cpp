#include "guild/rank_lookups.h"

#include <fmt/format.h>

#include <array>

#include "config/design_config.h"

Trend GetRanklistTrendTexture(int placesWon) {
    if (placesWon > 0) return {g_DesignConfig.ui_trend_arrow_up, 0x00FF00};
    if (placesWon < 0) return {g_DesignConfig.ui_trend_arrow_down, 0xFF0000};
    return {g_DesignConfig.ui_trend_arrow_un, 0xFFFFFF};
}

std::string GetRanklistTexture(int rank) {
    return rank >= 1 && rank <= 3 ? fmt::format("res/ui/newui/s_rank_champ.{}.png", rank - 1) : "";
}

std::uint32_t GetVipNumberColor(int vipLevel) {
    constexpr int highest = 12;
    constexpr std::uint32_t grey = 0x808080;
    constexpr std::array<std::uint32_t, 7> byPairOfLevels{0xFFFFFF, 0x30FF00, 0x00FFFC, 0x0096FF,
                                                          0xF600FF, 0xFFF600, 0xFF4800};
    return vipLevel >= 1 && vipLevel <= highest ? byPairOfLevels[vipLevel / 2] : grey;
}
