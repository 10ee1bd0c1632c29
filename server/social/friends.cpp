// Friends: finding and keeping them, their messages, gifts of energy, and sparring.
#include "player/social/friends.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <tuple>

#include "core/text.h"
#include "server/expedition/expeditions.h"
#include "server/fight/fight.h"
#include "server/fight/sides.h"
#include "server/social/friendly_neighbours.h"
#include "server/social/friendships.h"
#include "server/social/typed_text.h"
#include "server/social/vassals.h"

namespace server {

// Settling does nothing, so the outcome of a sparring fight has no effect through this kind. The
// extern is needed because a const at namespace scope would otherwise be visible in this source
// only.
extern const FightKind sparringKind{
    .name = "sparring", .type = BATTLE_TYPE::SecondRevolt, .settle = [](Session&, const FightOutcome&) {}};

namespace {

// What was written to a player while he was away.
struct WaitingMessages {
    // The name these records are stored under; changing it would part the code from what is
    // already saved.
    static constexpr const char* savedAs = "waitingMessages";

    std::int64_t id = 0;                   // the player's
    std::vector<p_friend_thread> threads;  // the oldest first

    // Hands each field to the visitor under a fixed name. A deduced self lets one body serve const
    // and changeable records. A new field has to be named here too, or the visitor never meets it.
    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("threads", self.threads);
    }
};

// The entry depends on who looks: send_vit says whether the viewer has already given this player
// energy today. A player without a clan is shown with the fields of an empty clan brief.
p_friend seenBy(World& world, const Account& viewer, const Account& other) {
    const p_clan_brief clan = other.clan.value_or(p_clan_brief{});
    return {.id = other.id,
            .nick_name = other.name,
            .level = other.level,
            .vip = other.vip_level,
            .trophy = other.trophy,
            .clan_id = clan.clan_id,
            .clan_name = clan.clan_name,
            .clan_flag = clan.clan_flag,
            .send_vit = std::ranges::count(viewer.of<Friendships>().giftedToday, other.id) > 0,
            .is_online = isListening(world, other.id)};
}

// Hands the messages over once. The threads are copied before the record is erased, because the
// pointer leads into that record.
std::vector<p_friend_thread> takeWaitingMessages(World& world, std::int64_t roleId) {
    auto records = world.records<WaitingMessages>();
    const WaitingMessages* waiting = records.find(roleId);
    std::vector<p_friend_thread> threads = waiting ? waiting->threads : std::vector<p_friend_thread>{};
    records.erase(roleId);
    return threads;
}

// Answers with the whole friend list and whatever was written meanwhile. Asking empties the store,
// so a second request brings the kept messages no more. Threads from strangers go out as well,
// though only friends get an entry in the list.
void tellFriends(Session& session) {
    World& world = session.world;
    const Account& self = *session.account;
    s2c_friend_info info{.recv_vit_cnt = self.of<Friendships>().giftsReceivedToday,
                         .msgs = takeWaitingMessages(world, self.id)};
    for (const std::int64_t id : self.of<Friendships>().friends) {
        const Account* other = session.accounts.find(id);
        // A friend whose account can't be found is passed over but stays on the list.
        if (!other) continue;
        p_friend& listed = info.friends.emplace_back(seenBy(world, self, *other));
        // Counts kept messages only: the call for rescue joins the threads after this. With three
        // kept messages and an open call the count is 3, and the call follows as a thread of its
        // own.
        if (const auto thread = std::ranges::find(info.msgs, id, &p_friend_thread::id); thread != info.msgs.end())
            listed.msg_num = static_cast<int>(thread->msg_list.size());
        // The call is worked out afresh each time and never stored as a message, so it disappears
        // from the answer as soon as the vassal is free.
        if (const auto call = callForRescue(world, id, self.id))
            info.msgs.push_back({id, other->name, other->vip_level, {*call}});
    }
    session.reply(info);
}

// A lighter answer than the full list: it leaves the waiting messages where they are.
void tellWhoIsOnline(Session& session, const c2s_friend_online_info&) {
    s2c_friend_online_info marks;
    for (const std::int64_t id : session.account->of<Friendships>().friends)
        marks.online_info.push_back({id, isListening(session.world, id)});
    session.reply(marks);
}

// Finds players by a part of the name or the whole id. Without either: strangers near the player's level, those who are
// here first.
void search(Session& session, const c2s_friend_search& request) {
    const Account& self = *session.account;
    // Both sides are compared in lower case, and surrounding spaces don't count, so a request of
    // blanks alone is treated as one without a name.
    const std::string wanted = lowerCase(trimmed(request.name));
    std::vector<const Account*> hits = session.accounts.all();
    std::erase_if(hits, [&](const Account* other) {
        if (other->id == self.id) return true;
        if (wanted.empty()) return listsAsFriend(self, other->id);
        // A name matches by any part, an id only as a whole: "42" finds a player called "Wolf42"
        // and the player with id 42, but not the one with id 421.
        return lowerCase(other->name).find(wanted) == std::string::npos && std::to_string(other->id) != wanted;
    });
    std::ranges::sort(hits, {}, [&](const Account* other) {
        // False sorts before true, so an exact name leads, then those online, then the nearest
        // level, and the id settles ties. For an asker of level 10, a stranger of level 14 who is
        // online comes before one of level 10 who is away.
        return std::tuple(lowerCase(other->name) != wanted, !session.world.isOnline(other->id),
                          std::abs(other->level - self.level), other->id);
    });
    // Taking the smaller size means the list can only shrink; growing it would add null pointers
    // that the loop below follows.
    hits.resize(std::min(hits.size(), wanted.empty() ? friendsSuggested : mostPlayersFound));
    s2c_friend_search found;
    for (const Account* other : hits) found.friends.push_back(seenBy(session.world, self, *other));
    session.reply(found);
}

// False when the account's list is full. A neighbour's list never is.
bool putOnList(World& world, Account& account, const Account& other) {
    std::vector<std::int64_t>& friends = account.of<Friendships>().friends;
    // This comes before the check for room, so a full list still accepts somebody who is on it
    // already.
    if (listsAsFriend(account, other.id)) return true;
    if (friends.size() >= mostFriends && !isNeighbour(account.id)) return false;
    friends.push_back(other.id);
    world.push(account.id, s2c_friend_new_friend{{seenBy(world, account, other)}});
    return true;
}

// Puts both players on each other's list, and putOnList tells each of them. The two errors tell
// the asker whose list is full: ERROR_COUNT means his own, ERROR_FRIENDS_FULL the other's.
void add(Session& session, const c2s_friend_operation& request, Account& other) {
    World& world = session.world;
    Account& self = *session.account;
    if (listsAsFriend(self, other.id)) return session.push(s2c_friend_new_friend{{seenBy(world, self, other)}});
    if (!putOnList(world, self, other)) return session.refuse(request, ERROR_COUNT);
    if (!putOnList(world, other, self)) return session.refuse(request, ERROR_FRIENDS_FULL);
    if (!isNeighbour(other.id)) return;
    // Has to follow both calls of putOnList, because callForRescue demands that each lists the
    // other. A neighbour who already needs help thus says so at once, without waiting for the next
    // full list.
    if (const auto call = callForRescue(world, other.id, self.id))
        session.push(s2c_friend_chat{other.id, other.name, other.vip_level, call->msg_type, call->msg});
    letAFriendNeedRescue(world, self.id);
}

// One gift a day to each friend, remembered on the giver's side; the receiver's side counts how
// many reached him.
void giveEnergy(Session& session, const c2s_friend_operation& request, Account& other) {
    std::vector<std::int64_t>& gifted = session.account->of<Friendships>().giftedToday;
    if (std::ranges::count(gifted, other.id) > 0) return session.refuse(request, ERROR_COUNT);
    gifted.push_back(other.id);
    // A neighbour gets no energy; he is made to send a gift back instead. That return gift goes to
    // a player, who isn't a neighbour, so the exchange ends there.
    if (isNeighbour(other.id))
        return session.world.actSoon(other.id, c2s_friend_operation{session.account->id, FRIEND_GIVE_ENERGY});
    if (++other.of<Friendships>().giftsReceivedToday > mostEnergyGiftsADay)
        return session.refuse(request, ERROR_GIFTS_FULL);
    other.of<Expeditions>().curEnergy += energyOfAGift;
    session.world.push(other.id, s2c_friend_notify_vit{session.account->name});
}

// The friend's account is only read, to build the defending side; the fight itself opens in the
// asker's session.
void spar(Session& session, const c2s_friend_operation& request, const Account& other) {
    if (!hasArmy(*session.account)) return session.refuse(request, ERROR_NO_ARMY);
    openFight(session, sparringKind, {.defender = defenderSide(other)});
}

void operate(Session& session, const c2s_friend_operation& request) {
    Account& self = *session.account;
    // Removal comes before the account is looked up, so an id without an account can still be
    // taken off the list. Removing somebody who isn't there changes nothing, and no reply is sent
    // in either case.
    if (request.op == FRIEND_REMOVE) {
        std::erase(self.of<Friendships>().friends, request.id);
        return;
    }
    Account* other = session.accounts.change(request.id);
    if (!other || other->id == self.id || isTutorialTarget(other->id)) return session.refuse(request, ERROR_NO_PLAYER);
    // Adding has to be sorted out before the next check, which turns away everybody who isn't on
    // the asker's list yet.
    if (request.op == FRIEND_ADD) return add(session, request, *other);
    if (!listsAsFriend(self, other->id)) return session.refuse(request, ERROR_RIGHT);
    if (request.op == FRIEND_GIVE_ENERGY) return giveEnergy(session, request, *other);
    if (request.op == FRIEND_SPAR) return spar(session, request, *other);
    session.refuse(request, ERROR_UNKNOWN_REQUEST);
}

// The oldest messages and senders make room for new ones, strangers before friends.
void keepFor(World& world, std::int64_t reader, const s2c_friend_chat& message) {
    auto records = world.records<WaitingMessages>();
    WaitingMessages* waiting = records.change(reader);
    std::vector<p_friend_thread>& threads = (waiting ? *waiting : records.put({.id = reader})).threads;
    auto thread = std::ranges::find(threads, message.id, &p_friend_thread::id);
    // A new sender goes to the end, so threads stand in the order of their first message. Later
    // messages don't move a thread.
    if (thread == threads.end()) thread = threads.insert(thread, {message.id, message.nick_name, message.vip, {}});
    thread->msg_list.push_back({FRIEND_TEXT, message.msg, world.now()});
    // One message was added, so dropping one restores the limit.
    if (thread->msg_list.size() > keptMessagesOfASender) thread->msg_list.erase(thread->msg_list.begin());
    if (threads.size() <= keptSenders) return;
    const Account& account = *world.accounts.find(reader);
    // The first stranger found is the one who has waited longest. If all earlier senders are
    // friends and the new one is a stranger, his own message is dropped at once. Only when no
    // stranger is left does the oldest friend's thread go.
    const auto stranger =
        std::ranges::find_if(threads, [&](const p_friend_thread& each) { return !listsAsFriend(account, each.id); });
    threads.erase(stranger == threads.end() ? threads.begin() : stranger);
}

// Only the server writes calls for rescue.
void write(Session& session, const c2s_friend_chat& request) {
    // Asked first, so lines that are refused further down count towards the limit too.
    if (writesTooFast(session)) return session.refuse(request, ERROR_COOLDOWN);
    World& world = session.world;
    const Account& self = *session.account;
    const s2c_friend_chat message{self.id, self.name, self.vip_level, FRIEND_TEXT,
                                  tidied(request.msg, longestFriendMessage)};
    // The text is judged after tidying, so a line that shows nothing is refused like an empty one.
    if (request.msg_type != FRIEND_TEXT || message.msg.empty()) return session.refuse(request, ERROR_UNKNOWN_REQUEST);
    if (!session.accounts.find(request.id) || request.id == self.id || isTutorialTarget(request.id))
        return session.refuse(request, ERROR_NO_PLAYER);
    // A neighbour answers with a stock line, sent as a chat request of his own, and what he was
    // told is not kept. A player who is online gets the message directly; for one who is away it
    // waits until tellFriends collects it.
    if (isNeighbour(request.id))
        world.actSoon(request.id, c2s_friend_chat{self.id, FRIEND_TEXT, stockLine(world)});
    else if (world.isOnline(request.id))
        world.push(request.id, message);
    else
        keepFor(world, request.id, message);
}

// Clears both sides of the gift count. Players who are online get their list again, since the
// marks for energy already given have just changed.
void beginDay(Session& session, NewDay) {
    Friendships& own = session.account->of<Friendships>();
    own.giftedToday.clear();
    own.giftsReceivedToday = 0;
    if (session.world.isOnline(session.account->id)) tellFriends(session);
}

}  // namespace

void serveFriends(Desk& desk) {
    desk.on<c2s_friend_info>([](Session& session, const c2s_friend_info&) { tellFriends(session); });
    desk.on<c2s_friend_online_info>(tellWhoIsOnline);
    desk.on<c2s_friend_search>(search);
    desk.on<c2s_friend_operation>(operate);
    desk.on<c2s_friend_chat>(write);
    desk.whenDayBegins(beginDay);
    // Without friends there is nobody who could need rescue, so the first one is arranged when a
    // neighbour is added.
    desk.afterLogin([](Session& session) {
        if (!session.account->of<Friendships>().friends.empty())
            letAFriendNeedRescue(session.world, session.account->id);
    });
}

}  // namespace server
