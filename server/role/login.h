#pragma once

#include <string>

#include "server/desk.h"

// Connecting, logging in and out, and what the client gets unasked when it is in. A desktop client must know the sign.
void serveLogin(Desk& desk, const std::string& sign);
