#pragma once

#include "messages/role.h"

class Player;

// The whole account, as the server sends it after the login. Then the other subjects (heroes, clan, friends ...) ask
// for theirs.
void recvPlayerInfo(Player& player, const s2c_role_info& info);
void recvWatchPlayerInfo(Player& player, const s2c_role_visit& visit);

void recvPlayerTimer(Player& player, const p_cooldown& cooldown);  // starts a cooldown anew
