#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "messages/clan.h"

class Handlers;
class Player;

// The troops that clan mates ask of each other and give.

struct ArmyList {
    std::map<int, std::map<int, int>> armylist;  // units by type and level
    int count = 0;                               // their housing
    int rawcount = 0;                            // their number

    void addArmy(int type, int number, int level);
    int getArmyCount(int type) const;
};

// A clan mate's request for troops.
struct PlayerDonateData {
    int armyRequest = 0, armyCurrent = 0;  // housing: asked for, and filled
    ArmyList inArmy;                       // all that he has received
    ArmyList myArmy;                       // what the player has given since he asked

    int room() const { return armyRequest - armyCurrent; }
};

struct GuildDonateData {
    std::map<std::int64_t, PlayerDonateData> playerDonateData;  // by role id
};

const PlayerDonateData& getPlayerDonateInfo(const Player& player, std::int64_t roleId);  // all 0 if he hasn't asked
void resetDonations(Player& player, const std::vector<s2c_clan_request_troops>& open);   // as the clan's log lists them

// Why the player can't give this clan mate a troop of this type.
enum class NoDonation { None, RequestFilled, LimitReached, NoneInCamp, TooLarge };
NoDonation whyNoDonation(const Player& player, std::int64_t roleId, int troopType);

void donateTroop(Player& player, std::int64_t roleId, int troopType);  // it leaves its camp when the server says so
void requestTroops(Player& player, std::string text, bool skipsCooldown);

// Events, raised when the clan mate's record above has changed already.
struct TroopsRequested {
    s2c_clan_request_troops request;
};
struct TroopsDonated {
    std::int64_t receiver = 0;
    p_donated_troop troop;
    bool filled = false;  // the request wants no more
};

void registerDonationHandlers(Handlers& handlers, Player& player);
