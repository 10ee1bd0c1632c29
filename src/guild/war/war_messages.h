#pragma once

#include <cstdint>
#include <string>

#include "core/connection.h"
#include "guild/war/war_record.h"

class Handlers;
class Player;
class Settings;

// What the player asks about his clan's wars, and how its answers and news change their records.

const QorGuildWarData* GetClanWarData(const Player& player, std::int64_t battleId);
const QorGuildWarData* GetCurClanWarData(const Player& player);

// Nothing changes before the server has answered.
void request_clan_war_info(Player& player);
void request_clan_war_log(Player& player);
void request_clan_war_search_operate(Player& player, bool start);
void request_clan_war_map(Player& player, std::int64_t battleId);   // rosters, attacks and castles follow
void requestMissingRosters(Player& player, std::int64_t battleId);  // the map, unless it is known
void requestWarTroops(Player& player, std::string text);
void donateWarTroop(Player& player, std::int64_t receiver, int troopType);  // one unit
void kickWarTroop(Player& player, int troopType, int level);                // out of the own war castle

enum TblClanWarDataUpdateType {
    typeSimpleData = 1,           // battleID, warState
    typeWarState,                 // battleID, warState
    typeMemberData,               // battleID
    typeWarEventData,             // battleID
    typeDonateData,               // battleID
    typeUpdateDonateData,         // roleID
    typeUpdateWarEventData,       // battleID, defender_id
    typeUpdateWarAttackData = 9,  // battleID, fight
    typeCancelWarAttackData,      // battleID, fight
};

// Raised after every change of a war, and then Topic::ClanWar.
struct ClanWarDataChanged {
    TblClanWarDataUpdateType eventType = typeSimpleData;
    std::int64_t battleID = 0;
    int warState = stateIdle;
    std::int64_t roleID = 0;  // whose war castle
    std::int64_t defender_id = 0;
    s2c_clan_war_fight_start fight = {};
};

// The mark on the village's war button: player.of<ClanWarBadge>(). A change comes with Topic::ClanWar.
struct ClanWarBadge {
    std::string text;  // "!" or the attacks left; empty: no mark
};
void set_btnStatus_ClanWar(Player& player, std::string text);

void forgetClansWars(Player& player);  // the player has left his clan

// The device remembers the newest past war, so that each marks the war button only once.
[[nodiscard]] Connection rememberWarTimes(Player& player, Settings& settings);

void receive_clan_war_state(Player& player, const s2c_clan_war_state& push);
void receive_clan_war_map(Player& player, const s2c_clan_war_map& reply);
void receive_clan_war_event_info(Player& player, const s2c_clan_war_event_info& push);
void receive_clan_war_donate_troop_info(Player& player, const s2c_clan_war_donate_troop_info& push);
void receive_clan_war_update_donate(Player& player, const s2c_clan_update_donate& push);

void registerClanWarHandlers(Handlers& handlers, Player& player);
