#pragma once

#include <cstdint>

#include "engine/layout/bind.h"
#include "player/social/mail.h"

class Game;

// What the rows of the mailbox show. Each gives the row's widgets, so that the window can wire the buttons.
Bind showMail(Game& game, Widget& row, const p_mail& mail);
Bind showBattleLog(Game& game, Widget& row, const ListedLog& listed, BattleLogType type);
