#pragma once

#include "player/player.h"

// Where the army stands: every troop belongs to a camp and walks there. The server only knows the army as a whole.

void initTroop(Player& player, const std::vector<p_troop_info>& troops);       // as the login data name it
void resetTroopList(Player& player, const std::vector<p_troop_info>& troops);  // as the server has counted it
void allocSoldierToArmyCamp(Player& player, int type, int count, int fromServerId = 0);
void removeSoldierFromArmyCamp(Player& player, int type, int count, bool donated);

void addSoldier(Player& player, int type, int count);  // however full the camps are
// False when the army has none of the type.
bool removeSoldier(Player& player, int type, int count, bool donated = false);

// Dismisses troops for good.
void send_remove_troop(Player& player, int type, int count);
void send_remove_clan_troop(Player& player, const p_troop_info& troop);  // out of the clan castle
