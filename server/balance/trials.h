#pragma once

#include "server/world.h"

// What followed players can win with what they have on reaching a town hall, and what villages hold. Each prints a
// table.
namespace server::balance {

void showRaids(World& world);  // also in the middle of their stay
void showDefences(World& world);
void showTroops(World& world, int townHall);
void showExpeditions();

}  // namespace server::balance
