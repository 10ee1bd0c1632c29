#pragma once

#include <vector>

#include "config/tables.h"
#include "messages/dungeon.h"

// What an expedition promises and what it has brought, in the order in which it is shown.

// Drops have no count, as chance decides it.
std::vector<p_goods> mainDropsOf(const ExpeditionRow& expedition);
std::vector<p_goods> rareDropsOf(const ExpeditionRow& expedition);  // without the main ones
std::vector<p_goods> firstPassAwardOf(const ExpeditionRow& expedition);
p_goods moneyOf(const ExpeditionRow& expedition, int runs);  // what so many victories surely bring

p_id_num moneyIn(const std::vector<p_id_num>& gain);            // no coins, if there is none
std::vector<p_goods> sweptItemsOf(const p_dungeon_gain& gain);  // each once, the rarest first
std::vector<p_goods> contentsOf(const p_dungeon_gain& chest);   // money, then items
