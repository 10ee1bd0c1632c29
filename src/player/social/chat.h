#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/connection.h"
#include "messages/chat.h"
#include "player/social/chat_log.h"

class Handlers;
class Player;

enum ChatChannel { WORLD_CHANNEL = 1, CLAN_CHANNEL, PRIVATE_CHANNEL };
constexpr int addresseeIsAway = 1;          // `err_code` of a private line
constexpr std::size_t mostChatItems = 300;  // of each kind in a channel; the oldest make room

// One entry of a channel.
struct ChatItem {
    std::uint64_t key = 0;  // the same again when the clan's list is rebuilt
    s2c_chat_msg record;    // a request for troops stands here with `op` chat_type_troops_request
    std::int64_t timestamp = 0;
    bool unread = false;
};
using ChatItems = std::vector<ChatItem>;  // the oldest first

struct Chat {
    ChatItems world, clan, secret;
    QoRChatLog log;

    // The side panel, which decides what counts as read.
    bool shown = false;
    ChatChannel page = WORLD_CHANNEL;
    int privateUnread = 0;
    std::int64_t addressee = 0;  // of what the player says in private
    std::string addresseeName;

    Connection listening;
};

const ChatItems& itemsOf(const Chat& chat, ChatChannel channel);
bool isClanEvent(int op);  // news about a member, which the game puts into words

void showChatSide(Player& player, bool shown);
void selectChatChannel(Player& player, int channel);  // an unknown number changes nothing
void setChatTarget(Player& player, std::int64_t roleId, std::string name);

int getlastUnreadItem(const Chat& chat);  // the oldest unread private line, counted from 1 at the newest; 0: none
void clearUnread(Chat& chat);

// A line is listed only when the server sends it back.
void sendChat(Player& player, ChatChannel channel, std::string_view text);
void answerApplication(Player& player, std::int64_t applicant, bool admitted);

void receive_chat_msg(Player& player, const s2c_chat_msg& record);
void receive_clan_chat_log(Player& player, const s2c_clan_chat_log& reply);

struct AddresseeIsAway {
    std::string name;
};

void registerChatHandlers(Handlers& handlers, Player& player);
