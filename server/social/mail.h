#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "server/world.h"

// Any feature may write to a player, whether he is here or away. Neighbours read no mail and get none.
namespace server {

// The player takes the goods out of the mail, once, and then the mail is gone.
void sendSystemMail(World& world, std::int64_t roleId, std::string title, std::string text,
                    const std::vector<p_goods>& goods = {});

// A mail under the sender's name and clan. The caller has checked that he may write, and has tidied the text.
void sendPlayerMail(World& world, std::int64_t roleId, const Account& sender, std::string text);

}  // namespace server
