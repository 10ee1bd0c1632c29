#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "guild/rank_lists.h"

class Bind;
class Player;
class Ui;
class Widget;
struct CupIconRow;

// The rows of rankings and leagues, for any window. A function fills those of its widgets that the row's layout has, so
// a new kind of row is only a layout on the part "rank_row".

std::string_view rowLayoutOf(EnumRankType kind);

bool isOwn(const RankEntry& entry, const Player& viewer);  // of the player, or of his clan
// The viewer's own entry is highlighted.
void showRank(Widget& row, const p_clan_rank& clan, const Player& viewer);
void showRank(Widget& row, const p_role_rank& role, const Player& viewer);

constexpr std::string_view tournamentLayout = "res/ui/newui/league_guildreward.json";
void showTournament(Widget& row, std::int64_t secondsLeft);

// The page of leagues: a card for the own one, a card for the next, and a list of those that are passed.
constexpr std::string_view leaguesLayout = "res/ui/newui/ranklist_mine.json";
void showOwnLeague(const Bind& page, const CupIconRow& league, std::string_view trophyRange);
void showNextLeague(const Bind& page, const CupIconRow& league, std::string_view toGo);
void showPassedLeagues(Ui& ui, const Bind& page, std::vector<int> leagues);
