#pragma once

#include <cstdint>

#include "ui/common/page.h"

class WindowHost;
class WindowRegistry;

// The windows of a clan war, and what each is opened with.

enum TblDescribeIndex { idxOverview = 1, idxPrepare, idxFighting, idxResult };
struct WarRulesPage {
    int page = idxOverview;
};
struct WarCastleOwner {
    std::int64_t roleId = 0;
};

inline constexpr Page<WarRulesPage> war_rules_ui{"war_rules_ui"};
inline constexpr Page<> war_request_ui{"war_request_ui", Lies::Above};
inline constexpr Page<WarCastleOwner> war_reinforce_ui{"war_reinforce_ui", Lies::Above};

void registerWarRulesWindow(WindowRegistry& windows);
void registerWarCastleWindows(WindowRegistry& windows);
void closeWarCastleWindows(WindowHost& windows);  // when the preparation day is over
