#pragma once

#include "messages/dungeon.h"
#include "server/session.h"

namespace server {

// "dungeon_enter" and "dungeon_exit" serve expeditions too, which hand on what isn't theirs.
void enterCardDungeon(Session& session, const c2s_dungeon_enter& request);
void leaveCardDungeon(Session& session);

void keepCardResult(Account& account, const s2c_dungeon_result& result);  // until the client asks for it

}  // namespace server
