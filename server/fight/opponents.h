#pragma once

#include <functional>
#include <optional>

#include "server/world.h"

// Whom a player may attack, for raids and conquests alike.
namespace server {

// Nobody attacks a player before the tutorial has led him into his own first raid.
struct FirstRaid {
    static constexpr const char* savedAs = "firstRaid";
    bool isOver = false;
    static void each(auto& self, auto&& field) { field("isOver", self.isOver); }
};

// Empty when he may: the other one is away, unshielded, no beginner and not under attack.
std::optional<ErrorCode> whyNotAttack(World& world, const Account& attacker, const Account* defender);

// One of the few nearest in town hall and trophies whom he may attack, but not the one whom he is looking at. 0:
// nobody.
std::int64_t pickOpponent(Session& attacker, const std::function<bool(const Account&)>& suits = {});

// A search by id starts this wait anew, and costs a gem for each minute that was left of it.
Missing payDirectSearch(Session& session, const char* cooldown);

}  // namespace server
