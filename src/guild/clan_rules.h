#pragma once

#include <array>
#include <cstddef>
#include <string_view>

struct Village;

// What client and server both know of clans.

enum ClanJob { NO_JOB, LEADER, CO_LEADER, ELDER, MEMBER };  // from LEADER on, the smaller number is the higher job
enum JoinType { ANYONE = 1, ON_APPROVAL, NOBODY };
enum ClanDeal { DEAL_KICK = 5, DEAL_PROMOTE, DEAL_DEMOTE, DEAL_SEARCH_WAR = 9, DEAL_STOP_SEARCH };  // of "clan_deal"
enum CastleKind { HOME_CASTLE = 1, WAR_CASTLE };  // where troops are asked for and sent to
constexpr int mailToClan = 1;                     // the type of "send_mail"

constexpr std::size_t ClanNameMinLength = 0, ClanNameMaxLength = 16;  // bytes
constexpr int ClanJoinMinTrophiesSet = 0, ClanJoinMaxTrophiesSet = 3600;
constexpr int longestAnnouncement = 60;  // characters
constexpr int clanMemberLimit = 50;
constexpr int firstRealLocation = 3;  // the rows before it mean "anywhere"
constexpr int warFrequencyNotSet = 1;

// What players read for a job, a way to join and a war frequency. Each of the three numbers counts from 1.
inline constexpr std::array TableClanJobTitle{"首领", "副首领", "长老", "成员"};
inline constexpr std::array TableClanJoinType{"任何人都可加入", "只有被批准才能加入", "不可加入"};
inline constexpr std::array TableClanBattleFrequency{"未设置", "始终", "一周两次", "一周一次", "从不"};

// Empty for a number that has no text.
std::string_view GetClanJobTitle(int job);
std::string_view GetClanJoinType(int joinType);
std::string_view GetClanWarFrequency(int frequency);
std::string_view GetClanLocation(int location);

constexpr bool isAtLeast(int job, ClanJob least) { return job >= LEADER && job <= least; }
constexpr bool mayAdmit(int job) { return isAtLeast(job, ELDER); }
constexpr bool maySendClanMail(int job) { return isAtLeast(job, ELDER); }
constexpr bool mayEditClan(int job) { return isAtLeast(job, CO_LEADER); }
constexpr bool manages(int job, int otherJob) { return job >= LEADER && job < otherJob; }  // promotes, demotes, kicks

// Why a clan can't have this name, in words for the player; empty when it can.
std::string_view faultOfClanName(std::string_view name);
constexpr std::string_view clanNameTooLong = "联盟名称过长";

bool hasRebuiltCastle(const Village& village);  // without one a player can't be in a clan
int castleHousing(const Village& village);
int housingOfTroop(int type, int level);  // of one unit; 0 for one that the tables lack
int priceOfRequest(int secondsToWait);    // gems, for asking for troops before the time is up
