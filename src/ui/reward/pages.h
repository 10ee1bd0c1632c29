/*
 * Declares the reward windows' pages, each typed by what its window is opened with, and the
 * functions that register them; only gift_award_ui carries data, the goods to show.
 */
#pragma once

#include <vector>

#include "messages/common.h"
#include "ui/common/page.h"

class WindowRegistry;

// The windows in which the player fetches rewards.

inline constexpr Page<> active_sign_ui{"active_sign_ui"};
inline constexpr Page<> activity_ui{"activity_ui"};
inline constexpr Page<std::vector<p_goods>> gift_award_ui{"gift_award_ui",
                                                          Lies::Above};  // what a gift code has brought
inline constexpr Page<> first_charge_ui{"first_charge_ui"};
inline constexpr Page<> vip_ui{"vip_ui"};
inline constexpr Page<> wheel_ui{"wheel_ui"};

void registerSignInWindow(WindowRegistry& windows);
void registerActivityWindow(WindowRegistry& windows);
void registerGiftWindows(WindowRegistry& windows);
void registerVipWindow(WindowRegistry& windows);
void registerWheelWindow(WindowRegistry& windows);
// Registers all five groups in one call; a new reward window has to be added here as well.
inline void registerRewardWindows(WindowRegistry& windows) {
    registerSignInWindow(windows);
    registerActivityWindow(windows);
    registerGiftWindows(windows);
    registerVipWindow(windows);
    registerWheelWindow(windows);
}
