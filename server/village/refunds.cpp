#include "server/village/refunds.h"

#include <utility>

#include "player/army/training.h"
#include "player/building/building_deeds.h"

namespace server {
namespace {

struct PaidForQueues {
    static constexpr const char* savedAs = "paidForQueues";
    std::map<int, std::map<int, std::vector<int>>> prices;  // by building and type: of each unit, the newest last

    static void each(auto& self, auto&& field) { field("prices", self.prices); }
};

// The newest units are refunded first. Of an imported account the price paid may be unknown: today's stands in.
void refund(Account& account, int building, int type, int count) {
    std::vector<int>& paid = account.of<PaidForQueues>().prices[building][type];
    const Cost today = priceOfUnits(account.village, type, 1);
    int sum = 0;
    for (; count > 0 && !paid.empty(); --count) {
        sum += paid.back();
        paid.pop_back();
    }
    allocResourse(account.village, {today.type, sum + count * today.amount});
}

}  // namespace

void notePaid(Account& account, int building, int type, int count) {
    std::vector<int>& paid = account.of<PaidForQueues>().prices[building][type];
    paid.insert(paid.end(), count, priceOfUnits(account.village, type, 1).amount);
    const auto made = std::ssize(paid) - queueOf(account.village, building)->numOf(type);
    if (made > 0) paid.erase(paid.begin(), paid.begin() + made);
}

Missing cancelUnits(Account& account, int building, int type, int count) {
    ProductionQueue* queue = queueOf(account.village, building);
    if (!queue || count < 1) return {Missing::Unknown};
    if (const int taken = queue->take(type, count)) refund(account, building, type, taken);
    return {};
}

// The queue is emptied first, or the upgrade would refund it at today's prices.
Missing upgradeAndRefund(Account& account, int building) {
    ProductionQueue* queue = queueOf(account.village, building);
    if (!queue) return startUpgrade(account.village, building);
    auto entries = std::exchange(queue->entries, {});
    const Missing missing = startUpgrade(account.village, building);
    if (missing) {
        queue->entries = std::move(entries);
        return missing;
    }
    for (const auto& [type, count] : entries) refund(account, building, type, count);
    return {};
}

}  // namespace server
