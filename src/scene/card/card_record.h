#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "messages/dungeon.h"

// The rounds of a record as they are played: every side is 1 or 2, every slot 1 to 6, no amount is below 0.

struct CardTarget {
    int camp = 0, pos = 0;
    int amount = 0;  // healing on the actor's own side, damage on the other; 0 missed
};

struct CardAction {
    enum Kind { Melee = 1, Projectile, InPlace };
    int camp = 0, pos = 0;
    int skillId = 0;
    Kind kind = InPlace;
    std::vector<CardTarget> targets;

    bool heals() const;
};

using CardRound = std::deque<CardAction>;

std::deque<CardRound> decodeRounds(const std::vector<p_card_round>& rounds);
std::int64_t damageDealt(const std::deque<CardRound>& rounds, int camp);
