#pragma once

#include <vector>

#include "messages/role.h"

class Handlers;
class Player;

// The keys of "role_attr_change", which names new totals.
enum ROLE_ATTR_KEY {
    ATTR_GEM = 1,
    ATTR_GOLD,
    ATTR_WATER,
    ATTR_OIL,
    ATTR_TROPHY,
    ATTR_LEVEL,
    ATTR_EXP,
    ATTR_VIP = 13,
    ATTR_PAID,
    ATTR_PVP_TIMES,
    ATTR_PVP_BOUGHT,
    ATTR_LOTTERY,
    ATTR_DIAL,
    ATTR_FIRST_CHARGE,
    ATTR_SHIELD_END = 21  // in Unix seconds; on a slow line a shield begins later than the client has thought
};
constexpr int resourceOfKey(int key) { return key == ATTR_GEM ? 4 : key - 1; }  // RESOURCE_TYPE

int* attributeOf(Player& player, int key);  // null for purses, the VIP level and unknown keys

// The server's totals always win over what the client has reckoned.
void receive_attr_change(Player& player, const s2c_role_attr_change& change);
void receive_shop_attr_change(Player& player, const s2c_shop_resource& bought);
void receive_name_change(Player& player, const s2c_role_change_name& reply);
void UpgradeVipLevel(Player& player, int level);

void registerAttributeHandlers(Handlers& handlers, Player& player);
