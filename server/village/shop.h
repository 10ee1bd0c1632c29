#pragma once

#include "server/desk.h"

void serveShop(Desk& desk);
