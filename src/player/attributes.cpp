/*
 * Applies the totals and the name that the server sends to the player. Resources go through
 * setTotal, which books the difference, while plain numbers are written through the pointer from
 * attributeOf; the VIP level and the shield have their own rules. Once a message is applied, the
 * handlers announce the changed topic, and attribute changes also raise events with the values
 * before and after.
 */
#include "player/attributes.h"

#include <algorithm>

#include "common/sane.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/card/arena.h"
#include "player/player.h"
#include "player/reward/activities.h"
#include "player/reward/lottery.h"
#include "player/reward/vip.h"
#include "player/reward/wheel.h"
#include "player/shields.h"

namespace {

// Relies on the four purse keys following one another in the enum.
bool isPurse(int key) { return key >= ATTR_GEM && key <= ATTR_OIL; }

void setTotal(Player& player, int resource, int total) {
    // Held 500 and named 450, 50 are taken off; named 520, 20 are added. An equal total ends up as
    // a cost of 0.
    const int difference = saneAmount(total) - held(player, resource);
    if (difference > 0)
        allocResourse(player, {resource, difference});
    else
        costResourse(player, {resource, -difference});
    player.requests.totalNamed(resource);
}

}  // namespace

int* attributeOf(Player& player, int key) {
    switch (key) {
        case ATTR_TROPHY: return &player.trophy;
        case ATTR_LEVEL: return &player.lev;
        case ATTR_EXP: return &player.exp;
        case ATTR_PAID: return &player.of<Vip>().paySum;
        case ATTR_PVP_TIMES: return &player.of<Arena>().pvpTimes;
        case ATTR_PVP_BOUGHT: return &player.of<Arena>().pvpBuyTimes;
        case ATTR_LOTTERY: return &player.of<Lottery>().lotteryCount;
        case ATTR_DIAL: return &player.of<Wheel>().dialTimes;
        case ATTR_FIRST_CHARGE: return &player.of<Activities>().firstCharge;
        default: return nullptr;
    }
}

void receive_attr_change(Player& player, const s2c_role_attr_change& change) {
    AttributesChanged changes;
    // Kept because the loop may overwrite the level, and the event is for a rise only.
    const int levelBefore = player.lev;
    for (const auto& [key, value] : change.kvs) {
        int* field = attributeOf(player, key);
        // Has to be read before the branches below write the new value.
        const int before = isPurse(key) ? held(player, resourceOfKey(key)) : field ? *field : 0;
        if (isPurse(key))
            setTotal(player, resourceOfKey(key), value);
        else if (field)
            *field = value;
        else if (key == ATTR_VIP)
            UpgradeVipLevel(player, value);
        else if (key == ATTR_SHIELD_END) {
            const std::int64_t end = static_cast<std::uint32_t>(value);  // with a sign it would end in 2038
            // An end that has already passed clears the shield instead of being stored.
            player.of<Shields>().shield_time = end > player.serverTick ? end : noShield;
        }
        // Later keys, from the VIP level on, are applied but not reported in the event.
        if (key <= ATTR_EXP) changes.values[key] = {before, value};
    }
    // Topic and events wait until the loop is over, so that listeners find the whole message
    // applied.
    changed(player, Topic::Account);
    if (player.lev > levelBefore) player.events(PlayerLevelRose{player.lev});
    player.events(changes);
}

void receive_shop_attr_change(Player& player, const s2c_shop_resource& bought) {
    // Keys that aren't purses are ignored here.
    for (const auto& [key, value] : bought.kvs)
        if (isPurse(key)) setTotal(player, resourceOfKey(key), value);
    changed(player, Topic::Account);
}

void receive_name_change(Player& player, const s2c_role_change_name& reply) {
    player.name = reply.name;
    changed(player, Topic::Account);
}

void UpgradeVipLevel(Player& player, int level) {
    level = std::min(level, topVipLevel);
    Vip& vip = player.of<Vip>();
    // Adds an award for each level gained: from 2 to 5 these are 3, 4 and 5. A level that isn't
    // higher adds none.
    for (int reached = vip.vipLevel + 1; reached <= level; ++reached) vip.untakeVipAward.push_back(reached);
    vip.vipLevel = level;
    changed(player, Topic::Vip);
}

// The handlers keep a reference to the player, who has to outlive them.
void registerAttributeHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_role_attr_change>([&](const auto& change) { receive_attr_change(player, change); });
    handlers.on<s2c_shop_resource>([&](const auto& bought) { receive_shop_attr_change(player, bought); });
    handlers.on<s2c_role_change_name>([&](const auto& reply) { receive_name_change(player, reply); });
}
