#pragma once

#include <array>
#include <utility>

#include "net/requests.h"
#include "player/player.h"

// Does a deed at once and asks the server to do the same. Refused, it is taken back: `undo` the change itself, and with
// it whatever the deed has cost or given.
template <class Message>
Missing doAndAsk(Player& player, Message message, auto&& deed, auto&& undo) {
    constexpr std::array purses{GOLD, WATER, OIL, GEM};
    std::array<int, purses.size()> before;
    for (std::size_t i = 0; i < purses.size(); ++i) before[i] = held(player, purses[i]);
    if (const Missing missing = deed()) return missing;

    auto request = player.requests.request(std::move(message));
    for (std::size_t i = 0; i < purses.size(); ++i) request.hasSpent({purses[i], before[i] - held(player, purses[i])});
    request.undo(std::forward<decltype(undo)>(undo));
    return {};
}
