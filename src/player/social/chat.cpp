/*
 * Turns chat lines, requests for troops and clan news into the lists that the chat panel shows,
 * and keeps a log of the clan's chat on the device. A live line goes from receive_chat_msg through
 * new_chat_msg to append, which drops what it settles and trims the list; it does not enter the
 * log. When the record of the player's own clan arrives, load_chat_logs reads the log and asks for
 * newer lines, and receive_clan_chat_log merges the reply and rebuilds the clan's list. The memory
 * has to be claimed for player and clan before the log is loaded or saved.
 */
#include "player/social/chat.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <utility>

#include "common/constants_texts.h"
#include "config/design_config.h"
#include "config/tables.h"
#include "guild/clan_records.h"
#include "guild/clan_requests.h"
#include "guild/donations.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/social/device_memory.h"

namespace {

// Entries alike in kind, time, sender and text share a key. The kind is the one listed, after
// new_chat_msg has made a line plain.
std::uint64_t keyOf(const s2c_chat_msg& record) {
    return std::hash<std::string>{}(fmt::format("{} {} {} {}", record.op, record.op_time, record.role_id, record.msg));
}

void removeItem(ChatItems& items, int op, std::int64_t roleId) {
    std::erase_if(items, [&](const ChatItem& item) { return item.record.op == op && item.record.role_id == roleId; });
}

// A member has one request for troops and one application at most, and news of him settles them. A new rank leaves his
// request open.
void removeOutdated(ChatItems& items, const s2c_chat_msg& news) {
    const auto& design = g_DesignConfig;
    const int op = news.op;
    const bool isNewRank = op == design.chat_type_raised || op == design.chat_type_lowered;
    if ((isClanEvent(op) && !isNewRank) || op == design.chat_type_troops_request)
        removeItem(items, design.chat_type_troops_request, news.role_id);
    if (op == design.chat_type_guildapply || op == design.chat_type_approved || op == design.chat_type_joined ||
        op == design.chat_type_refused)
        removeItem(items, design.chat_type_guildapply, news.role_id);
}

void append(Player& player, ChatItems& items, s2c_chat_msg record, bool unread) {
    // Has to come before push_back: a request or an application removes its sender's earlier one
    // by op and role_id, and would remove itself if it were listed already.
    removeOutdated(items, record);
    const std::int64_t time = record.op_time ? record.op_time : player.serverTick;
    const auto isAlike = [op = record.op](const ChatItem& item) { return item.record.op == op; };
    // The braces are evaluated from left to right, so the key is built before the record is moved
    // away. The lambda above holds its own copy of op for the same reason.
    items.push_back({keyOf(record), std::move(record), time, unread});
    // One entry comes in, so taking one out is enough. The limit is for each kind: the 301st plain
    // line pushes out the first plain line, while applications and news stay.
    if (std::cmp_greater(std::ranges::count_if(items, isAlike), mostChatItems))
        items.erase(std::ranges::find_if(items, isAlike));
    changed(player, Topic::Chat);
}

// Only the clan's list has entries other than plain lines. Requests for troops have a message of their own: a line that
// claims to be one is plain, too.
void new_chat_msg(Player& player, s2c_chat_msg record, bool unread) {
    Chat& chat = player.of<Chat>();
    if (record.channel != CLAN_CHANNEL || record.op == g_DesignConfig.chat_type_troops_request)
        record.op = g_DesignConfig.chat_type_none;
    // A line from an unknown channel matches no case and is not listed.
    switch (record.channel) {
        case WORLD_CHANNEL: return append(player, chat.world, std::move(record), unread);
        case CLAN_CHANNEL: return append(player, chat.clan, std::move(record), unread);
        case PRIVATE_CHANNEL: return append(player, chat.secret, std::move(record), unread);
    }
}

void appendTroopsRequest(Player& player, const s2c_clan_request_troops& request, bool unread) {
    // Goes straight to append, because new_chat_msg would turn this op into a plain line.
    append(player, player.of<Chat>().clan,
           {.channel = CLAN_CHANNEL,
            .op = g_DesignConfig.chat_type_troops_request,
            .op_time = request.request_time,
            .role_id = request.role_id,
            .role_name = request.role_name,
            .clan_job = request.clan_job,
            .msg = request.msg},
           unread);
}

void noteWhatIsSeen(Player& player) {
    Chat& chat = player.of<Chat>();
    // Resets the count alone. The items keep their unread flags, by which getlastUnreadItem still
    // finds the oldest one, until clearUnread.
    if (chat.shown && chat.page == PRIVATE_CHANNEL) chat.privateUnread = 0;
    changed(player, Topic::Chat);
}

void claimClanMemory(Player& player, std::int64_t clanId) {
    const DeviceMemory& device = player.of<DeviceMemory>();
    // Without files nothing is claimed, loaded or saved. Where files is set, settings has to be
    // set too.
    if (device.files) claimClanMemory(*device.files, *device.settings, player.pId, clanId);
}

// The clan's old list stays in sight until the answer replaces it.
void load_chat_logs(Player& player, std::int64_t clanId) {
    QoRChatLog& log = player.of<Chat>().log;
    // Claiming comes first: it deletes a log kept for another player or clan, so that load finds
    // no file and the request goes out with time 0.
    claimClanMemory(player, clanId);
    if (const Files* files = player.of<DeviceMemory>().files) log.load(*files);
    player.requests.request(c2s_clan_chat_log{log.getLatestTime()});
}

void forgetClanChat(Player& player) {
    Chat& chat = player.of<Chat>();
    chat.clan.clear();
    chat.log.clear();
    claimClanMemory(player, 0);
    changed(player, Topic::Chat);
}

void save(Player& player) {
    const DeviceMemory& device = player.of<DeviceMemory>();
    const std::int64_t clan = player.clanData ? player.clanData->clan_id : 0;
    if (device.files && holdsClanMemory(*device.settings, player.pId, clan)) player.of<Chat>().log.save(*device.files);
}

// Two of these requests may be unanswered at once, and then both replies bring the same lines.
void store(Player& player, const std::vector<s2c_chat_msg>& records) {
    QoRChatLog& log = player.of<Chat>().log;
    const std::int64_t knownUpTo = log.getLatestTime();
    // Lines newer than the log go in without a search. With 100 as the latest known time, a line
    // of 100 goes in only if the log has no equal one, as different lines can share a time. The 1
    // marks them as unread.
    for (const s2c_chat_msg& record : records)
        if (record.op_time > knownUpTo || !log.holds(record)) log.addChatItem(record, 1);
    log.dropOldest(mostChatItems);
    save(player);
}

// Applications end with a later line of the log. No line comes for somebody who has joined another clan, so his would
// be listed again whenever the list is rebuilt.
void forgetApplication(Player& player, std::int64_t applicant) {
    QoRChatLog& log = player.of<Chat>().log;
    log.dropApplicationsOf(applicant);
    save(player);
}

void hear(Player& player, const Event& event) {
    on<TroopsRequested>(event, [&](const TroopsRequested& asked) {
        appendTroopsRequest(player, asked.request, !player.of<Chat>().shown);
    });
    on<TroopsDonated>(event, [&](const TroopsDonated& gift) {
        if (gift.filled) removeItem(player.of<Chat>().clan, g_DesignConfig.chat_type_troops_request, gift.receiver);
    });
    // Joining claims the memory, which deletes what was kept for another clan. Loading and asking
    // wait for the clan's own record.
    on<JoinedClan>(event, [&](const JoinedClan& joined) { claimClanMemory(player, joined.clanID); });
    on<ClanRecordArrived>(event, [&](const ClanRecordArrived& arrived) {
        if (arrived.own) load_chat_logs(player, arrived.clanID);
    });
    on<LeftClan>(event, [&](const LeftClan&) { forgetClanChat(player); });
}

}  // namespace

const ChatItems& itemsOf(const Chat& chat, ChatChannel channel) {
    if (channel == CLAN_CHANNEL) return chat.clan;
    return channel == WORLD_CHANNEL ? chat.world : chat.secret;
}

bool isClanEvent(int op) {
    const auto& design = g_DesignConfig;
    // Each op from approved to lowered counts as news, so the configured numbers have to keep that
    // range free of other kinds.
    return (op >= design.chat_type_approved && op <= design.chat_type_lowered) || op == design.chat_type_refused;
}

void showChatSide(Player& player, bool shown) {
    player.of<Chat>().shown = shown;
    noteWhatIsSeen(player);
}

void selectChatChannel(Player& player, int channel) {
    if (channel < WORLD_CHANNEL || channel > PRIVATE_CHANNEL) return;
    player.of<Chat>().page = static_cast<ChatChannel>(channel);
    noteWhatIsSeen(player);
}

void setChatTarget(Player& player, std::int64_t roleId, std::string name) {
    Chat& chat = player.of<Chat>();
    chat.addressee = roleId;
    chat.addresseeName = std::move(name);
    changed(player, Topic::Chat);
}

int getlastUnreadItem(const Chat& chat) {
    // With five lines and the first unread one at index 3, the result is 5 - 3 = 2. When none is
    // unread, find gives the end, and the difference is 0.
    return static_cast<int>(chat.secret.end() - std::ranges::find(chat.secret, true, &ChatItem::unread));
}

void clearUnread(Chat& chat) {
    for (ChatItem& item : chat.secret) item.unread = false;
    chat.privateUnread = 0;
}

void sendChat(Player& player, ChatChannel channel, std::string_view text) {
    player.requests.request(c2s_chat_msg{.channel = channel,
                                         .msg = g_WordFilter.checkWord(text).text,
                                         .other_id = channel == PRIVATE_CHANNEL ? player.of<Chat>().addressee : 0});
}

// The application leaves the list at once. It comes back when the server refuses the answer but still has it.
void answerApplication(Player& player, std::int64_t applicant, bool admitted) {
    ChatItems& items = player.of<Chat>().clan;
    const auto found = std::ranges::find_if(items, [&](const ChatItem& item) {
        return item.record.op == g_DesignConfig.chat_type_guildapply && item.record.role_id == applicant;
    });
    // The answer is sent even when the application is not listed; then there is nothing to take
    // away or bring back.
    auto request = player.requests.request(c2s_clan_approve{applicant, admitted});
    if (found == items.end()) return;
    request.refused(player.life, [&player, application = *found](int error) {
        ChatItems& now = player.of<Chat>().clan;
        // The player may have left the clan before the refusal arrives, and its list must then
        // stay empty of old entries.
        if (!IsJoinGuild(player)) return;
        // The server no longer has the application, so it goes from the log too.
        if (error == ERROR_NOT_FOUND) return forgetApplication(player, application.record.role_id);
        // The list may have been rebuilt in the meantime with the same application in it; removing
        // it first avoids a second entry.
        removeItem(now, application.record.op, application.record.role_id);
        const auto isLater = [&](const ChatItem& item) { return item.timestamp > application.timestamp; };
        // Goes before the first later entry, or to the end: an application of time 30 lands
        // between entries of 20 and 40.
        now.insert(std::ranges::find_if(now, isLater), application);
        changed(player, Topic::Chat);
    });
    // Must follow the call above, whose lambda copies *found; erasing makes the iterator invalid.
    items.erase(found);
    changed(player, Topic::Chat);
}

void receive_chat_msg(Player& player, const s2c_chat_msg& record) {
    const bool isPrivate = record.channel == PRIVATE_CHANNEL;
    if (isPrivate && record.err_code == addresseeIsAway) return player.events(AddresseeIsAway{record.other_name});
    Chat& chat = player.of<Chat>();
    // The player's own lines count as seen. Others need the panel to be shown, and private ones
    // also the private page; a world or clan line is seen whichever page is open.
    const bool isSeen = record.role_id == player.pId || (chat.shown && (!isPrivate || chat.page == PRIVATE_CHANNEL));
    if (isPrivate && !isSeen) ++chat.privateUnread;
    new_chat_msg(player, record, !isSeen);
    // Gets the record with its op as the server sent it, since new_chat_msg changes only its own
    // copy.
    chat_msg_about_clan(player, record);
}

// Lines and requests are replayed in the order of their times, so that news settles what came before it.
void receive_clan_chat_log(Player& player, const s2c_clan_chat_log& reply) {
    if (!IsJoinGuild(player)) return;
    resetDonations(player, reply.request_infos);
    store(player, reply.chat_logs);

    // Refers to the log itself, merged by store, and so has to be taken after it. Nothing in the
    // loop below may change the log.
    const s2c_local_chat_msg& stored = player.of<Chat>().log.getLog();
    const std::vector<s2c_chat_msg>& lines = stored.msg.chat_logs;
    std::vector<std::pair<std::int64_t, std::size_t>> byTime;  // the requests are numbered after the lines
    for (const s2c_chat_msg& line : lines) byTime.emplace_back(line.op_time, byTime.size());
    for (const auto& request : reply.request_infos) byTime.emplace_back(request.request_time, byTime.size());
    // Equal times are ordered by number, so lines keep the log's order and come before requests.
    // With two lines and one request, number 2 stands for request_infos[0].
    std::ranges::sort(byTime);

    player.of<Chat>().clan.clear();
    for (const auto& [time, number] : byTime) {
        if (number < lines.size())
            new_chat_msg(player, lines[number], stored.read_flags[number] != 0);
        else
            appendTroopsRequest(player, reply.request_infos[number - lines.size()], true);
    }
}

void registerChatHandlers(Handlers& handlers, Player& player) {
    // What the device has kept may be another account's.
    player.atLogin.push_back([&] { claimClanMemory(player, player.clanData ? player.clanData->clan_id : 0); });
    handlers.on<s2c_chat_msg>([&](const auto& record) { receive_chat_msg(player, record); });
    handlers.on<s2c_clan_chat_log>([&](const auto& reply) { receive_clan_chat_log(player, reply); });
    player.of<Chat>().listening = player.events.connect([&](const Event& event) { hear(player, event); });
}
