#include "server/social/clan_chat.h"

#include <utility>
#include <vector>

namespace server {
namespace {

constexpr int clanChannel = 2;

struct ClanChat {
    static constexpr const char* savedAs = "clan_chat";

    std::int64_t id = 0;              // the clan's
    std::vector<s2c_chat_msg> lines;  // the oldest first

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("lines", self.lines);
    }
};

void tellLog(Session& session, const c2s_clan_chat_log& request) {
    s2c_clan_chat_log log;
    if (const Clan* clan = clanOf(session.world, *session.account)) {
        if (const ClanChat* chat = session.world.records<ClanChat>().find(clan->id))
            for (const s2c_chat_msg& line : chat->lines)
                if (line.op_time > request.last_msg_timestamp) log.chat_logs.push_back(line);
        for (const auto& [id, open] : clan->troopRequests) log.request_infos.push_back(open);
    }
    session.reply(log);
}

}  // namespace

void postToClan(World& world, const Clan& clan, s2c_chat_msg line) {
    line.channel = clanChannel;
    line.op_time = world.now();
    line.clan_id = clan.id;
    pushToClan(world, clan, line);

    auto chats = world.records<ClanChat>();
    ClanChat* chat = chats.change(clan.id);
    if (!chat) chat = &chats.put({.id = clan.id});
    chat->lines.push_back(std::move(line));
    if (chat->lines.size() > keptClanChatLines) chat->lines.erase(chat->lines.begin());
}

void forgetClanChat(World& world, std::int64_t clanId) { world.records<ClanChat>().erase(clanId); }

void serveClanChat(Desk& desk) { desk.on<c2s_clan_chat_log>(tellLog); }

}  // namespace server
