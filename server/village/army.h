#pragma once

#include "server/session.h"

namespace server {

// Sends the true troops and queues. Needed when something other than training has changed the army: a fight, a
// donation.
void tellArmy(Session& session);

// The client reckons by itself which troops leave the barracks. Shortly after, it is told the truth, so that a second
// lost on the way doesn't add up. Not at once, or its troops would stand in the camp before they have walked there.
void confirmArmy(Session& session, std::int64_t before);  // since when time has passed

}  // namespace server
