/*
 * Declares the function that registers the main missions' handlers at the desk.
 */
#pragma once

#include "server/desk.h"

void serveMissions(Desk& desk);
