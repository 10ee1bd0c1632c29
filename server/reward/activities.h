/*
 * Declares the function that registers the activities' handlers at the desk.
 */
#pragma once

#include "server/desk.h"

void serveActivities(Desk& desk);
