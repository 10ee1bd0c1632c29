#pragma once

#include <vector>

#include "config/tables.h"

// What the player has paid, and what that has brought him.
struct Vip {
    int vipLevel = 0, paySum = 0;
    std::vector<int> untakeVipAward;  // levels reached whose award waits

    static void each(auto& self, auto&& field) {
        field("vipLevel", self.vipLevel);
        field("paySum", self.paySum);
        field("untakeVipAward", self.untakeVipAward);
    }
};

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

constexpr int sweepsWithoutLimit = 999;  // in `free_trust`
constexpr int topVipLevel = 99;          // row 100 holds what players without a level have

// The paid sum counts hundredths of a yuan; `condition` in the table whole ones.
constexpr int gemsForAYuan = 10, paidForAYuan = 100;
inline int paidSumFor(const VipRow& row) { return row.condition * paidForAYuan; }
inline double gemsToReach(const VipRow& row, int paySum) {
    return static_cast<double>(paidSumFor(row) - paySum) * gemsForAYuan / paidForAYuan;
}

const VipRow* nextVipRow(int vipLevel);  // null at the top
const VipRow* vipRowOf(int vipLevel);
int getVipAccByType(int vipLevel, VIP_ACC_TYPE type);
int freeWheelSeconds(int vipLevel);  // between two free turns of the lucky wheel
