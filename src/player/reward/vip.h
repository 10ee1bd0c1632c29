#pragma once

#include "config/tables.h"

// What the VIP level adds to the limits of everybody.
enum class VIP_ACC_TYPE {
    LEADER_LIMIT = 1,
    ENERGY_LIMIT,
    TRUST_LIMIT,
    FREE_TRUST_COUNT,
    BUY_ENERGY_LIMIT,
    BUY_PVP_LIMIT,
    GOD_MATERIAL
};

constexpr int topVipLevel = 99;  // row 100 holds what players without a level have

const VipRow* vipRowOf(int vipLevel);
int getVipAccByType(int vipLevel, VIP_ACC_TYPE type);
int freeWheelSeconds(int vipLevel);  // between two free turns of the lucky wheel
