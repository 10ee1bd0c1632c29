#pragma once

#include "server/desk.h"

// Buildings, their jobs and what they make; also lets the time of a village pass.
void serveBuildings(Desk& desk);
