/*
 * Works out what the dungeon map, the sweep window and the award lists show, from the rules or
 * messages handed in. Map entries pair a page's dungeons with their lock and stars, and run counts
 * are cut down to entries, energy and VIP level. Each awardsOf collects through add, which merges
 * equal awards, and returns them through sorted.
 */
#include "player/card/card_dungeon_rules.h"

#include <algorithm>
#include <tuple>

#include "core/log.h"
#include "hero/equipment.h"
#include "hero/hero_store.h"
#include "hero/items.h"
#include "player/reward/vip.h"

namespace {

constexpr int pagesOfAKind = 1000;

// A VIP level without a limit limits nothing.
int heldToVipLimit(const ExpeditionRules& rules, int count) {
    const int limit = getVipAccByType(rules.vipLevel, VIP_ACC_TYPE::TRUST_LIMIT);
    return limit > 0 ? std::min(count, limit) : count;
}

// Awards merge only if id, isHero and isChest all agree: 2 and 3 of an item become 5, but the same
// item from a chest keeps its own entry. The color follows from id and isHero, so it needn't be
// compared.
void add(std::vector<CardAward>& awards, CardAward award) {
    const auto kindOf = [](const CardAward& each) { return std::tuple(each.id, each.isHero, each.isChest); };
    award.color = colorOfAward(award.id, award.isHero);
    if (const auto same = std::ranges::find(awards, kindOf(award), kindOf); same != awards.end())
        same->num += award.num;
    else
        awards.push_back(award);
}

void addChest(std::vector<CardAward>& awards, const auto& chest) {
    for (const auto* list : {&chest.item, &chest.money})
        for (const p_id_num& goods : *list) add(awards, {.id = goods.id, .num = goods.num, .isChest = true});
}

void addItems(std::vector<CardAward>& awards, const std::vector<p_id_num>& items) {
    for (const p_id_num& item : items) add(awards, {.id = item.id, .num = item.num});
}

// Everything runs downwards: color, then heroes before items, then the higher id, then chest goods
// first. Merged awards never tie, so the unstable sort still gives one fixed order.
bool sortDungeonItemList(const CardAward& a, const CardAward& b) {
    return std::tie(a.color, a.isHero, a.id, a.isChest) > std::tie(b.color, b.isHero, b.id, b.isChest);
}

std::vector<CardAward> sorted(std::vector<CardAward> awards) {
    std::ranges::sort(awards, sortDungeonItemList);
    return awards;
}

}  // namespace

std::vector<ExpeditionRules::MapEntry> getShowDungeonListByPage(const ExpeditionRules& rules, int kind, int page) {
    const ExpeditionPageRow* row = expeditionPageOf(kind, page);
    if (!row) {
        devLog("dungeonPage is nil. id: {}", kind * pagesOfAKind + page);
        return {};
    }
    std::vector<ExpeditionRules::MapEntry> entries;
    // Ids without a row are skipped. The last field is true only for the first entry that is kept.
    for (const int id : row->dungeon)
        if (const ExpeditionRow* dungeon = getDungeonCSVConfig(id))
            entries.push_back({dungeon, rules.isDungeonUnlock(id), rules.getDungeonStar(id), entries.empty()});
    return entries;
}

int getNextUnlockDungeonPage(const ExpeditionRules& rules, int kind, int page) {
    // The remainder strips the kind: a newest page of 2003 gives 3, so from page 3 the result is
    // min(4, 3) = 3.
    return std::min(page + 1, rules.getNewestUnlockDungeonPage(kind) % pagesOfAKind);
}

int getLastUnlockDungeonPage(int page) { return std::max(page - 1, 1); }

int getDefaultTrustCount(const ExpeditionRules& rules, const ExpeditionRow& dungeon) {
    const int free = freeSweepsLeft(rules.state, rules.vipLevel);
    int count = free > 0 ? free : dungeon.max_count - rules.getEnterDungeonCount(dungeon.id);
    count = std::min(count, rules.getRemainEnterDungeonCount(dungeon.id));
    // A dungeon that costs no energy must skip this division. With 20 energy at 6 a run, 3 runs
    // remain.
    if (dungeon.need_energy > 0) count = std::min(count, rules.state.curEnergy / dungeon.need_energy);
    // At least 1 is shown even if no entry or energy is left, so the result doesn't prove that a
    // run is possible.
    return heldToVipLimit(rules, std::max(count, 1));
}

int raisedTrustCount(const ExpeditionRules& rules, const ExpeditionRow& dungeon, int count) {
    // Measured against a full store, not just the energy at hand: at 6 a run and a maximum of 60,
    // the count can reach 10 while only 20 is held.
    if ((count + 1) * dungeon.need_energy > std::max(maxEnergy(rules.vipLevel), rules.state.curEnergy)) return count;
    return heldToVipLimit(rules, std::min(count + 1, rules.getRemainEnterDungeonCount(dungeon.id)));
}

std::vector<CardAward> awardsOf(const s2c_dungeon_result& result) {
    std::vector<CardAward> awards;
    for (const int type : result.heros) add(awards, {.id = type, .isHero = true});
    addItems(awards, result.item);
    return sorted(std::move(awards));
}

std::vector<CardAward> awardsOf(const s2c_dungeon_chest_result& chest) {
    std::vector<CardAward> awards;
    addChest(awards, chest);
    return sorted(std::move(awards));
}

// A sweep's `heros` also names the player's own heroes, by id, who have gained experience. They are no awards.
std::vector<CardAward> awardsOf(const s2c_dungeon_trust& sweep, const Village& sweeper) {
    std::vector<CardAward> awards;
    if (sweep.chest) addChest(awards, *sweep.chest);
    for (const std::int64_t hero : sweep.result.heros)
        if (!GetHeroData(sweeper, hero)) add(awards, {.id = static_cast<int>(hero), .isHero = true});
    addItems(awards, sweep.result.item);
    return sorted(std::move(awards));
}
