#include "server/social/clan_chat.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "config/design_config.h"
#include "player/social/chat.h"
#include "server/fight/recordings.h"

namespace server {
namespace {

struct ClanChat {
    static constexpr const char* savedAs = "clan_chat";

    std::int64_t id = 0;              // the clan's
    std::vector<s2c_chat_msg> lines;  // the oldest first
    // A client asks for what is newer than its newest line. So that it misses none, a line is never dated to a second
    // of which the log has already been told.
    std::int64_t toldUpTo = 0;

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("lines", self.lines);
        field("toldUpTo", self.toldUpTo);
    }
};

void release(World& world, const s2c_chat_msg& line) {
    if (line.vedio) releaseRecording(world, line.vedio->vedio_log_id);
}

bool isClosedApplication(const Clan& clan, const s2c_chat_msg& line) {
    return line.op == g_DesignConfig.chat_type_guildapply && !clan.applications.contains(line.role_id);
}

// About members and applicants, in the game's own words.
bool isNews(const s2c_chat_msg& line) { return isClanEvent(line.op) || line.op == g_DesignConfig.chat_type_guildapply; }

void tellLog(Session& session, const c2s_clan_chat_log& request) {
    s2c_clan_chat_log log;
    const Clan* clan = clanOf(session.world, *session.account);
    if (!clan) return session.reply(log);
    ClanChat* chat = session.world.records<ClanChat>().change(clan->id);
    if (chat && !chat->lines.empty()) {
        chat->toldUpTo = chat->lines.back().op_time;
        for (const s2c_chat_msg& line : chat->lines)
            if (line.op_time > request.last_msg_timestamp && !isClosedApplication(*clan, line))
                log.chat_logs.push_back(line);
    }
    for (const auto& [id, open] : clan->troopRequests) log.request_infos.push_back(open);
    session.reply(log);
}

}  // namespace

void postToClan(World& world, const Clan& clan, s2c_chat_msg line) {
    auto chats = world.records<ClanChat>();
    ClanChat* chat = chats.change(clan.id);
    if (!chat) chat = &chats.put({.id = clan.id});

    line.channel = CLAN_CHANNEL;
    line.op_time = std::max(world.now(), chat->toldUpTo + 1);
    line.clan_id = clan.id;
    pushToClan(world, clan, line);
    if (line.vedio) keepRecording(world, line.vedio->vedio_log_id);
    // News push out only older news, or anybody could wipe the chat by joining and leaving, or by applying.
    const auto isAlike = [news = isNews(line)](const s2c_chat_msg& other) { return isNews(other) == news; };
    chat->lines.push_back(std::move(line));
    if (static_cast<std::size_t>(std::ranges::count_if(chat->lines, isAlike)) <= keptClanChatLines) return;
    const auto oldest = std::ranges::find_if(chat->lines, isAlike);
    release(world, *oldest);
    chat->lines.erase(oldest);
}

void forgetClanChat(World& world, std::int64_t clanId) {
    auto chats = world.records<ClanChat>();
    if (const ClanChat* chat = chats.find(clanId))
        for (const s2c_chat_msg& line : chat->lines) release(world, line);
    chats.erase(clanId);
}

void serveClanChat(Desk& desk) { desk.on<c2s_clan_chat_log>(tellLog); }

}  // namespace server
