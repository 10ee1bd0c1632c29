#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "guild/war/war_record.h"
#include "server/clan/clan.h"

namespace server {

// One of the two clans of a war, as it was when they were matched. Who leaves the clan stays on its roster.
struct WarParty {
    p_clan_brief clan;
    std::vector<p_war_member> roster;              // by place on the map, the strongest first
    std::map<std::int64_t, p_war_castle> castles;  // by owner, one for each on the roster

    const p_war_member* member(std::int64_t roleId) const;

    static void each(auto& self, auto&& field) {
        field("clan", self.clan);
        field("roster", self.roster);
        field("castles", self.castles);
    }
};

struct PlannedAttack {  // of a neighbour
    std::int64_t attacker = 0;
    int place = 0;   // of the base that he plans to attack
    int second = 0;  // of the battle day

    static void each(auto& self, auto&& field) {
        field("attacker", self.attacker);
        field("place", self.place);
        field("second", self.second);
    }
};

// A war between two clans. It is kept as long as the log of one of them lists it.
struct War {
    static constexpr const char* savedAs = "war";

    std::int64_t id = 0;
    std::int64_t matchedAt = 0;
    int state = statePrepare;
    WarParty first, second;
    std::vector<p_war_event> events;  // the id of each is its recording
    std::vector<PlannedAttack> plan;  // still to come, the next one first

    bool isOf(std::int64_t clanId) const { return first.clan.clan_id == clanId || second.clan.clan_id == clanId; }
    const WarParty& partyOf(std::int64_t clanId) const { return first.clan.clan_id == clanId ? first : second; }
    const WarParty& enemyOf(std::int64_t clanId) const { return first.clan.clan_id == clanId ? second : first; }
    const WarParty* partyWith(std::int64_t roleId) const;  // null: on neither roster

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("matchedAt", self.matchedAt);
        field("state", self.state);
        field("first", self.first);
        field("second", self.second);
        field("events", self.events);
        field("plan", self.plan);
    }
};

// What a clan has to do with wars. A clan that has never searched or been chosen has no such record.
struct ClanWars {
    static constexpr const char* savedAs = "clanWars";

    std::int64_t id = 0;       // the clan's
    std::int64_t current = 0;  // the war that goes on, or has ended with no search since
    std::optional<std::int64_t> searchingSince;
    bool searchFailed = false;
    std::vector<std::int64_t> past;  // the oldest first

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("current", self.current);
        field("searchingSince", self.searchingSince);
        field("searchFailed", self.searchFailed);
        field("past", self.past);
    }
};

ClanWars& changeWarsOf(World& world, std::int64_t clanId);
const War* currentWarOf(World& world, std::int64_t clanId);  // null: none
bool isAtWar(World& world, std::int64_t clanId);
const War* warFoughtBy(World& world, const Account& account);  // his clan's current war, if he fights for it

Account atWarBase(Account account);  // with its buildings where a war shows them

int warSizeOf(const Clan& clan);  // how many it can enter; 0: too few
s2c_clan_war_state warStateOf(World& world, const Clan& clan);
void tellWarState(World& world, std::int64_t clanId);
s2c_clan_war_info warInfoOf(World& world, const Clan& clan, std::int64_t roleId);
void tellWarMap(Session& session, const War& war, std::int64_t clanId);  // rosters, attacks and the own castles

// The record that this clan's clients build, so that stars and rewards are counted by their rules.
QorGuildWarData seenBy(const War& war, std::int64_t clanId);

template <class M>
void pushToParty(World& world, const WarParty& party, const M& message) {
    if (const Clan* clan = world.records<Clan>().find(party.clan.clan_id)) pushToClan(world, *clan, message);
}

// search.cpp
void startWarSearch(Session& session, const c2s_clan_deal& request);
void stopWarSearch(Session& session, const c2s_clan_deal& request);
void endWarSearch(World& world, std::int64_t clanId);  // against neighbours, or as failed

// castles.cpp
void askForWarTroops(Session& session, const c2s_clan_request_troops& request);
void giveWarTroops(Session& session, const c2s_clan_donate_troops& request);

// attacks.cpp
std::vector<PlannedAttack> planNeighboursAttacks(Random& random, const War& war);
void letNeighboursAttack(World& world, std::int64_t warId);  // all whose time has come
void breakOffAttacks(World& world, std::int64_t warId);

}  // namespace server
