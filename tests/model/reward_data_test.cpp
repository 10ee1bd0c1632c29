/*
 * Checks the design tables against one another: gifts must name existing items, items must be
 * obtainable, and missions, calendars, VIP levels and the wheel must have no gaps. One walk over
 * the tables that give things away serves twice: it checks the gifts themselves and feeds the set
 * of items that can be won. Walks go over the tables, while single rows are looked up by id
 * through the fixture.
 */
#include "config/design_config.h"
#include "support/design_data.h"

#include <functional>
#include <set>
#include <span>

using namespace testing;

namespace {

using Use = std::function<void(int item, int count)>;

// Award slots whose first figure is 0 are empty and skipped. Mission money, daily task money and
// the wheel are passed on unfiltered, so a count of 0 there reaches the callback.
void eachGift(const Use& use) {
    const auto marked = [&](std::span<const MarkedAward> awards) {
        for (const MarkedAward& award : awards)
            if (award[0]) use(award[1], award[2]);
    };
    // A sign-in row holds a single award, so it is viewed as a span of length one to share the
    // path of the lists.
    for (const DailySignRow& row : g_CSVConfig.dailySign) marked({&row.item_award, 1});
    for (const DailySignAccRow& row : g_CSVConfig.dailySignAcc) marked(row.item_award);
    for (const VipRow& row : g_CSVConfig.vip) marked(row.item_award);
    for (const DailyTaskRow& row : g_CSVConfig.dailyTask) {
        use(row.money_award[0], row.money_award[1]);
        for (const auto& [item, count] : row.item_award)
            if (item) use(item, count);
    }
    for (const MainMissionRow& row : g_CSVConfig.mainMission) {
        for (const auto& [item, count] : row.money_award) use(item, count);
        for (const auto& [mark, item, count] : row.item_award)
            if (mark) use(item, count);
    }
    for (const ScheduleRewardRow& row : g_CSVConfig.schedule_reward)
        for (const auto& [item, count] : row.reward)
            if (item) use(item, count);
    for (const RouletteLotteryRow& row : g_CSVConfig.roulette_lottery) use(row.item_id, row.item_num);
}

// Being a set, it counts an item once however many sources give it.
std::set<int> won() {
    std::set<int> items;
    for (const RewardRow& reward : g_CSVConfig.reward)
        for (const auto& [item, chance] : reward.main_list) items.insert(item);
    for (const MonsterDropRow& drop : g_CSVConfig.monsterDrop)
        for (const auto& [item, count] : drop.list) items.insert(item);
    eachGift([&](int item, int) { items.insert(item); });
    return items;
}

}  // namespace

TEST_F(DesignData, GiftsExistAndEveryItemCanBeWon) {
    eachGift([&](int item, int count) {
        refer(rows.equip, item, "a gift");
        require(count > 0, fmt::format("a gift of no {}", item));
    });
    std::set<int> items = won();
    // One pass in table order: with rows 1, 2, 3 promoting 1 to 2 and 2 to 3, winning 1 adds 2,
    // and the visit to 2 then adds 3. A row standing after its successor would not carry the chain
    // on.
    for (const EquipRow& row : g_CSVConfig.equip)  // evolved pieces stand behind those they come from
        if (items.contains(row.id)) items.insert(row.promote_id);
    for (const EquipRow& row : g_CSVConfig.equip)
        require(row.type == 0 || items.contains(row.id), fmt::format("nobody can win item {} {}", row.id, row.name));
}

TEST_F(DesignData, MissionsAllComeUpOnce) {
    std::multiset<int> named;
    for (const MainMissionRow& row : g_CSVConfig.mainMission) {
        for (const int next : row.next) {
            if (!next) continue;
            refer(rows.mainMission, next, fmt::format("mission {}", row.id));
            named.insert(next);
        }
        const std::string name = fmt::format("mission {}", row.id);
        require(row.count > 0, name + " is done before it begins");
        // Building rows are keyed by target and count together: target 12 with count 3 looks up
        // 1203.
        if (row.type == 1) refer(rows.build, row.target * 100 + row.count, name);
        if (row.type == 2) refer(rows.expedition, row.target, name);
    }
    // The first row is where the chain begins, so no mission may name it; each other one needs
    // exactly one mission leading to it.
    const int first = g_CSVConfig.mainMission.front().id;
    for (const MainMissionRow& row : g_CSVConfig.mainMission)
        require(named.count(row.id) == (row.id == first ? 0 : 1),
                fmt::format("mission {} comes up {} times", row.id, named.count(row.id)));
}

TEST_F(DesignData, CalendarsWheelAndVipLevelsAreComplete) {
    for (int sign = 1; sign <= 31; ++sign) refer(rows.dailySign, sign, "the month");
    for (int award = 1; award <= 6; ++award) {
        refer(rows.dailySignAcc, award, "the month");
        // Comparing two booleans checks both directions: award 6 must have count 0, and awards 1
        // to 5 must not.
        require((rows.dailySignAcc.find(award)->count == 0) == (award == 6),
                "only the whole month's award has no count");
    }
    refer(rows.vip, 100, "everybody");
    for (int level = 1; level <= g_DesignConfig.max_vip_level; ++level) {
        const VipRow* row = rows.vip.find(level);
        // Row 100 stands below level 1 in the comparison.
        const VipRow* before = rows.vip.find(level == 1 ? 100 : level - 1);
        // The condition must rise strictly, while benefits may stay equal; for free_lottery the
        // lower figure is the better one.
        require(row && row->condition > before->condition && row->energy_acc >= before->energy_acc &&
                    row->free_trust >= before->free_trust && row->buy_energy_count >= before->buy_energy_count &&
                    row->free_lottery <= before->free_lottery,
                fmt::format("VIP {} is worth less than the level before", level));
    }
    EXPECT_EQ(g_CSVConfig.roulette_icon.size(), 16u);
    for (const RouletteLotteryRow& row : g_CSVConfig.roulette_lottery)
        refer(rows.roulette_icon, row.view_type, "the wheel");
}
