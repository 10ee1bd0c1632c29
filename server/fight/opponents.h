#pragma once

#include <functional>
#include <optional>

#include "server/world.h"

// Whom a player may attack, for raids and conquests alike.
namespace server {

// Empty when he may: the other one is away, unshielded, past the tutorial and not under attack.
std::optional<ErrorCode> whyNotAttack(World& world, const Account& attacker, const Account* defender);

// One of the few nearest in town hall and trophies whom he may attack, but not the one whom he is looking at. 0:
// nobody.
std::int64_t pickOpponent(Session& attacker, const std::function<bool(const Account&)>& suits = {});

// A search by id starts this wait anew, and costs a gem for each minute that was left of it.
Missing payDirectSearch(Session& session, const char* cooldown);

}  // namespace server
