#pragma once

#include <cstdint>

#include "common/missing.h"
#include "messages/activity.h"

class Handlers;
class Player;

// The chests that are opened for gems; one is free every two days.
enum class Chests { One = 1, Ten = 2 };
constexpr int heroGood = 3;      // the `type` of a good that is a hero; all others are items
constexpr int drawsToRare = 10;  // every tenth single chest holds something rare, and so does one of ten

struct Lottery {
    std::int64_t lotteryCDStartTime = 0;  // by the server's clock
    int lotteryCount = 0;

    static void each(auto& self, auto&& field) {
        field("lotteryCDStartTime", self.lotteryCDStartTime);
        field("lotteryCount", self.lotteryCount);
    }
};

int chestPrice(Chests chests);
int lotteryCDTime(const Player& player);  // seconds left
bool isLotteryFree(const Player& player);
Missing canDraw(const Player& player, Chests chests);  // Unanswered while a draw is on its way
Missing drawChests(Player& player, Chests chests);

struct ChestsOpened {
    s2c_lottery reply;
};

void registerLotteryHandlers(Handlers& handlers, Player& player);
