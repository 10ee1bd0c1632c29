/*
 * Keeps friends, message threads, rescue calls and search hits in the shared Friends state, in
 * step with the server. At login the friend list and search suggestions are requested; the
 * handlers then change Friends and report Topic::Friends. What the player does himself is shown at
 * once and sent as a request, with an undo step to take it back and, for changes to the list, a
 * redo step to apply it again over a newly received list. Text messages reach their threads
 * through pushNewMsg, which numbers them.
 */
#include "player/social/friends.h"

#include <algorithm>
#include <ranges>
#include <tuple>
#include <utility>

#include "common/direct_search.h"
#include "core/text.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "player/social/friend_history.h"

namespace {

FriendInfo x_cf_decode_p_friend(const p_friend& wire) {
    return {.friendId = wire.id,
            .friendNick = wire.nick_name,
            .friendLev = wire.level,
            .friendVip = wire.vip,
            .friendTrophy = wire.trophy,
            .friendClanId = wire.clan_id,
            .friendClanName = wire.clan_name,
            .friendClanFlag = wire.clan_flag,
            .friendMsgCount = wire.msg_num,
            .friendSendVit = wire.send_vit,
            .friendOnLine = wire.is_online};
}

// Null for someone who isn't a friend. The pointer leads into the map: it survives changes to
// other entries, but not the removal of this one.
FriendInfo* findFriend(Player& player, std::int64_t id) {
    auto& list = player.of<Friends>().friendList;
    const auto found = list.find(id);
    return found == list.end() ? nullptr : &found->second;
}

// The server counts only those unread messages that came while the player was away.
void keepFriend(Friends& friends, const p_friend& wire) {
    FriendInfo& known = friends.friendList[wire.id];
    // Read before the next line overwrites the whole entry. Two unread messages known here and
    // three counted by the server make five; a new friend begins with 0.
    const int unread = known.friendMsgCount;
    known = x_cf_decode_p_friend(wire);
    known.friendMsgCount += unread;
}

FriendInfo senderOf(const auto& wire) {
    return {.friendId = wire.id, .friendNick = wire.nick_name, .friendVip = wire.vip};
}

// The text of a rescue call is "master's id;master's name". A call against this player himself is dropped.
void takeRescueCall(Player& player, const FriendInfo& caller, std::string_view text, std::int64_t time) {
    const auto fields = getStrTableByString(text, ';');
    const std::int64_t master = fields.empty() ? 0 : playerIdOf(fields.front());
    // Master 0 stands for a call without a usable id, which is dropped too. A missing name is no
    // obstacle and stays empty.
    if (!master || master == player.pId) return;
    const std::string_view masterName = fields.size() > 1 ? fields[1] : "";
    // One call is kept for each caller, so a newer one replaces the older, even if it names
    // another master.
    player.of<Friends>().friendSlaveHelpList[caller.friendId] = {
        caller.friendId, caller.friendNick, caller.friendVip, master, std::string(masterName), time};
}

// The earliest of these messages stands for the thread in the list of unread ones.
void takeThread(Player& player, const p_friend_thread& waiting) {
    for (const p_friend_msg& message : waiting.msg_list) {
        if (message.msg_type != FRIEND_TEXT) {
            takeRescueCall(player, senderOf(waiting), message.msg, message.timestamp);
            continue;
        }
        FriendMsgInfo& thread = pushNewMsg(player.of<Friends>(), senderOf(waiting), {message.timestamp, message.msg});
        // Messages of the times 300, 100 and 200 leave the one of 100 here. The copy is taken from
        // the thread, because only there does the message have its number.
        if (!thread.lastMsg || message.timestamp < thread.lastMsg->time) thread.lastMsg = thread.msgList.back();
    }
}

void recv_sreach_friend(Player& player, const s2c_friend_search& reply) {
    std::vector<FriendInfo>& hits = player.of<Friends>().sreachFriendList;
    hits.clear();
    for (const p_friend& hit : reply.friends) hits.push_back(x_cf_decode_p_friend(hit));
    // Tells an answer without hits from a search that is still running, for which
    // beginFriendSearch sets this to false.
    player.of<Friends>().searchFoundNobody = hits.empty();
    changed(player, Topic::Friends);
}

void recv_friend_online(Player& player, const s2c_friend_online_info& reply) {
    for (const p_online_mark& mark : reply.online_info)
        if (FriendInfo* known = findFriend(player, mark.id)) known->friendOnLine = mark.is_online;
    // With this list empty, friendsInOrder no longer puts recent friends on top and sorts by who
    // is online.
    player.of<Friends>().newFriends.clear();
    changed(player, Topic::Friends);
}

void recv_new_friend(Player& player, const s2c_friend_new_friend& push) {
    Friends& friends = player.of<Friends>();
    for (const p_friend& added : push.friends) {
        keepFriend(friends, added);
        friends.newFriends.push_back(added.id);
        // Whoever has become a friend must not remain among the search hits.
        std::erase_if(friends.sreachFriendList, [&](const FriendInfo& hit) { return hit.friendId == added.id; });
        player.events(FriendAdded{added.nick_name});
    }
    changed(player, Topic::Friends);
}

void recv_get_vit(Player& player, const s2c_friend_notify_vit& gift) {
    // Counted here between two friend lists; the next s2c_friend_info replaces the number with the
    // server's own.
    ++player.of<Friends>().getVitTimes;
    addCurEnergy(player, energyOfAGift);
    player.events(FriendGaveEnergy{gift.nick_name});
    changed(player, Topic::Friends);
}

void recv_against_master(Player& player, const s2c_slave_against& reply) {
    dropRescueCall(player, reply.slave_id, reply.master_id);
}

// Looks the friend up anew, because he may have been removed between the request and its undo.
void markGift(Player& player, std::int64_t id, bool given) {
    if (FriendInfo* receiver = findFriend(player, id)) receiver->friendSendVit = given;
    changed(player, Topic::Friends);
}

}  // namespace

bool isFriend(const Player& player, std::int64_t id) { return player.of<Friends>().friendList.contains(id); }

bool hasRoomForFriend(const Player& player) { return player.of<Friends>().friendList.size() < mostFriends; }

std::vector<FriendInfo> friendsInOrder(const Friends& friends) {
    std::vector<FriendInfo> all;
    for (const auto& [id, each] : friends.friendList) all.push_back(each);
    // Sorts by three keys. With newFriends {7, 9}, friend 9 gets 0, friend 7 gets 1, and the
    // others get 2, the length of the list. Among equals, those online come first, since false
    // sorts before true, and then the lower id.
    std::ranges::sort(all, {}, [&](const FriendInfo& each) {
        const auto latestFirst = std::views::reverse(friends.newFriends);
        const auto addedSince = std::ranges::find(latestFirst, each.friendId) - latestFirst.begin();
        return std::tuple(addedSince, !each.friendOnLine, each.friendId);
    });
    return all;
}

int getUnReadFriendMsg(const Player& player) {
    return static_cast<int>(std::ranges::count_if(player.of<Friends>().friendMsgList,
                                                  [](const auto& entry) { return entry.second.lastMsg.has_value(); }));
}

int newsOfFriends(const Player& player) {
    return getUnReadFriendMsg(player) + static_cast<int>(player.of<Friends>().friendSlaveHelpList.size());
}

void resetFriendUnReadCount(Player& player, std::optional<std::int64_t> id) {
    for (auto& [partner, thread] : player.of<Friends>().friendMsgList) {
        if (id && *id != partner) continue;
        // The two marks go together: lastMsg, by which getUnReadFriendMsg counts threads, and the
        // friend's own number of unread messages.
        thread.lastMsg.reset();
        if (FriendInfo* known = findFriend(player, partner)) known->friendMsgCount = 0;
    }
    changed(player, Topic::Friends);
}

FriendMsgInfo& pushNewMsg(Friends& friends, const FriendInfo& partner, FriendMessage message) {
    const FriendMsgInfo fresh{partner.friendId, partner.friendNick, partner.friendVip, {}, {}};
    // An existing thread is left as it is, so a newer name or VIP level in `partner` doesn't reach
    // it.
    FriendMsgInfo& thread = friends.friendMsgList.try_emplace(partner.friendId, fresh).first->second;
    // Overwrites whatever number the caller passed. Numbers only rise, so they order messages of
    // the same second and identify one message for a later undo.
    message.number = ++friends.lastMessageNumber;
    thread.msgList.push_back(std::move(message));
    return thread;
}

// Both ids must match: if friend 5 has meanwhile called against master 8, an answer about master 9
// leaves that call alone.
void dropRescueCall(Player& player, std::int64_t friendId, std::int64_t masterId) {
    std::erase_if(player.of<Friends>().friendSlaveHelpList,
                  [&](const auto& entry) { return entry.first == friendId && entry.second.masterId == masterId; });
    changed(player, Topic::Friends);
}

void removeFriend(Player& player, std::int64_t id) {
    const FriendInfo* leaving = findFriend(player, id);
    if (!leaving) return;
    player.requests.request(c2s_friend_operation{id, FRIEND_REMOVE})
        .undo([kept = *leaving](Player& later) {
            later.of<Friends>().friendList.emplace(kept.friendId, kept);
            changed(later, Topic::Friends);
        })
        .redo([id](Player& later) { later.of<Friends>().friendList.erase(id); });
    player.of<Friends>().friendList.erase(id);
    changed(player, Topic::Friends);
}

void giveEnergy(Player& player, std::int64_t id) {
    const FriendInfo* receiver = findFriend(player, id);
    if (!receiver) return;
    player.requests.request(c2s_friend_operation{id, FRIEND_GIVE_ENERGY})
        .accepted(player.life, [&player, name = receiver->friendNick] { player.events(FriendGotEnergy{name}); })
        .undo([id](Player& later) { markGift(later, id, false); })
        .redo([id](Player& later) { markGift(later, id, true); });
    markGift(player, id, true);
}

void send_to_friend_msg(Player& player, std::int64_t id, const std::string& text) {
    const FriendInfo* known = findFriend(player, id);
    const FriendMessage written{player.clock.unixSeconds(), text, true};
    // For someone who isn't a friend, only the id is known here. A thread that already exists
    // keeps its name.
    const FriendInfo partner = known ? *known : FriendInfo{.friendId = id};
    // pushNewMsg numbers its own copy and `written` stays at 0, so the number is read back from
    // the thread.
    const auto number = pushNewMsg(player.of<Friends>(), partner, written).msgList.back().number;
    // Other partners are left out, as loading and rewriting the history pass over them anyway.
    if (known) pushMemoryChat(player, id, written);
    player.requests.request(c2s_friend_chat{id, FRIEND_TEXT, text}).undo([id, number](Player& later) {
        // Found by number, not by position, because further messages may have come since.
        std::erase_if(later.of<Friends>().friendMsgList[id].msgList,
                      [number](const FriendMessage& each) { return each.number == number; });
        // The message may already be in the stored text or still in the queue; the rewrite removes
        // it from both.
        resetMemoryChat(later);
        changed(later, Topic::Friends);
    });
    changed(player, Topic::Friends);
}

// Only prepares the search: the caller has to send the request that is returned.
c2s_friend_search beginFriendSearch(Player& player, std::string name) {
    player.of<Friends>().sreachFriendList.clear();
    player.of<Friends>().searchFoundNobody = false;
    changed(player, Topic::Friends);
    return {std::move(name)};
}

// This reply comes again when a new day begins. The stored history is in the threads by then, and isn't read again.
void recv_friend_info(Player& player, const s2c_friend_info& reply) {
    Friends& friends = player.of<Friends>();
    friends.getVitTimes = reply.recv_vit_cnt;
    for (const p_friend& each : reply.friends) keepFriend(friends, each);
    // Has to follow the loop above, which overwrites the gift marks and puts back friends whose
    // removal is still under way.
    player.requests.redo<c2s_friend_operation>();
    for (const p_friend_thread& waiting : reply.msgs) takeThread(player, waiting);
    // The first reply loads the stored history, which needs the friend list from above; later ones
    // skip the loading. The rewrite then stores the messages that takeThread filed without
    // queueing them. After a damaged history it is left out.
    if (std::exchange(friends.historyLoaded, true) || loadMemoryChat(player)) resetMemoryChat(player);
    changed(player, Topic::Friends);
}

void recv_getto_friend_msg(Player& player, const s2c_friend_chat& message) {
    // The time of arrival by the player's clock serves as the message's time.
    const std::int64_t now = player.clock.unixSeconds();
    if (message.msg_type == FRIEND_RESCUE_CALL) takeRescueCall(player, senderOf(message), message.msg, now);
    if (message.msg_type == FRIEND_TEXT) {
        FriendMsgInfo& thread = pushNewMsg(player.of<Friends>(), senderOf(message), {now, message.msg});
        // Here the latest message marks the thread as unread, whereas takeThread chooses the
        // earliest.
        thread.lastMsg = thread.msgList.back();
        if (FriendInfo* known = findFriend(player, message.id)) ++known->friendMsgCount;
        // A history that is still to be loaded would put the message into its thread a second time.
        if (player.of<Friends>().historyLoaded) pushMemoryChat(player, message.id, *thread.lastMsg);
    }
    changed(player, Topic::Friends);
}

void registerFriendHandlers(Handlers& handlers, Player& player) {
    // The lambdas hold the player by reference, so he must outlive the handlers.
    player.atLogin.push_back([&] {
        player.requests.request(c2s_friend_info{});
        player.requests.request(beginFriendSearch(player));
    });
    handlers.on<s2c_friend_info>([&](const auto& reply) { recv_friend_info(player, reply); });
    handlers.on<s2c_friend_search>([&](const auto& reply) { recv_sreach_friend(player, reply); });
    handlers.on<s2c_friend_online_info>([&](const auto& reply) { recv_friend_online(player, reply); });
    handlers.on<s2c_friend_chat>([&](const auto& message) { recv_getto_friend_msg(player, message); });
    handlers.on<s2c_friend_notify_vit>([&](const auto& gift) { recv_get_vit(player, gift); });
    handlers.on<s2c_friend_new_friend>([&](const auto& push) { recv_new_friend(player, push); });
    handlers.on<s2c_slave_against>([&](const auto& reply) { recv_against_master(player, reply); });
}
