#pragma once

#include "server/world.h"

// What followed players can win with what they have on reaching a town hall. Each prints a table.
namespace server::balance {

void showRaids(World& world);
void showTroops(World& world, int townHall);
void showExpeditions();

}  // namespace server::balance
