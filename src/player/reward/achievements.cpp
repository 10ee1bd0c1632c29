/*
 * Keeps the progress of the achievements and hands out their awards. The server's lists replace
 * entries in Achievements::byType, and an accepted claim raises award_cnt by one. What can be
 * claimed isn't stored but follows from the gap between level and award_cnt. Types without a row
 * in the table are dropped on arrival, so they never enter the map.
 */
#include "player/reward/achievements.h"

#include <algorithm>
#include <tuple>

#include "core/log.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "player/reward/awards.h"

namespace {

bool isListed(int type) {
    const bool listed = std::ranges::count(g_CSVConfig.achieve, type, &AchieveRow::type) > 0;
    if (!listed) devLog("Achievement {} has no row.", type);
    return listed;
}

// With level 3 reached and 1 award taken, 2 wait. A count ahead of the level gives 0 rather than a
// negative number that would spoil the sum over all types.
int levelsWaiting(const p_achieve& achieve) { return std::max(achieve.level - achieve.award_cnt, 0); }

void receive_update_achievements(Player& player, const std::vector<p_achieve>& news) {
    for (p_achieve achieve : news) {
        if (!isListed(achieve.type)) continue;
        // Both numbers are held between 0 and 3, because getInfo builds a row's key from award_cnt
        // and isComplete compares it with the last level.
        achieve.level = std::clamp(achieve.level, 0, COMPLETED_ACHEVEL);
        achieve.award_cnt = std::clamp(achieve.award_cnt, 0, COMPLETED_ACHEVEL);
        player.of<Achievements>().byType[achieve.type] = achieve;
    }
    changed(player, Topic::Achievements);
}

void receive_achieve_take_award(Player& player, int type) {
    if (!isListed(type)) return;
    // The [] creates an entry if the answer comes before any list did, hence the type is set on
    // the next line.
    p_achieve& achieve = player.of<Achievements>().byType[type];
    achieve.type = type;
    if (isComplete(achieve)) return;
    // The row must be looked up before award_cnt rises: with 1 award taken, getInfo names level 2,
    // the one that was just claimed.
    if (const AchieveRow* row = getInfo(achieve))
        player.events(GoalRewarded{takeIn(roomWhenAsked(player), awardOf(*row)).came});
    ++achieve.award_cnt;
    changed(player, Topic::Achievements);
}

}  // namespace

// The level is the last digit of the key: type 12 at level 3 is row 123.
const AchieveRow* achieveRowOf(int type, int level) { return g_CSVHashConfig.achieve.find(type * 10 + level); }

std::vector<p_goods> awardOf(const AchieveRow& row) {
    return {{GEM, row.diamondreward}, {experienceItem, row.expreward}};
}

const AchieveRow* getInfo(const p_achieve& achieve) {
    return achieveRowOf(achieve.type, std::min(achieve.award_cnt + 1, COMPLETED_ACHEVEL));
}

bool isComplete(const p_achieve& achieve) { return achieve.award_cnt >= COMPLETED_ACHEVEL; }
bool canTakeAward(const p_achieve& achieve) { return levelsWaiting(achieve) > 0; }

std::vector<p_achieve> sortedAchievements(const Player& player) {
    // Works on a copy, so that types which the server hasn't named can be filled in with no
    // progress while the account stays as it is.
    auto byType = player.of<Achievements>().byType;
    for (const AchieveRow& row : g_CSVConfig.achieve) byType[row.type].type = row.type;
    std::vector<p_achieve> all;
    for (const auto& [type, achieve] : byType) all.push_back(achieve);
    std::ranges::sort(all, {}, [](const p_achieve& achieve) {
        // False sorts before true, so claimable ones lead, then the unfinished, then the complete;
        // the type settles ties and keeps the order steady.
        return std::tuple(!canTakeAward(achieve), isComplete(achieve), achieve.type);
    });
    return all;
}

int getUntakeAchieveAwardNum(const Player& player) {
    int waiting = 0;
    for (const auto& [type, achieve] : player.of<Achievements>().byType) waiting += levelsWaiting(achieve);
    return waiting;
}

void sendAllAchieveReq(Player& player) { player.requests.request(c2s_all_achievements{}); }
void sendTakeAchieveAward(Player& player, int type) { player.requests.request(c2s_achieve_take_award{type}); }

void registerAchievementHandlers(Handlers& handlers, Player& player) {
    player.atLogin.push_back([&] { sendAllAchieveReq(player); });
    handlers.on<s2c_all_achievements>([&](const auto& all) { receive_update_achievements(player, all.achieve_lst); });
    handlers.on<s2c_update_achievements>(
        [&](const auto& push) { receive_update_achievements(player, push.achieve_lst); });
    handlers.on<s2c_achieve_take_award>([&](const auto& reply) { receive_achieve_take_award(player, reply.type); });
}
