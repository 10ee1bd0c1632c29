/*
 * Keeps the messages exchanged with friends as text records in one setting for each account. New
 * messages queue in Friends::unsaved; a save appends them to the stored text or, once they would
 * pass the limit, has the whole text written anew from the threads. Loading splits and unescapes
 * the records and files them through pushNewMsg. It doesn't look for duplicates, so it must run
 * only once, and before a rewrite replaces the stored text with what the threads hold.
 */
#include "player/social/friend_history.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/log.h"
#include "core/settings.h"
#include "core/text.h"
#include "player/player.h"
#include "player/social/device_memory.h"
#include "player/social/friends.h"

namespace {

constexpr std::size_t keptMessages = 501, fieldsOfARecord = 4;
constexpr int received = 1, sent = 2;

// Nobody can type the escape sign, so older texts, which were stored without escapes, are read unchanged. An escape
// sign alone stands for an empty text.
constexpr char escapeSign = '\x1b';
// Paired by position: "$" is stored as the escape sign and "d", "#" with "h", the escape sign
// itself with "e". Unescaped, a "$" or "#" in a text would cut its record apart.
constexpr std::string_view escapedSigns = "$#\x1b", theirLetters = "dhe";

std::string escaped(std::string_view text) {
    if (text.empty()) return {escapeSign};
    std::string stored;
    for (const char sign : text) {
        const std::size_t special = escapedSigns.find(sign);
        if (special == std::string_view::npos)
            stored += sign;
        else
            stored += {escapeSign, theirLetters[special]};
    }
    return stored;
}

std::string unescaped(std::string_view stored) {
    std::string text;
    for (std::size_t at = 0; at < stored.size(); ++at) {
        if (stored[at] != escapeSign) {
            text += stored[at];
        } else if (++at < stored.size()) {
            // A letter that isn't one of the three is kept without its escape sign. An escape sign
            // at the very end adds nothing, which gives the empty text back.
            const std::size_t special = theirLetters.find(stored[at]);
            text += special == std::string_view::npos ? stored[at] : escapedSigns[special];
        }
    }
    return text;
}

std::string recordOf(std::int64_t partner, const FriendMessage& message) {
    return fmt::format("{}#{}#{}#{}", partner, message.time, escaped(message.text), message.sent ? sent : received);
}

std::string keyOf(const Player& player) { return fmt::format("chatmemory{}", player.pId); }

std::string storedHistory(const Player& player) {
    const Settings* settings = player.of<DeviceMemory>().settings;
    return settings ? settings->getString(keyOf(player)) : "";
}

void storeHistory(Player& player, std::string_view history) {
    if (Settings* settings = player.of<DeviceMemory>().settings) settings->setString(keyOf(player), history);
}

// Expects four fields. A record is skipped if its partner is no friend now, or if its time or
// direction can't be used, so the friend list has to be filled first.
void merge(Friends& friends, const std::vector<std::string_view>& fields) {
    const auto partner = friends.friendList.find(wholeNumberOf(fields[0]).value_or(0));
    const auto time = wholeNumberOf(fields[1]), direction = wholeNumberOf(fields[3]);
    if (partner == friends.friendList.end() || !time || (direction != received && direction != sent)) return;
    pushNewMsg(friends, partner->second, {*time, unescaped(fields[2]), direction == sent});
}

}  // namespace

bool loadMemoryChat(Player& player) {
    const std::string history = storedHistory(player);
    for (const std::string_view record : split(history, "$")) {
        const auto fields = split(record, "#");
        if (fields.size() < fieldsOfARecord) {
            devLog("The history of messages to friends is damaged, and begins anew.");
            storeHistory(player, "");
            return false;
        }
        // An unescaped "#" in a text makes a fifth field. Such a record is passed over, and the
        // rest is still read.
        if (fields.size() == fieldsOfARecord) merge(player.of<Friends>(), fields);
    }
    return true;
}

// Stores the newest messages first. Messages of the same second keep their order, so that they are read back in it.
void resetMemoryChat(Player& player) {
    // The threads already hold the queued messages. Left in the queue, they would be appended a
    // second time after the rewrite.
    player.of<Friends>().unsaved.clear();
    std::vector<std::pair<std::int64_t, const FriendMessage*>> all;
    for (const auto& [partner, thread] : player.of<Friends>().friendMsgList)
        if (isFriend(player, partner))
            for (const FriendMessage& message : thread.msgList) all.emplace_back(partner, &message);
    std::ranges::sort(all, {}, [](const auto& each) { return std::pair(-each.second->time, each.second->number); });
    // Cuts off the oldest, which stand last. The minimum keeps a shorter list from being filled up
    // with null pointers.
    all.resize(std::min(all.size(), keptMessages));

    std::vector<std::string> records;
    for (const auto& [partner, message] : all) records.push_back(recordOf(partner, *message));
    storeHistory(player, fmt::format("{}", fmt::join(records, "$")));
}

// The caller files the message in its thread as well, since a rewrite reads only the threads.
void pushMemoryChat(Player& player, std::int64_t partner, FriendMessage message) {
    player.of<Friends>().unsaved.emplace_back(partner, std::move(message));
}

void saveMemoryChat(Player& player) {
    auto& unsaved = player.of<Friends>().unsaved;
    if (unsaved.empty()) return;
    std::string history = storedHistory(player);
    // With 500 stored and one queued, the message is appended; with 501 stored, everything is
    // rewritten and the oldest falls out.
    if (split(history, "$").size() + unsaved.size() > keptMessages) return resetMemoryChat(player);
    for (const auto& [partner, message] : std::exchange(unsaved, {}))
        history += (history.empty() ? "" : "$") + recordOf(partner, message);
    storeHistory(player, history);
}
