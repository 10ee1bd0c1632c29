#include "player/social/chat.h"

#include "guild/clan_requests.h"
#include "guild/donations.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"

void load_chat_logs(Player& player) { player.requests.request(c2s_clan_chat_log{}); }

void registerChatHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_chat_msg>([&](const auto& line) { chat_msg_about_clan(player, line); });
    handlers.on<s2c_clan_chat_log>([&](const auto& log) { resetDonations(player, log.request_infos); });
}
