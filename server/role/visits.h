#pragma once

#include "server/desk.h"

// Looking at the villages of others.
void serveVisits(Desk& desk);
