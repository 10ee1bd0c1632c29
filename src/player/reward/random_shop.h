#pragma once

#include <functional>
#include <memory>

#include "messages/cardpvp.h"
#include "player/reward/awards.h"

class Handlers;
class Player;

// The goods that the server draws for a day. The shop and the arena sell from the same list.
constexpr int randomShopSlots = 10;
constexpr int itemOnSale = 2;  // `id_type` of a slot

void registerRandomShopHandlers(Handlers& handlers, Player& player);

// Only colours the price: the server decides. Any item may be the currency.
bool canAfford(const Player& player, const p_shop_slot& slot);

// Does nothing while another purchase waits. `busy` is kept until the answer. What isn't on sale any more was on the
// shelf of an earlier day: whoever shows it asks for today's.
void buyShopSlot(Player& player, const p_shop_slot& slot, std::shared_ptr<void> busy,
                 std::function<void(bool isBought)> answered);
