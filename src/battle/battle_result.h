#pragma once

#include <optional>

#include "battle/battle.h"
#include "messages/dungeon.h"
#include "messages/fight.h"

// What the server hears of a fight: each entry of the log, each time that stars are won, and its end.
// `key` names the fight, if the server has named it.
c2s_fight_op fightOp(const Operation& operation, std::optional<std::int64_t> key = {});
c2s_sync_fight_scence synBattleInfo(Battle& battle, std::int64_t key);
c2s_fight_result fightResult(Battle& battle, std::int64_t key);

// An expedition tells neither times nor skills.
std::optional<c2s_dungeon_fight_op> dungeonFightOp(const Operation& operation, std::optional<std::int64_t> key = {});
c2s_dungeon_fight_result dungeonFightResult(const Battle& battle, std::optional<std::int64_t> key = {});

std::vector<p_hero_life> attackingHeroes(const Battle& battle);  // those that were sent into it
std::vector<p_hero_life> defendingHeroes(const Battle& battle);
