#pragma once

#include <cstdint>
#include <map>

class Player;

constexpr std::int64_t noShield = -1;

// While a shield lasts, nobody raids the village.
struct Shields {
    std::int64_t shield_time = 0;      // the server's time at which it ends, or noShield
    std::map<int, int> shiele_buy_cd;  // seconds until one of this kind can be bought again

    static void each(auto& self, auto&& field) {
        field("shield_time", self.shield_time);
        field("shiele_buy_cd", self.shiele_buy_cd);
    }
};

int cooldownOf(const Shields& shields, int shieldKind);  // seconds

void add_shield_time(Player& player, std::int64_t seconds);
void resetShieldTime(Player& player);
int shieldSecondsLeft(const Player& player);  // -1 without one
void setShieleBuyCd(Player& player, int shieldKind);
void coolShields(Player& player, int seconds);
