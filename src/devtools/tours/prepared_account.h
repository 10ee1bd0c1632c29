#pragma once

#include <functional>
#include <optional>
#include <string>

#include "server/store/account.h"

// An account that stands on the server before a tour or a test logs in: {.townHall = 6, .army = true, .gems = 900}.
struct PreparedAccount {
    int townHall = 0;     // everything that it allows stands; 0: the village that a new player gets
    bool army = false;    // full camps, and troops in the clan castle
    bool spells = false;  // a full factory
    bool heroes = false;  // one of each kind; the first ones guard the halls
    std::optional<int> gems;
    std::string name;                            // empty: as the server names a new player
    std::function<void(server::Account&)> then;  // whatever else a test needs
};

// Turns a new account into the wanted one, past the tutorial.
void prepare(server::Account& account, const PreparedAccount& wanted);
