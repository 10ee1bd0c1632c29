/*
 * Looks up what a VIP level grants in the config table, with 0 wherever a row is lacking.
 */
#include "player/reward/vip.h"

#include "config/design_config.h"

// Also null if the next level has no row.
const VipRow* nextVipRow(int vipLevel) {
    return vipLevel < g_DesignConfig.max_vip_level ? g_CSVHashConfig.vip.find(vipLevel + 1) : nullptr;
}

// Level 0 or below reads row 99 + 1 = 100.
const VipRow* vipRowOf(int vipLevel) { return g_CSVHashConfig.vip.find(vipLevel > 0 ? vipLevel : topVipLevel + 1); }

int getVipAccByType(int vipLevel, VIP_ACC_TYPE type) {
    const VipRow* row = vipRowOf(vipLevel);
    if (!row) return 0;
    switch (type) {
        case VIP_ACC_TYPE::LEADER_LIMIT: return row->leader_acc;
        case VIP_ACC_TYPE::ENERGY_LIMIT: return row->energy_acc;
        case VIP_ACC_TYPE::TRUST_LIMIT: return 0;
        case VIP_ACC_TYPE::FREE_TRUST_COUNT: return row->free_trust;
        case VIP_ACC_TYPE::BUY_ENERGY_LIMIT: return row->buy_energy_count;
        case VIP_ACC_TYPE::BUY_PVP_LIMIT: return row->buy_pvp_count;
        case VIP_ACC_TYPE::GOD_MATERIAL: return row->god_material;
    }
    return 0;
}

int freeWheelSeconds(int vipLevel) {
    const VipRow* row = vipRowOf(vipLevel);
    // The column holds minutes: 30 gives 1800 seconds.
    return row ? row->free_lottery * 60 : 0;
}
