#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "guild/clan_rules.h"
#include "messages/clan.h"
#include "server/world.h"

namespace server {

struct ClanMember {
    int job = MEMBER;
    std::int64_t since = 0;
    int donated = 0, received = 0;  // housing
    int rankAtMidnight = 0;         // 0: joined later

    static void each(auto& self, auto&& field) {
        field("job", self.job);
        field("since", self.since);
        field("donated", self.donated);
        field("received", self.received);
        field("rankAtMidnight", self.rankAtMidnight);
    }
};

struct Application {
    std::string text;
    std::int64_t time = 0;

    static void each(auto& self, auto&& field) {
        field("text", self.text);
        field("time", self.time);
    }
};

// A clan. Names, levels and trophies of its members stand in their accounts.
struct Clan {
    static constexpr const char* savedAs = "clan";

    std::int64_t id = 0;
    std::string name, announce;
    int flag = 1;      // row of the clan flags
    int location = 0;  // row of the clan locations
    int joinType = ANYONE;
    int requiredTrophies = 0;
    int warFrequency = warFrequencyNotSet;
    int warWins = 0;
    std::int64_t battleId = 0, battleStartTime = 0;  // of the war that goes on

    // By role id.
    std::map<std::int64_t, ClanMember> members;
    std::map<std::int64_t, Application> applications;
    std::map<std::int64_t, s2c_clan_request_troops> troopRequests;  // those that still have room

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("name", self.name);
        field("announce", self.announce);
        field("flag", self.flag);
        field("location", self.location);
        field("joinType", self.joinType);
        field("requiredTrophies", self.requiredTrophies);
        field("warFrequency", self.warFrequency);
        field("warWins", self.warWins);
        field("battleId", self.battleId);
        field("battleStartTime", self.battleStartTime);
        field("members", self.members);
        field("applications", self.applications);
        field("troopRequests", self.troopRequests);
    }
};

// Null for a player without a clan.
const Clan* clanOf(World& world, const Account& account);
Clan* changeClanOf(World& world, const Account& account);
bool areClanMates(const Account& one, const Account& other);
int jobOf(const Clan& clan, std::int64_t roleId);  // NO_JOB for a stranger
// The leader. Without one: the highest player, or else the highest neighbour; among equals, whoever came first.
std::int64_t highestOf(const Clan& clan);
bool hasPlayers(const Clan& clan);  // or neighbours only

// The clan lists its members and each account names its clan: these keep both in step, and tell nobody.
void enrol(Clan& clan, Account& account, ClanJob job, std::int64_t now);
void strikeOff(Clan& clan, Account& account);
void withdrawApplications(World& world, std::int64_t roleId);  // of a player who has found his clan

p_clan_info infoOf(World& world, const Clan& clan);
std::vector<p_clan_member> membersOf(World& world, const Clan& clan);  // by trophies, the most first
s2c_clan_basic_info recordOf(World& world, const Clan& clan);

template <class M>
void pushToClan(World& world, const Clan& clan, const M& message) {
    for (const auto& [id, member] : clan.members) world.push(id, message);
}

// A line of the clan's chat that is about this player, or by him; `op` is one of the design's chat types.
s2c_chat_msg clanLine(const Clan& clan, int op, const Account& about, std::string actorName = {});

void putIntoCastle(std::vector<p_troop_info>& castle, const p_donated_troop& troop);
int leftToGive(const s2c_clan_request_troops& request, std::int64_t donor);  // units, until his limit

// Empty when the player may join or apply.
std::optional<ErrorCode> whyNotAdmitted(const Clan& clan, const Account& account);

}  // namespace server
