#pragma once

#include "core/io/files.h"
#include "server/desk.h"

// Every subject that the server serves after the login. A new one is added here.
void registerServices(Desk& desk, const Files& files);
