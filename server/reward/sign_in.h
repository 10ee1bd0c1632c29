/*
 * Declares the function that registers the sign-in handlers on a Desk.
 */
#pragma once

#include "server/desk.h"

void serveSignIn(Desk& desk);
