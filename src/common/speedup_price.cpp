#include "common/speedup_price.h"

#include <algorithm>

#include "common/constants_rules.h"

namespace {

int activityOf(int buildType) {
    switch (buildType) {
        case BARRACK: return 200;
        case DARK_BARRACKS: return 201;
        case SPELL_FACTORY: return 202;
        case GOLD_MINE: return 203;
        case OIL_DRILL: return 204;
        default: return 0;
    }
}

std::optional<int> eventPrice(int buildType, const OpenActivities& open) {
    const auto activity = open.find(activityOf(buildType));
    return activity == open.end() ? std::nullopt : activity->second.parameter;
}

}  // namespace

int get_by_speedup_dem(int buildType, const OpenActivities& open) {
    return eventPrice(buildType, open).value_or(jq_config_by_speedup_dem);
}
int get_fs_speedup_dem(int buildType, const OpenActivities& open) {
    return eventPrice(buildType, open).value_or(jq_config_fs_speedup_dem);
}

int get_zy_speedup_dem(int level, int buildType, const OpenActivities& open) {
    const bool drill = buildType == OIL_DRILL;
    if (!drill && level <= 4) return 0;
    return eventPrice(buildType, open).value_or(drill ? level * 5 : std::min(level - jq_config_zy_speedup_dem, 10));
}
