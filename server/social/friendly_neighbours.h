#pragma once

#include <cstdint>
#include <string>

#include "server/world.h"

// How the neighbours keep a player company who has nobody else.
namespace server {

bool isListening(World& world, std::int64_t roleId);  // a player who is here, or a neighbour
std::string stockLine(World& world);                  // a neighbour's answer to whatever he was told

void letAFriendNeedRescue(World& world, std::int64_t player);  // soon, unless one does already
void neighboursTryRescue(World& world, std::int64_t vassal);   // the strongest among his friends

}  // namespace server
