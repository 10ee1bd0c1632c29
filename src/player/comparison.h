#pragma once

#include "player/player.h"

// The client books at once what the server decides later, and reckons by itself what time brings. Both come to the same
// unless changes have met each other on their way, or seconds were lost. Then the client asks for the whole account and
// takes it over, as after a login. A server that doesn't send it leaves everything as it is.

void compareWithServer(Player& player, int secondsPassed);  // every frame
