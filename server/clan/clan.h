#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "server/store/account.h"

namespace server {

enum ClanJob { LEADER = 1, CO_LEADER, ELDER, MEMBER };
enum JoinType { ANYONE = 1, ON_APPROVAL, NOBODY };

struct ClanMember {
    int job = MEMBER;
    std::int64_t since = 0;

    static void each(auto& self, auto&& field) {
        field("job", self.job);
        field("since", self.since);
    }
};

// Names, levels and trophies of the members stand in their accounts.
struct Clan {
    static constexpr const char* savedAs = "clan";

    std::int64_t id = 0;
    std::string name, announce;
    int flag = 1;      // row of the clan flags
    int location = 0;  // row of the clan locations
    int joinType = ANYONE;
    int requiredTrophies = 0;
    int warFrequency = 1;                        // as "war_freq" counts
    std::map<std::int64_t, ClanMember> members;  // by role id

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("name", self.name);
        field("announce", self.announce);
        field("flag", self.flag);
        field("location", self.location);
        field("joinType", self.joinType);
        field("requiredTrophies", self.requiredTrophies);
        field("warFrequency", self.warFrequency);
        field("members", self.members);
    }
};

// The clan lists its members and each account names its clan: this keeps both in step.
inline void enrol(Clan& clan, Account& account, ClanJob job, std::int64_t now) {
    clan.members[account.id] = {job, now};
    account.clan = p_clan_brief{clan.id, clan.name, clan.flag};
}

}  // namespace server
