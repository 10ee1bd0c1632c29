#pragma once

#include "player/player.h"

// The client books at once what the server decides later, and reckons by itself what time brings. Both sides come to
// the same unless changes have crossed on the line, or the client has stood still. Then it asks for the whole account
// and takes it over, as after a login. A server that doesn't send the account leaves everything as it is.

void compareWithServer(Player& player, int secondsPassed);  // every frame

// Call it when the server has refused what the client had done already and can't take back by itself.
void doubtAccount(Player& player);
