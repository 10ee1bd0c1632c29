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

// Empty when the attack is allowed: the defender is no clan mate, away, not waiting for his login, unshielded, no
// beginner and not under attack.
std::optional<ErrorCode> whyNotAttack(World& world, const Account& attacker, const Account* defender);

// One of the few players nearest in town hall and trophies whom the attacker may attack, but not the one whom he is
// looking at. 0: nobody.
std::int64_t pickOpponent(Session& attacker, const std::function<bool(const Account&)>& suits = {});

// For a search by id. It pays a gem for each minute that is left of the wait named `cooldown`, and starts that wait
// anew.
Missing payDirectSearch(Session& session, const char* cooldown);

}  // namespace server
