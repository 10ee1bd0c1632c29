#pragma once

#include "player/battle_record.h"
#include "server/store/account.h"

namespace server {

// A hero who comes back hurt rests for a while and isn't seen on his hall. He still fights, and always at full life.
void restHeroes(Account& account, const BattleRecord& army, const std::vector<p_hero_life>& lives, std::int64_t now);

}  // namespace server
