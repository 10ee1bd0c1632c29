/*
 * Adds awards to an account. Each good is sorted by its id into village resources, experience,
 * honour, equipment or plain items, and goods with a count of zero or less are dropped before
 * that.
 */
#include "server/reward/grants.h"

#include "config/tables.h"
#include "hero/equipment.h"
#include "messages/chat.h"
#include "player/reward/awards.h"
#include "server/hero/smithy.h"
#include "server/world.h"

namespace server {
namespace {

constexpr int lastMoney = 9;

void gainPiece(EquipMgr& equips, const EquipRow& row) {
    // One past the greatest id in use, as the map is ordered: after 3 and 7 comes 8.
    const std::int64_t id = equips.empty() ? 1 : equips.rbegin()->first + 1;
    equips[id] = {.id = id, .type_id = row.id, .type = row.type, .color = row.color, .level = row.min_level};
}

void gain(Account& account, int item, int count) {
    if (item >= GOLD && item <= GEM) return allocResourse(account.village, {item, count});
    if (item == experienceItem) return gainExperience(account, count);
    if (item == honourItem) account.honor += count;
    // The money ids end here, so honour, added just above, doesn't become an item too.
    if (item <= lastMoney) return;
    const EquipRow* row = isPiece(item) ? g_CSVHashConfig.equip.find(item) : nullptr;
    if (!row) AddItemByID(account.village.items, item, count);
    for (int i = 0; row && i < count; ++i) gainPiece(account.village.equips, *row);
    if (row) dressHeroes(account);
}

}  // namespace

void gainExperience(Account& account, int amount) {
    account.exp += amount;
    // Pays for levels one at a time and keeps the rest: if levels 1 and 2 cost 100 and 150, then
    // 300 experience at level 1 leads to level 3 with 50 left. A missing row or a cost of 0 ends
    // the climb, and experience just piles up.
    for (const ExpRow* row = g_CSVHashConfig.exp.find(account.level); row && row->exp > 0 && account.exp >= row->exp;
         row = g_CSVHashConfig.exp.find(account.level)) {
        account.exp -= row->exp;
        ++account.level;
    }
}

bool canBeGranted(int item) {
    if (item > lastMoney) return GetItem(item) != nullptr;
    return (item >= GOLD && item <= experienceItem) || item == honourItem;
}

void grant(Account& account, const p_goods& goods) {
    if (goods.num > 0) gain(account, goods.type_id, goods.num);
}
void grant(Account& account, std::span<const p_goods> goods) {
    for (const p_goods& one : goods) grant(account, one);
}

void tellEverybody(Session& session, BroadcastType type, int item, int count) {
    session.world.pushToAll(s2c_chat_broadcast{
        .type = type, .params = {session.account->name, std::to_string(item), std::to_string(count)}});
}

}  // namespace server
