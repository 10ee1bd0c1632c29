#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "messages/activity.h"
#include "net/requests.h"
#include "player/reward/awards.h"

class Handlers;
class Player;

// Timed events, the month card, VIP awards, the first payment, gift codes and the broadcasts of the system.
enum ENUM_ACTIVITY_ID {
    ACTIVITY_RECHARGE = 1,
    ACTIVITY_LOGIN = 2,
    ACTIVITY_EXPEDITION = 3,
    ACTIVITY_LOOT = 4,
    ACTIVITY_LEVEL = 5,
    ACTIVITY_SIGN = 6,
    ACTIVITY_MONTH_CARD = 8,
    ACTIVITY_GIFT_CODE = 9,
    ACTIVITY_VIP_DAILY = 101,
};
// In the order of their tabs.
inline constexpr std::array shownActivities{ACTIVITY_SIGN,      ACTIVITY_RECHARGE,   ACTIVITY_LOGIN,
                                            ACTIVITY_LEVEL,     ACTIVITY_LOOT,       ACTIVITY_EXPEDITION,
                                            ACTIVITY_VIP_DAILY, ACTIVITY_MONTH_CARD, ACTIVITY_GIFT_CODE};

constexpr int monthCardGems = 100;  // a day
inline const std::vector<p_goods> firstPaymentAward{{1, 100'000}, {2, 100'000}, {10050, 20}, {10070, 20}, {10301, 50}};

struct Activities {
    std::map<int, int> activeTimesList;            // by activity
    std::map<int, std::set<int>> activeTakenList;  // likewise
    std::set<int> vipDayRewardTakenList;
    std::int64_t monthCardEndTime = 0;  // by the server's clock
    bool canTakeMCard = false;          // true once today's award of the month card is taken
    int firstCharge = 0;                // 1 once the award for the first payment is taken

    static void each(auto& self, auto&& field) {
        field("activeTimesList", self.activeTimesList);
        field("activeTakenList", self.activeTakenList);
        field("vipDayRewardTakenList", self.vipDayRewardTakenList);
        field("monthCardEndTime", self.monthCardEndTime);
        field("canTakeMCard", self.canTakeMCard);
        field("firstCharge", self.firstCharge);
    }
};

struct ActivitiesRenewed {};  // one has opened or ended, or a new day has begun
struct MonthCardPaid {};

struct ActivityReward {
    int activity = 0;
    int key = 0;     // names it in its request
    int needed = 0;  // days, fights, a level
    std::vector<p_goods> goods;
    Claim claim = Claim::Unearned;
};

bool isActivityOpen(const Player& player, int activity);  // always, for an activity without a deadline
int activityProgress(const Player& player, int activity);
// The lowest goal first. Rows, tabs and the HUD all ask here.
std::vector<ActivityReward> rewardsOf(const Player& player, int activity);
int activityNews(const Player& player, int activity);  // the number on its tab
int getActiveIconVisible(const Player& player);        // how many activities have something to claim
// Asks for a reward that is ready. Until the answer comes, its state is Claim::Asked.
void claimReward(Player& player, int activity, int key);

const ScheduleRewardRow* scheduleRewardOf(int activity, int count);
int monthCardDaysLeft(const Player& player);  // today counts as a whole one
Claim firstPaymentClaim(const Player& player);
Claim vipAwardClaim(const Player& player, int vipLevel);  // each level that was reached gives its award once

Request<c2s_activity_reward> sendGetActiveReward(Player& player, int id, int count);
Request<c2s_activity_vip_award> sendGetVipReward(Player& player, int vipLevel);
Request<c2s_activity_monthcard_award> sendGetMonthCard(Player& player);
Request<c2s_activity_operations> send_key_string(Player& player, const std::string& code);
void takeVipAward(Player& player, int vipLevel);
void send_first_pay(Player& player);

void registerActivityHandlers(Handlers& handlers, Player& player);
