#pragma once

#include "messages/activity.h"
#include "ui/common/page.h"

class WindowRegistry;

struct LotteryPage {
    std::vector<p_lottery_good> exhibition;  // laid out in place of the offers, until a tap
};

// The gem chests. Only the console opens them.
inline constexpr Page<LotteryPage> lottery_ui{"lottery_ui"};
inline constexpr Page<s2c_lottery> lottery_show_one_ui{"lottery_show_one_ui", Lies::Above};  // the chest opens
inline constexpr Page<s2c_lottery> lottery_ret_ui{"lottery_ret_ui", Lies::Above};  // all that ten of them held

void registerDrawWindow(WindowRegistry& windows);
void registerChestWindows(WindowRegistry& windows);
inline void registerLotteryWindows(WindowRegistry& windows) {
    registerDrawWindow(windows);
    registerChestWindows(windows);
}
