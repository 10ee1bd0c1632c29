#pragma once

#include "battle/battle.h"
#include "server/store/account.h"

// An account as one side of a fight, and what the fight then does to it.
namespace server {

p_role_battle_info attackerSide(const Account& account);
bool hasArmy(const Account& account);  // anything that he could deploy

// Leaves so much of the troops and of the heroes.
void keepPart(p_role_battle_info& army, int percent);

enum class Offers { Nothing, Loot };
p_role_battle_info defenderSide(const Account& account, Offers offers = Offers::Nothing);

// Takes these out of the clan castle, as far as they are still in it.
void takeClanTroops(Account& account, const std::vector<p_troop_info>& troops);

// The defender loses the loot, the ammunition and the castle troops; his traps are sprung and tombstones stay.
void ravage(Account& defender, const Battle& battle);

}  // namespace server
