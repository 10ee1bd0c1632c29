#include "server/grants.h"

#include <algorithm>

#include "config/tables.h"

namespace {

constexpr int playerExperience = 5, honour = 9, lastMoney = 9;
constexpr int firstPiece = 4000, lastPiece = 6000;

void gainPiece(Account& account, const EquipRow& row) {
    std::int64_t id = 0;
    for (const auto& piece : account.equips) id = std::max(id, piece.id);
    for (const auto& hero : account.heroes)
        for (const auto& piece : hero.equips) id = std::max(id, piece.id);
    account.equips.push_back({.id = id + 1, .type_id = row.id, .type = row.type, .color = row.color, .level = row.min_level});
}

void gainOne(Account& account, int item, int count) {
    if (item >= GOLD && item <= GEM) return allocResourse(account.village, {item, count});
    if (item == playerExperience) return gainExperience(account, count);
    if (item == honour) account.honor += count;
    if (item <= lastMoney) return;
    const EquipRow* row = item >= firstPiece && item <= lastPiece ? g_CSVHashConfig.equip.find(item) : nullptr;
    if (!row) account.village.items[item] += count;
    for (int i = 0; row && i < count; ++i) gainPiece(account, *row);
}

}  // namespace

void gainExperience(Account& account, int amount) {
    account.exp += amount;
    for (const ExpRow* row = g_CSVHashConfig.exp.find(account.level); row && row->exp > 0 && account.exp >= row->exp; row = g_CSVHashConfig.exp.find(account.level)) {
        account.exp -= row->exp;
        ++account.level;
    }
}

void grant(Account& account, std::span<const p_goods> goods) {
    for (const auto& [item, count] : goods)
        if (count > 0) gainOne(account, item, count);
}
