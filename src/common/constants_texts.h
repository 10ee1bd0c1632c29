#pragma once

#include <array>
#include <string>
#include <vector>

#include "common/by_id.h"
#include "common/text_ids.h"

class Files;

// Texts that windows and dialogs name by number; null for a number that has none.
const char* jq_popup_text(int id);   // titles and questions of dialogs
const char* jq_tipsTest(int id);     // passing tips
const char* errorTest(int errcode);  // refusals of the server, by ErrorCode
const char* jq_friend_text(int id);  // friends window

// Why the server refused a request, as "message_err" carries it.
enum ErrorCode {
    ERROR_UNKNOWN_REQUEST = 1,
    ERROR_NOT_FOUND = 2,  // the thing that the request names is gone
    ERROR_RESOURCE = 3,
    ERROR_GEM = 4,
    ERROR_ITEM = 5,
    ERROR_LEVEL = 6,
    ERROR_COUNT = 7,  // as many as allowed already
    ERROR_BUILDER = 8,
    ERROR_BUSY = 9,    // a job runs already
    ERROR_PLACE = 10,  // no room for it
    ERROR_COOLDOWN = 11,
    ERROR_TAKEN = 12,    // a reward is fetched once
    ERROR_NO_ARMY = 13,  // shown as a dialog
    ERROR_ENERGY = 14,
    ERROR_LOCKED = 15,
    ERROR_NAME = 16,   // empty, too long, forbidden words, or somebody has it
    ERROR_RIGHT = 17,  // the player's rank doesn't allow it
    ERROR_NO_CLAN = 18,
    ERROR_IN_CLAN = 19,
    ERROR_CLAN_FULL = 20,
    ERROR_NO_PLAYER = 21,
    ERROR_NO_OPPONENT = 22,
    ERROR_SHIELD = 23,
    ERROR_CLOSED = 24,        // activity, war or shop
    ERROR_CODE = 25,          // gift code
    ERROR_FAILED = 26,        // an attempt that chance has decided; its price is gone
    ERROR_ONLINE = 27,        // a player who is online can't be attacked
    ERROR_UNDER_ATTACK = 28,  // by somebody else
    ERROR_FRIENDS_FULL = 29,  // the other's list
    ERROR_GIFTS_FULL = 30,    // the other has got as much energy today as he may
    ERROR_CLAN_MATE = 31,     // can't be attacked
    ERROR_EXPIRED = 32,       // a recording
    ERROR_TROPHIES = 40,      // fewer than a clan asks for
    ERROR_CLAN_CLOSED = 41,
    ERROR_APPLIED = 42,
    ERROR_NO_CASTLE = 43,
    ERROR_NOT_CONQUERABLE = 50,
    ERROR_TOO_FEW_FOR_WAR = 60,
    ERROR_AT_WAR = 61,
    ERROR_NOT_IN_WAR = 62,
    ERROR_BASE_TAKEN = 63,    // a war base has met all its attacks
    ERROR_LOGIN_QUEUE = 114,  // no refusal: the login waits its turn
    ERROR_OTHER = 999,        // the text for every code without one
};

// Pieces of the congratulations in the broadcast ticker; names and numbers stand between them.
inline constexpr std::array jq_system_text_1{"天降鸿福！恭喜【", "】在抽奖奖励中获得了难得一见的【", "】！"};
inline constexpr std::array jq_system_text_2{"所向披靡！恭贺【", "】强化出了【", "】！"};
inline constexpr std::array jq_system_text_3{"天下神兵！恭贺【", "】进阶得到了【", "】"};
inline constexpr std::array jq_system_text_4{"开疆扩土！恭贺【", "】大本营达到", "级"};
inline constexpr std::array jq_system_text_5{"天下第一！恭贺【", "】在上一轮荣誉战中拔得头筹!"};
inline constexpr std::array jq_system_text_6{"万贯家财！恭贺【", "】VIP等级达到", "级"};

// 0xRRGGBB of an item's name, by its colour from 1.
constexpr auto jq_goods_color_value = byLevel({0xF4EFE2, 0x5FE06A, 0x4FB4FF, 0xC77BFF, 0xFFA53A});

// Texts that are shown one at a time at random, a line each.
inline constexpr const char* LoadingTips = "res/config/loading_tips.txt";
inline constexpr const char* jq_main_villager_chat = "res/config/villager_chat.txt";

std::vector<std::string> readTextLines(const Files& files, const char* name);
