#include "player/village.h"

#include "common/sane.h"
#include "player/building/storage_rules.h"

int held(const Village& village, int resource) {
    switch (resource) {
        case GOLD: return village.gold;
        case WATER: return village.water;
        case OIL: return village.oil;
        case GEM: return village.gem;
        default: return 0;
    }
}

bool isPurseFull(const Village& village, int resource) {
    return held(village, resource) >= getAllRam(village.buildModel.buildList)[resource - GOLD];
}

Missing checkResourseEnough(const Village& village, Cost cost) {
    const int lacking = saneAmount(std::int64_t{cost.amount} - held(village, cost.type));
    if (lacking <= 0) return {};
    return {cost.type == GEM ? Missing::Gems : Missing::Resource, cost.type, lacking};
}

void costResourse(Village& village, Cost cost) {
    if (cost.amount <= 0) return;
    if (cost.type == GEM) {
        village.gem = saneAmount(std::int64_t{village.gem} - cost.amount);
        return;
    }
    payResourse(village.buildModel.buildList, cost.type, cost.amount);
    resetPlayerResourse(village);
}

Missing spend(Village& village, Cost price) {
    const Missing missing = checkResourseEnough(village, price);
    if (!missing) costResourse(village, price);
    return missing;
}

void allocResourse(Village& village, Cost gain) {
    if (gain.amount <= 0) return;
    if (gain.type == GEM) {
        village.gem = saneAmount(std::int64_t{village.gem} + gain.amount);
        return;
    }
    allocResourse(village.buildModel.buildList, gain.type, gain.amount);
    resetPlayerResourse(village);
}

void resetPlayerResourse(Village& village) {
    const auto [gold, water, oil] = getAllResourse(village.buildModel.buildList);
    village.gold = gold;
    village.water = water;
    village.oil = oil;
}
