#pragma once

#include "core/io/files.h"
#include "server/desk.h"

namespace server {

// Signs every feature up at the desk.
void registerServices(Desk& desk, const Files& files);

}  // namespace server
