#include "server/store/account.h"

#include <algorithm>
#include <stdexcept>

#include "player/building/building_rules.h"
#include "server/store/dates.h"
#include "server/store/json.h"
#include "server/store/village_fields.h"

namespace server {
namespace {

constexpr std::int64_t year2200 = 7'258'118'400;
constexpr int highestLevel = 99;

bool isTime(std::int64_t seconds) { return seconds >= 0 && seconds < year2200; }
bool isQueue(const ProductionQueue& queue) {
    return isTime(queue.startTime / 1000) &&
           std::ranges::all_of(queue.entries, [](const p_type_num& entry) { return entry.num > 0; });
}

// Whether time can pass in this village without harm. A damaged text may hold anything.
bool makesSense(const Village& village) {
    for (const auto& [index, record] : village.buildModel.buildList)
        if (record.serverId != index || record.lev < 0 || record.lev > highestLevel) return false;
    for (const auto& [index, barrack] : village.barrackMgr.barrackList)
        if (!isQueue(barrack.troopQueue)) return false;
    for (const auto& [index, boost] : village.accelerateTimerList)
        if (!isTime(boost.startTime)) return false;
    return isTime(village.serverTick) && isQueue(village.spellFactory.spellCreatingList) &&
           village.buildModel.firstOf(TOWN_HALL);
}

// The tables may ask for less time than when a job began, and no client shows more than they say.
void shortenJobs(BuildList& buildings) {
    const auto shorten = [](int& left, const BuildRow* row) {
        if (row && left > 0) left = std::clamp(getSecByDHMS(row->CostTime), 1, left);
    };
    for (auto& [index, record] : buildings) {
        shorten(record.upgradeTime, nextRow(record));
        if (record.removeTime) shorten(*record.removeTime, record.configData());
    }
}

}  // namespace

std::string toJson(const Account& account) {
    std::string text;
    writeJson(text, layoutOf<Account>(), &account);
    text.pop_back();  // the closing brace: the subjects are further members
    account.subjects.write(text);
    text += '}';
    return text;
}

void fromJson(std::string_view text, Account& account) {
    readJson(text, layoutOf<Account>(), &account,
             [&](const std::string& name, const std::string& json) { account.subjects.read(name, json); });
    if (!makesSense(account.village)) throw std::runtime_error("its village makes no sense");
    shortenJobs(account.village.buildModel.buildList);
    resetPlayerResourse(account.village);
}

void moveDates(Account& account, const SetBack& clock) {
    const std::int64_t reached = account.village.serverTick;
    if (reached <= clock.now || isTutorialTarget(account.id)) return;
    const std::int64_t shield = account.shield_time, monthCard = account.activities.monthCardEnd,
                       lastHere = std::min(account.last_logout_time, clock.now);
    moveDates(layoutOf<Account>(), &account, earliestDate, clock.seconds);
    account.subjects.moveDates(earliestDate, clock.seconds);
    account.last_logout_time = lastHere;
    // A shield or month card that has run out only by the wrong clock keeps its end.
    const auto hasTimeLeft = [&](std::int64_t end) { return end > clock.now && end <= reached; };
    if (hasTimeLeft(shield)) account.shield_time = shield;
    if (hasTimeLeft(monthCard)) account.activities.monthCardEnd = monthCard;
}

}  // namespace server
