#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "messages/friend.h"
#include "messages/slave.h"

class Handlers;
class Player;

// Shared with the server.
enum ENUM_FRIEND_OP { FRIEND_ADD = 1, FRIEND_REMOVE, FRIEND_GIVE_ENERGY, FRIEND_SPAR };
enum FriendMessageType { FRIEND_TEXT = 1, FRIEND_RESCUE_CALL };
constexpr std::size_t mostFriends = 50;
constexpr int longestFriendMessage = 100;  // by utf8_strlen
constexpr int energyOfAGift = 5, mostEnergyGiftsADay = 10;

struct FriendInfo {
    std::int64_t friendId = 0;
    std::string friendNick;
    int friendLev = 0, friendVip = 0, friendTrophy = 0;
    std::int64_t friendClanId = 0;
    std::string friendClanName;
    int friendClanFlag = 0;
    int friendMsgCount = 0;      // unread
    bool friendSendVit = false;  // he has had today's gift
    bool friendOnLine = false;
};

struct FriendMessage {
    std::int64_t time = 0;
    std::string text;
    bool sent = false;  // by the player
    int number = 0;     // counts all messages up; orders those of the same second
};

// What the player and one other, friend or not, have written to each other.
struct FriendMsgInfo {
    std::int64_t friendId = 0;
    std::string friendNick;
    int friendVip = 0;
    std::vector<FriendMessage> msgList;    // received and sent, as they came
    std::optional<FriendMessage> lastMsg;  // set while the thread is unread
};

struct RescueCall {
    std::int64_t friendId = 0;
    std::string friendNick;
    int friendVip = 0;
    std::int64_t masterId = 0;
    std::string masterName;
    std::int64_t time = 0;
};

struct Friends {
    std::map<std::int64_t, FriendInfo> friendList;
    std::vector<std::int64_t> newFriends;      // added while the game runs, the latest last
    std::vector<FriendInfo> sreachFriendList;  // the hits of the last search
    bool searchFoundNobody = false;
    std::map<std::int64_t, FriendMsgInfo> friendMsgList;
    std::map<std::int64_t, RescueCall> friendSlaveHelpList;
    int getVitTimes = 0;  // gifts received today

    int lastMessageNumber = 0;
    bool historyLoaded = false;
    std::vector<std::pair<std::int64_t, FriendMessage>> unsaved;  // by partner: what the stored history lacks
};

bool isFriend(const Player& player, std::int64_t id);
bool hasRoomForFriend(const Player& player);
std::vector<FriendInfo> friendsInOrder(const Friends& friends);  // new ones, then those who are online
int getUnReadFriendMsg(const Player& player);                    // threads, not messages
int newsOfFriends(const Player& player);                         // unread threads, and calls for rescue
void resetFriendUnReadCount(Player& player, std::optional<std::int64_t> id = {});  // none: of all threads
void dropRescueCall(Player& player, std::int64_t friendId, std::int64_t masterId);

// Files a message in the partner's thread, which is made with this name and VIP level if there is none.
FriendMsgInfo& pushNewMsg(Friends& friends, const FriendInfo& partner, FriendMessage message);

void removeFriend(Player& player, std::int64_t id);
void giveEnergy(Player& player, std::int64_t id);
void send_to_friend_msg(Player& player, std::int64_t id, const std::string& text);
c2s_friend_search beginFriendSearch(Player& player, std::string name = {});  // drops the old hits; no name: suggestions

void recv_friend_info(Player& player, const s2c_friend_info& reply);
void recv_getto_friend_msg(Player& player, const s2c_friend_chat& message);

struct FriendAdded {
    std::string name;
};
struct FriendGaveEnergy {
    std::string name;
};
struct FriendGotEnergy {
    std::string name;
};

void registerFriendHandlers(Handlers& handlers, Player& player);
