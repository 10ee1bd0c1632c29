#pragma once

#include "player/battle_record.h"
#include "server/store/account.h"

namespace server {

// A hero who comes back hurt is marked as hurt until he has rested. Nothing depends on the mark: he attacks and guards
// his hall at full life meanwhile.
void restHeroes(Account& account, const BattleRecord& army, const std::vector<p_hero_life>& lives, std::int64_t now);

}  // namespace server
