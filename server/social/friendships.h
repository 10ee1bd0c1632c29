/*
 * Keeps each player's friend list and his gifts of the day as a part of his account, with two
 * helpers for reading the list.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "server/world.h"

namespace server {

// Adding puts two players on each other's list; removing changes only one's own.
struct Friendships {
    static constexpr const char* savedAs = "friendships";

    std::vector<std::int64_t> friends;
    std::vector<std::int64_t> giftedToday;
    int giftsReceivedToday = 0;

    static void each(auto& self, auto&& field) {
        field("friends", self.friends);
        field("giftedToday", self.giftedToday);
        field("giftsReceivedToday", self.giftsReceivedToday);
    }
};

// Returns a copy, so a caller can walk through it while the real list changes. An unknown id gives
// an empty list.
inline std::vector<std::int64_t> friendsOf(World& world, std::int64_t roleId) {
    const Account* account = world.accounts.find(roleId);
    return account ? account->of<Friendships>().friends : std::vector<std::int64_t>{};
}

// Looks in one direction only; whoever needs a mutual friendship has to ask for both accounts.
inline bool listsAsFriend(const Account& account, std::int64_t other) {
    return std::ranges::count(account.of<Friendships>().friends, other) > 0;
}

}  // namespace server
