#pragma once

#include <span>

#include "server/session.h"

namespace server {

// Hands out an award. Item ids 1 to 9 are money, experience and the like, 4000 to 6000 equipment, all others items.
void grant(Account& account, const p_goods& goods);
void grant(Account& account, std::span<const p_goods> goods);
void gainExperience(Account& account, int amount);
bool canBeGranted(int item);

enum BroadcastType { WHEEL_WIN = 2, STRENGTHENED, EVOLVED };

// A line in everybody's ticker: what this player has won, by item and count, or by item alone.
void tellEverybody(Session& session, BroadcastType type, int item, int count = 1);

}  // namespace server
