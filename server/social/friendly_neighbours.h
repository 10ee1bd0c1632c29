#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "server/world.h"

// How the neighbours keep a player company who has nobody else.
namespace server {

bool isListening(World& world, std::int64_t roleId);  // a player who is here, or a neighbour
std::string stockLine(World& world);                  // a neighbour's answer to whatever he was told

// A neighbour helps the asker soon. If one of these players is here, who could do it instead, he gets two minutes
// first.
void helpUnlessPlayersDo(World& world, std::int64_t asker, const std::vector<std::int64_t>& players,
                         std::function<void(World&)> help);

void letAFriendNeedRescue(World& world, std::int64_t player);  // soon, unless one does already
void neighboursTryRescue(World& world, std::int64_t vassal);   // the strongest among his friends

}  // namespace server
