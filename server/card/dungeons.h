#pragma once

#include "messages/dungeon.h"
#include "server/session.h"

namespace server {

// Expeditions use "dungeon_enter" and "dungeon_exit", too. They serve both, and hand card dungeons on to these.
void enterCardDungeon(Session& session, const c2s_dungeon_enter& request);
void leaveCardDungeon(Session& session);

void keepCardResult(Account& account, const s2c_dungeon_result& result);  // until the client asks for it

}  // namespace server
