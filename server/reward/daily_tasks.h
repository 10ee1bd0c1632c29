/*
 * Declares the function that registers the daily tasks' handlers at the desk.
 */
#pragma once

#include "server/desk.h"

void serveDailyTasks(Desk& desk);
