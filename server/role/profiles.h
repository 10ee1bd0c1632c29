#pragma once

#include "server/desk.h"

// What players may know of one another.
void serveProfiles(Desk& desk);
