#include "soldier/village_life.h"

#include <algorithm>

#include "common/constants_map.h"
#include "core/random.h"

VillageLife::VillageLife(MapArt& art, Random& random, const Player& player, VillageGround::Points points, bool own)
    : ground_(art, random, player, std::move(points)),
      own_(own),
      troops_(ground_),
      builders_(ground_,
                [this] {
                    if (struck) struck();
                }),
      villagers_(ground_, own),
      heroes_(ground_) {}

void VillageLife::follow(const Event& event) {
    stale_ = true;
    on<SoldiersArrive>(event, [&](const SoldiersArrive& arrival) { troops_.appendMapSoldier(arrival); });
    on<SoldiersLeave>(event, [&](const SoldiersLeave& departure) { troops_.removeMapSoldier(departure); });
    on<ResearchDone>(event, [&](const ResearchDone& done) { troops_.soldierLevelChange(done.type, done.level); });
    on<GuardHeroChanged>(
        event, [&](const GuardHeroChanged& change) { heroes_.changeGuardHero(change.hallServerId, change.heroId); });
}

void VillageLife::mainTick(double seconds, bool mayTalk) {
    if (std::exchange(stale_, false)) lookAround();
    soldierTick_ += seconds;
    if (soldierTick_ >= jq_config_soldier_move_time) {
        soldierTick_ = 0;
        walkCycle();
    }
    troops_.step(seconds);
    builders_.step(seconds);
    villagers_.step(seconds, mayTalk);
    heroes_.step(seconds);
}

void VillageLife::lookAround() {
    if (const auto moved = ground_.lookAgain(); !moved.empty()) {
        troops_.moved(moved);
        builders_.moved(moved);
        heroes_.moved(moved);
    }
    builders_.assign();
}

void VillageLife::walkCycle() {
    if (own_) heroes_.walkOne();
    troops_.walkSome(ground_.random.between(jq_config_soldier_move_count_min, jq_config_soldier_move_count_max));
    turnWeapon();
    stale_ = true;  // jobs also end without an event
}

void VillageLife::turnWeapon() {
    constexpr int turning[] = {CANNON, MORTAR, ARROW_TOWER, MAGE_TOWER, CROSSBOW_TOWER};
    std::vector<const BuildRecord*> weapons;
    for (const auto& [id, record] : ground_.player.buildModel.buildList)
        if (std::ranges::find(turning, record.bId) != std::end(turning)) weapons.push_back(&record);
    if (weapons.empty() || !playGuaAni) return;
    const BuildRecord& weapon = *ground_.random.pick(weapons);
    playGuaAni(weapon.serverId, ground_.random.between(1, weapon.bId == MORTAR ? 5 : 8));
}
