#pragma once

#include <cstdint>
#include <span>

#include "messages/cardpvp.h"
#include "player/card/card_formation.h"

class Player;

// The client's side of the card arena. A change of the team raises Topic::Cards.
struct Arena {
    int honourValue = 0, pvpLevel = 0;
    int pvpTimes = 0, pvpBuyTimes = 0;  // attempts left and bought today
    static void each(auto& self, auto&& field) {
        field("honourValue", self.honourValue);
        field("pvpLevel", self.pvpLevel);
        field("pvpTimes", self.pvpTimes);
        field("pvpBuyTimes", self.pvpBuyTimes);
    }

    CardFormation team;  // the server keeps it; every change is sent whole
    int changes = 0;     // by the player; a team that was asked for before the last one is out of date
};

void requestArenaTeam(Player& player);
void callbackSelecteAttackHero(Player& player, std::span<const std::int64_t> heroes);  // the first six
bool swapArenaSlots(Player& player, int posA, int posB);

// The server names honour and arena level at the login, honour also with a shop's goods. Otherwise the client counts.
void addHonour(Player& player, int amount);
void bookArenaFight(Player& player, const s2c_card_pvp_battle& battle);
