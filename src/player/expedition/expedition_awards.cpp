/*
 * Turns reward table rows and dungeon gains into lists of goods ready for display. The functions
 * gather counts by item id in a map, which merges duplicates and fixes the order, and listOf then
 * flattens it into a vector. Where a reward row can't be found, the result is empty instead of an
 * error.
 */
#include "player/expedition/expedition_awards.h"

#include <algorithm>
#include <functional>
#include <map>

#include "common/game_types.h"
#include "hero/equipment.h"
#include "hero/items.h"

namespace {

using Descending = std::map<int, int, std::greater<>>;

// Goods come out in the order of the map's keys. An id of zero is dropped here, so callers may put
// an unset reward into the map unchecked.
std::vector<p_goods> listOf(const auto& countsByItem) {
    std::vector<p_goods> goods;
    for (const auto& [item, count] : countsByItem)
        if (item) goods.push_back({item, count});
    return goods;
}

std::vector<IdCount> dropsOf(const RewardRow& reward) {
    std::vector<IdCount> drops;
    for (const auto& [id, chance] : reward.list) {
        // A zero id ends the list, so entries behind it don't count, whereas an id without a drop
        // row is merely passed over.
        if (!id) break;
        if (const MonsterDropRow* row = g_CSVHashConfig.monsterDrop.find(id))
            drops.insert(drops.end(), row->list.begin(), row->list.end());
    }
    return drops;
}

}  // namespace

std::vector<p_goods> mainDropsOf(const ExpeditionRow& expedition) {
    const RewardRow* reward = g_CSVHashConfig.reward.find(expedition.pass_award);
    if (!reward || reward->main_list.empty() || !reward->main_list.front()[0]) return {};
    Descending items;
    for (const auto& [item, chance] : reward->main_list) items[item] = 0;
    return listOf(items);
}

std::vector<p_goods> rareDropsOf(const ExpeditionRow& expedition) {
    const RewardRow* reward = g_CSVHashConfig.reward.find(expedition.pass_award);
    if (!reward) return {};
    std::map<int, int> items;
    for (const auto& [item, count] : dropsOf(*reward)) items[item] = 0;
    // Main items can turn up among the drops too, and are taken out so that none is listed twice.
    for (const p_goods& usual : mainDropsOf(expedition)) items.erase(usual.type_id);
    return listOf(items);
}

std::vector<p_goods> firstPassAwardOf(const ExpeditionRow& expedition) {
    const RewardRow* reward = g_CSVHashConfig.reward.find(expedition.first_pass);
    if (!reward) return {};
    Descending items{{reward->money[0], reward->money[1]}};
    // The larger count wins, not the sum: drops of 2 and 5 of one item show 5.
    for (const auto& [item, count] : dropsOf(*reward)) items[item] = std::max(items[item], count);
    return listOf(items);
}

p_goods moneyOf(const ExpeditionRow& expedition, int runs) {
    const RewardRow* reward = g_CSVHashConfig.reward.find(expedition.pass_award);
    return reward ? p_goods{reward->money[0], reward->money[1] * runs} : p_goods{};
}

p_id_num moneyIn(const std::vector<p_id_num>& gain) { return gain.empty() ? p_id_num{WATER, 0} : gain.front(); }

std::vector<p_goods> sweptItemsOf(const p_dungeon_gain& gain) {
    Descending items;
    for (const p_id_num& item : gain.item) items[item.id] += item.num;
    std::vector<p_goods> goods = listOf(items);
    // The sort is stable, so items of one colour keep the descending id order they got from the
    // map.
    std::ranges::stable_sort(goods, std::greater{},
                             [](const p_goods& each) { return getEquipColorByType(each.type_id); });
    return goods;
}

std::vector<p_goods> contentsOf(const p_dungeon_gain& chest) {
    std::vector<p_goods> goods;
    for (const auto* list : {&chest.money, &chest.item})
        for (const p_id_num& entry : *list)
            if (entry.id) goods.push_back({entry.id, entry.num});
    return goods;
}
