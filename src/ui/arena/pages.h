#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "ui/common/page.h"

class WindowRegistry;

// The windows of the arena, and what each is opened with.

struct HeroChoice {
    std::vector<std::int64_t> selected;                            // at first
    std::function<void(const std::vector<std::int64_t>&)> chosen;  // in the order of the taps; not when it is closed
    int most = 6;
};

inline constexpr Page<> main_attack_ui{"main_attack_ui"};  // raid search, the arena's team, the honour shop
inline constexpr Page<> pvp_start_ui{"pvp_start_ui"};      // the arena's opponent
inline constexpr Page<HeroChoice> hero_select_ui{"hero_select_ui", Lies::Above};

void registerAttackWindow(WindowRegistry& windows);
void registerOpponentWindow(WindowRegistry& windows);
void registerHeroSelectWindow(WindowRegistry& windows);
inline void registerArenaWindows(WindowRegistry& windows) {
    registerAttackWindow(windows);
    registerOpponentWindow(windows);
    registerHeroSelectWindow(windows);
}
