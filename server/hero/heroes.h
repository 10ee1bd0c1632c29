#pragma once

#include "server/desk.h"

// The growth of heroes, their halls and their health.
void serveHeroes(Desk& desk);
