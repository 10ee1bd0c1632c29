#pragma once

#include "server/clan/clan.h"

namespace server {

// Gives the line its channel, time and clan, keeps it in the clan's log, and pushes it to the members who are here.
void postToClan(World& world, const Clan& clan, s2c_chat_msg line);
void forgetClanChat(World& world, std::int64_t clanId);  // of a clan that is no more

}  // namespace server
