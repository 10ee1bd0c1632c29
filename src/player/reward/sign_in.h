#pragma once

#include <vector>

#include "common/calendar.h"
#include "common/missing.h"
#include "messages/activity.h"
#include "messages/common.h"

class Player;
class Handlers;
struct DailySignAccRow;
template <class M>
class Request;

// The signs of this month.
struct SignMgr {
    int month_times = 0;               // days signed, those made up for included
    int month_recover = 0;             // days made up for
    bool is_today_sign = true;         // until the server has said otherwise
    std::vector<int> acc_sign_status;  // cumulative awards taken

    bool canSignToday() const { return !is_today_sign; }

    static void each(auto& self, auto&& field) {
        field("month_times", self.month_times);
        field("month_recover", self.month_recover);
        field("is_today_sign", self.is_today_sign);
        field("acc_sign_status", self.acc_sign_status);
    }
};

enum class CanTakeSignAccAwardRet { CanTake, Taken, NoEnoughSignCount, Error, NoEnoughSignAllCount };
constexpr int wholeMonthAward = 6;

int getRecoverSignCost(const SignMgr& sign);
Missing canRecoverSign(const SignMgr& sign, Date today, int gems);
int signsNeeded(const DailySignAccRow& award, Date today);
CanTakeSignAccAwardRet canTakeSignAward(const SignMgr& sign, Date today, int award);
std::vector<p_goods> signAwardItems(int monthTimes);
std::vector<p_goods> accAwardItems(int award);

void signToday(SignMgr& sign);
void recoverSign(SignMgr& sign);
void resetSign(SignMgr& sign, bool monthChanged);

bool isSignInfoKnown(const Player& player);  // before that, every day of the month looks missed
void sendDailySignReq(Player& player, bool recover);
void takeSignAward(Player& player, int award);  // shows its items, the first time
Request<c2s_daily_sign_acc> sendDailySignAccReq(Player& player, int award);
void registerSignHandlers(Handlers& handlers, Player& player);
