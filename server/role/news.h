#pragma once

#include "server/desk.h"

enum BroadcastType { WHEEL_WIN = 2, STRENGTHENED, EVOLVED };

// A line in everybody's ticker: what this player has achieved, by item and count, or by item alone.
void tellEverybody(Session& session, BroadcastType type, int item, int count = 1);
