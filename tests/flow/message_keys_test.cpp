// Every request of the message table is served, and every reply and push is heard.
#include <gmock/gmock.h>

#include "devtools/tours/local_play.h"
#include "net/net_mgr.h"

TEST(MessageKeys, HaveBothOfTheirEnds) {
    LocalPlay play;
    ASSERT_TRUE(play.logIn());
    const Handlers& handlers = play.client.game->net->handlers;
    const auto isHeard = [&](std::string_view key) { return !handlers.handle(key, "\xff"); };  // that doesn't decode
    std::vector<std::string> loose;
    for (const MessageEntry& entry : msgTable()) {
        if (entry.fromClient() && !play.server.desk.serves(entry.key))
            loose.push_back(std::string(entry.key) + ": not served");
        const bool saysSomething = entry.form == MessageForm::Answered || entry.form == MessageForm::Push;
        if (saysSomething && !isHeard(entry.key)) loose.push_back(std::string(entry.key) + ": not heard");
    }
    EXPECT_THAT(loose, testing::UnorderedElementsAre(
                           // Known to other servers; the game has no use for them.
                           "client_error: not served", "role_social_open: not served",
                           "role_social_refresh_token: not served", "dungeon_chest: not served",
                           // Only those who have asked listen to the reply.
                           "role_profile: not heard", "hero_save_potential: not heard", "card_pvp_array: not heard",
                           "card_pvp_match: not heard", "card_pvp_shopbuy: not heard", "clan_search: not heard"));
}
