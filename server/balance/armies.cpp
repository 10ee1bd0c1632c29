#include "server/balance/armies.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "battle/unit/unit_types.h"
#include "player/army/spells.h"
#include "player/building/storage_rules.h"

namespace server::balance {

std::vector<int> troopsKnown(const Village& village) {
    std::vector<int> types;
    for (const p_technology& known : village.labMgr.technologyList)
        if (isTroop(known.type) && known.level > 0 &&
            std::ranges::any_of(village.buildModel.buildList, [&](const auto& entry) {
                const BuildRow* row = entry.second.lev > 0 ? entry.second.configData() : nullptr;
                return row && (row->id / 100 == BARRACK || row->id / 100 == DARK_BARRACKS) && makes(*row, known.type);
            }))
            types.push_back(known.type);
    return types;
}

Mix usualMix(const Village& village) {
    Mix mix;
    for (const int type : troopsKnown(village))
        mix.push_back({type, type == WALL_BREAKER || type == ROBBER ? 1 : type == GIANT ? 5 : 3});
    return mix;
}

Troops fullCamps(const Village& village, const Mix& mix) {
    int room = getTotalTroopCapacity(village),
        weights = std::accumulate(mix.begin(), mix.end(), 0, [](int sum, Share it) { return sum + it.weight; });
    Troops troops;
    // From the last types, which are the largest, to the first, which fill the rest.
    for (auto share = mix.rbegin(); share != mix.rend(); ++share) {
        const int housing = std::max(housingOf(village, share->type), 1);
        const int count = std::min(room / housing, (room * share->weight / weights + housing / 2) / housing);
        if (count > 0) addTroops(troops, share->type, count, getTechnologyLevelByType(village.labMgr, share->type));
        room -= count * housing;
        weights -= share->weight;
    }
    return troops;
}

Troops fullFactory(const Village& village) {
    const BuildRecord* factory = spellFactoryOf(village);
    const BuildRow* row = factory && factory->lev > 0 ? factory->configData() : nullptr;
    std::vector<int> types;
    for (const p_technology& known : village.labMgr.technologyList)
        if (row && isSpell(known.type) && known.level > 0 && makes(*row, known.type)) types.push_back(known.type);
    Troops spells;
    for (std::size_t i = 0; !types.empty() && std::cmp_less(i, getTotalCapacity(village)); ++i) {
        const int type = types[i % types.size()];
        addTroops(spells, type, 1, getTechnologyLevelByType(village.labMgr, type));
    }
    return spells;
}

void keepBestHeroes(BattleRecord& army, int halls) {
    while (std::ssize(army.heroes) > halls)
        army.heroes.erase(std::ranges::min_element(
            army.heroes, {}, [](const auto& entry) { return double(entry.second.hp) * entry.second.attack; }));
}

}  // namespace server::balance
