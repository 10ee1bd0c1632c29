#pragma once

#include "server/desk.h"

// The player's name and how far the tutorial has led.
void serveIdentity(Desk& desk);
