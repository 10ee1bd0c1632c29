#pragma once

#include <array>
#include <utility>

#include "net/requests.h"
#include "player/player.h"

// The purses before a deed, to tell its request what the deed has cost or given.
class PursesBefore {
public:
    explicit PursesBefore(const Player& player) : player_(player) {
        for (Cost& purse : purses_) purse.amount = held(player, purse.type);
    }
    template <class Message>
    Request<Message>& spentOn(Request<Message>&& request) const {
        for (const Cost purse : purses_) request.hasSpent({purse.type, purse.amount - held(player_, purse.type)});
        return request;
    }

private:
    const Player& player_;
    std::array<Cost, 4> purses_{{{GOLD}, {WATER}, {OIL}, {GEM}}};
};

// Does a deed at once and asks the server to do the same. If the server refuses, `undo` takes back the change itself;
// what it has cost or given comes back by itself.
template <class Message>
Missing doAndAsk(Player& player, Message message, auto&& deed, auto&& undo) {
    const PursesBefore purses(player);
    if (const Missing missing = deed()) return missing;
    purses.spentOn(player.requests.request(std::move(message))).undo(std::forward<decltype(undo)>(undo));
    return {};
}
