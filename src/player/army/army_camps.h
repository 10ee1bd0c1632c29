#pragma once

#include "player/player.h"

// Where the army stands: every troop belongs to a camp and walks there. The server only knows the army as a whole.

void initTroop(Player& player, const std::vector<p_troop_info>& troops);       // of the login data
void resetTroopList(Player& player, const std::vector<p_troop_info>& troops);  // as the server counts them
void allocSoldierToArmyCamp(Player& player, int type, int count, int fromServerId = 0);
void removeSoldierFromArmyCamp(Player& player, int type, int count, bool donated);

// Into and out of the army. False when there is no room, or none of the type.
bool addSoldier(Player& player, int type, int count, int fromServerId = 0);
bool removeSoldier(Player& player, int type, int count, bool donated = false);

// Dismisses troops for good.
void send_remove_troop(Player& player, int type, int count);
void send_remove_clan_troop(Player& player, const p_troop_info& troop);  // out of the clan castle
