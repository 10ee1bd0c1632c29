#pragma once

#include "core/io/files.h"
#include "server/desk.h"

// The codes stand in res/config/gift_codes.txt of the server's folder: a line each, "CODE item count item count ...".
void serveGiftCodes(Desk& desk, const Files& files);
