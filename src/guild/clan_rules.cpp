#include "guild/clan_rules.h"

#include <algorithm>
#include <span>

#include "common/level_row.h"
#include "config/tables.h"
#include "player/building/storage_rules.h"
#include "player/village.h"

namespace {

std::string_view entryOf(std::span<const char* const> table, int number) {
    return number >= 1 && number <= std::ssize(table) ? table[number - 1] : "";
}

bool isLetterOrDigit(char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

bool looksLikeClanTag(std::string_view name) {
    return name.starts_with('#') && (name.size() == 9 || name.size() == 10) &&
           std::ranges::all_of(name.substr(1), isLetterOrDigit);
}

}  // namespace

std::string_view GetClanJobTitle(int job) { return entryOf(TableClanJobTitle, job); }
std::string_view GetClanJoinType(int joinType) { return entryOf(TableClanJoinType, joinType); }
std::string_view GetClanWarFrequency(int frequency) { return entryOf(TableClanBattleFrequency, frequency); }

std::string_view GetClanLocation(int location) {
    const ClanLocationRow* row = g_CSVHashConfig.clanlocation.find(location);
    return row ? std::string_view(row->loc) : "";
}

std::string_view faultOfClanName(std::string_view name) {
    if (name.empty()) return "请填入联盟名";
    if (name.size() > ClanNameMaxLength) return clanNameTooLong;
    return looksLikeClanTag(name) ? "#后不能是全英文或数字" : "";
}

bool hasRebuiltCastle(const Village& village) {
    const BuildRecord* castle = village.buildModel.firstOf(CLAN_CASTLE);
    return castle && !castle->isBroke();
}

int castleHousing(const Village& village) {
    if (!hasRebuiltCastle(village)) return 0;
    const BuildRow* row = village.buildModel.firstOf(CLAN_CASTLE)->configData();
    return row ? functionValue(*row, CastleHousing) : 0;
}

int housingOfTroop(int type, int level) {
    constexpr int typesAndLevelsEnd = 10'000;  // larger numbers from outside would overflow the row's id
    if (std::min(type, level) < 0 || std::max(type, level) >= typesAndLevelsEnd) return 0;
    const SoldierRow* row = g_CSVHashConfig.soldier.find(levelRow(type, level));
    return row ? row->housing_space : 0;
}

int priceOfRequest(int secondsToWait) {
    constexpr int secondsAGem = 120;
    return secondsToWait > 0 ? secondsToWait / secondsAGem + 1 : 0;
}
