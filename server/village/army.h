#pragma once

#include "server/session.h"

namespace server {

// The true troops and queues. To be sent when something other than training has changed the army: a fight, a donation.
void tellArmy(Session& session);

// The client reckons by itself who leaves the barracks. Shortly after, it is told the truth, so that a second lost on
// the way doesn't grow; not at once, or its troops would stand in the camp before they have walked there.
void confirmArmy(Session& session, std::int64_t before);  // since when time has passed

}  // namespace server
