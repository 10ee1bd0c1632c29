#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "common/missing.h"
#include "config/rows_reward.h"
#include "player/events.h"
#include "player/reward/arrivals.h"

class Handlers;

// The lucky wheel: what a turn costs, and who has won what.

constexpr int wheelSlots = 16;
constexpr std::size_t dial_max_msg = 70;

struct WheelWin {
    int number = 0;  // counts up, for as long as the game runs
    int item = 0, count = 0;
    std::string player;
};

struct Wheel {
    std::int64_t dialFreeTimer = 0;  // when the last free turn was taken, by the server's clock; 0 while one is free
    int dialTimes = 0;
    static void each(auto& self, auto&& field) {
        field("dialFreeTimer", self.dialFreeTimer);
        field("dialTimes", self.dialTimes);
    }

    // Known to the client alone.
    std::deque<WheelWin> dial_all_list;  // the last `dial_max_msg` wins, the newest first
    bool turns = false;
    std::vector<Broadcast> ownNews;  // the ticker's lines about the player's wins, while the wheel turns
};

struct WheelStopped {
    std::vector<int> wins;  // rows of roulette_lottery
    Arrival arrival;
};
struct SpinFailed {};  // refused, unanswered, or answered with what the wheel can't show

struct SpinPrice {
    enum Kind { Free, Tickets, Gems } kind = Free;
    int amount = 0;
};
SpinPrice spinPrice(const Player& player, int times);
int spinsWithoutGems(const Player& player);
std::int64_t secondsToFreeSpin(const Player& player);
const RouletteLotteryRow* shownWin(const std::vector<int>& wins);  // the best; null when it has no slot on the wheel

// Takes the free turn or tickets at once; gems are the server's to take. Ends in WheelStopped or SpinFailed; an answer
// after the time limit is another WheelStopped.
Missing goLottery(Player& player, int times);
void setFreeTurnUsed(Player& player, std::int64_t when);  // as the server says
void coolWheel(Player& player);                           // makes the next turn free once it is due

void dial_pushNewItem(Player& player, int item, int count, std::string winner);
void noteOwnWins(Player& player, const Arrival& arrival);
void wheelRests(Player& player);  // to be called when the player has seen what he has won
void hearBroadcast(Player& player, const Broadcast& news);

void registerWheelHandlers(Handlers& handlers, Player& player);

// The light on its way round the slots: quickly twice, slowly once, and on until it stands where it is to stop.
class WheelRun {
public:
    static constexpr double tickSeconds = 0.01;

    void tick();
    void stopAt(int slot) { dial_end = slot; }
    int slot() const { return slot_; }  // from 1
    bool isOver() const { return over_; }

private:
    int steps_ = 0, ticksSinceStep_ = 0;
    int slot_ = 1, dial_end = 0;
    bool over_ = false;
};
