#pragma once

#include "server/desk.h"

// Equipment and the bag of items.
void serveEquipment(Desk& desk);
