#pragma once

#include <cstdint>
#include <string>

#include "messages/clan.h"
#include "ui/common/page.h"

class Game;
class WindowHost;
class WindowRegistry;

enum TblDescribeIndex { idxOverview = 1, idxPrepare, idxFighting, idxResult };
struct WarRulesPage {
    int page = idxOverview;
};
inline constexpr Page<WarRulesPage> war_rules_ui{"war_rules_ui"};
void registerWarRulesWindow(WindowRegistry& windows);

// Where the war pages of the clan window lead.

// The war's scene hears it among the player's events: it slides to that side's map and selects the castle.
struct WarBaseWanted {
    bool own = true;
    int selectIndex = 1;
};
void showWarBase(Game& game, WindowHost& windows, std::int64_t warId, std::int64_t role);

// The base that leaving a replay leads back to: player.of<CurrentReplayRole>().
struct CurrentReplayRole {
    std::int64_t roleid = 0, warid = 0;  // 0: none
};
void watchWarAttack(Game& game, std::int64_t warId, const p_war_event& attack);

void openCurrentWar(Game& game);  // or the search for one
void openPastWar(Game& game, WindowHost& windows, std::int64_t warId);

// For the pages' `examples`: the clan's war, or else a made-up one.
std::int64_t exampleWar(Game& game);

std::string timeLeftAfter(const p_war_event& attack, std::int64_t matched);
std::string timeSinceWar(std::int64_t matched, std::int64_t now);
