#pragma once

#include "battle/battle.h"
#include "messages/fight.h"

// What the server hears of a fight: while it runs, each time that stars are won, and at its end.
c2s_sync_fight_scence synBattleInfo(Battle& battle, std::int64_t key);
c2s_fight_result fightResult(Battle& battle, std::int64_t key);

std::vector<p_hero_life> attackingHeroes(const Battle& battle);  // those that were sent into it
std::vector<p_hero_life> defendingHeroes(const Battle& battle);
