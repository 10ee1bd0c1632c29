/*
 * Handles the shop whose goods the server draws: whether a price can be paid, the purchase itself,
 * and the honour that either may cost. Honour is kept with the arena and changed through
 * addHonour, which takes a difference and not a total.
 */
#include "player/reward/random_shop.h"

#include "common/constants_texts.h"
#include "common/game_types.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/card/arena.h"
#include "player/player.h"

// A refresh of the goods may have cost honour: the list names what is left.
void registerRandomShopHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_card_pvp_shop>([&player](const auto& list) {
        // Turns the total into a difference: 80 named while 100 are held adds -20.
        if (list.honor) addHonour(player, *list.honor - player.of<Arena>().honourValue);
    });
}

bool canAfford(const Player& player, const p_shop_slot& slot) {
    if (slot.money_type >= GOLD && slot.money_type <= GEM) return held(player, slot.money_type) >= slot.money;
    if (slot.money_type == honourItem) return player.of<Arena>().honourValue >= slot.money;
    return GetItemNum(player.items, slot.money_type) >= slot.money;
}

// The server names the new total of every currency but honour.
void buyShopSlot(Player& player, const p_shop_slot& slot, std::shared_ptr<void> busy,
                 std::function<void(bool isBought)> answered) {
    // The callbacks copy `slot` and `answered`, since the answer comes after this call has
    // returned.
    player.requests.request(c2s_card_pvp_shopbuy{slot.id})
        .holds(std::move(busy))
        .then(player.life,
              [&player, slot, answered](const s2c_card_pvp_shopbuy& reply) {
                  if (!reply.is_success) return;
                  if (slot.money_type == honourItem) addHonour(player, -slot.money);
                  answered(true);
              })
        .refused(player.life, [answered](int error) {
            // Only this error reaches `answered`, as false.
            if (error == ERROR_NOT_FOUND) answered(false);
        });
}
