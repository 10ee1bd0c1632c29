#pragma once

#include "common/game_types.h"
#include "messages/cardpvp.h"
#include "player/player.h"
#include "player/reward/awards.h"

constexpr int randomShopSlots = 10;
constexpr int itemOnSale = 2;  // `id_type` of a slot; other kinds are not shown

// Only to colour the price: the server decides. Any item may be the currency.
inline bool canAfford(const Player& player, const p_shop_slot& slot) {
    if (slot.money_type >= GOLD && slot.money_type <= GEM) return held(player, slot.money_type) >= slot.money;
    if (slot.money_type == honourItem) return player.honourValue >= slot.money;
    return GetItemNum(player.items, slot.money_type) >= slot.money;
}
