#pragma once

#include "core/random.h"
#include "messages/dungeon.h"
#include "server/store/account.h"

namespace server {

// Each adds what a row of reward.csv gives to `gain`, in which every id stands once.
void drawReward(p_dungeon_gain& gain, int reward, Random& random);
void addWholeReward(p_dungeon_gain& gain, int reward);  // whatever its chances: a chest gives what it shows

// Money and items for the account, experience for the heroes that it names.
void grant(Account& account, const p_dungeon_gain& gain);

}  // namespace server
