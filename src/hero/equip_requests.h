#pragma once

#include <cstdint>

#include "common/missing.h"

class Handlers;
class Player;

// What the player asks of his equipment, and how the bag is kept. As with heroes, nothing changes before the server has
// answered.
Missing request_equip_load(Player& player, std::int64_t hero, std::int64_t piece);
void request_equip_unload(Player& player, std::int64_t hero, std::int64_t piece);
Missing request_equip_promote(Player& player, std::int64_t piece, bool surely);  // `surely`: more gold, no failure
Missing request_equip_strengthen(Player& player, std::int64_t piece);

void registerEquipHandlers(Handlers& handlers, Player& player);
