#pragma once

#include "server/session.h"

namespace server {

// Brings a village up to a moment: mines produce, jobs end, troops come out. A player who is here hears of it.
void letVillageWork(Session& session, std::int64_t now);

}  // namespace server
