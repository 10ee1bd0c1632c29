/*
 * Turns rows of the reward table into a gain, and books a gain on an account. Drawing a reward and
 * giving it whole share addReward, and differ in the test they pass for each chance.
 */
#include "server/expedition/drops.h"

#include <algorithm>

#include "config/tables.h"
#include "hero/hero_growth.h"
#include "hero/hero_store.h"
#include "server/hero/smithy.h"
#include "server/reward/grants.h"

namespace server {
namespace {

// Adds to the entry that has this id already, which keeps each id in the list once. Id 0 and
// counts below 1 add nothing.
void add(std::vector<p_id_num>& list, int id, int num) {
    if (!id || num <= 0) return;
    const auto same = std::ranges::find(list, id, &p_id_num::id);
    if (same == list.end())
        list.push_back({id, num});
    else
        same->num += num;
}

void addReward(p_dungeon_gain& gain, int reward, auto&& comes) {
    const RewardRow* row = g_CSVHashConfig.reward.find(reward);
    if (!row) return;
    add(gain.money, row->money[0], row->money[1]);
    for (const auto& [item, percent] : row->main_list)
        if (comes(percent)) add(gain.item, item, 1);
    for (const auto& [dropId, percent] : row->list) {
        // Id 0 ends the list, while a drop without a row is merely skipped.
        if (!dropId) break;
        const MonsterDropRow* drop = g_CSVHashConfig.monsterDrop.find(dropId);
        if (!drop || !comes(percent)) continue;
        // One chance decides on the whole drop: all its items come, or none.
        for (const auto& [item, count] : drop->list) add(gain.item, item, count);
    }
}

}  // namespace

void drawReward(p_dungeon_gain& gain, int reward, Random& random) {
    addReward(gain, reward, [&](int percent) { return random.between(1, 100) <= percent; });
}

void addWholeReward(p_dungeon_gain& gain, int reward) {
    addReward(gain, reward, [](int) { return true; });
}

void grant(Account& account, const p_dungeon_gain& gain) {
    for (const auto* list : {&gain.money, &gain.item})
        for (const p_id_num& goods : *list) grant(account, p_goods{goods.id, goods.num});
    for (const std::int64_t id : gain.heros)
        if (Hero* hero = GetHeroData(account.village, id)) gainExperience(*hero, gain.exp);
    dressHeroes(account);  // a new level may allow a better piece
}

}  // namespace server
