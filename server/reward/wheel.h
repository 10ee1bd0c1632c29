/*
 * Declares the function that registers the wheel's handler on a Desk.
 */
#pragma once

#include "server/desk.h"

void serveWheel(Desk& desk);
