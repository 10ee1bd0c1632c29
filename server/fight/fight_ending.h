#pragma once

#include "server/fight/fight.h"

// For the services of this room: the ways in which an open fight ends. Each closes it and settles it once.
namespace server {

BattleSetup recordedSetup(World& world, const Fight& fight);  // for a replay under the attacker's limits
// What the accepted operations have left of the army.
Deployment deploymentOf(const BattleSetup& setup, const std::vector<Operation>& operations);

struct Verdict {
    int stars = 0, damage = 0;
    Loot loot;
    friend bool operator==(const Verdict&, const Verdict&) = default;
};
// Replays so many seconds, but at least up to the last operation. Empty when nothing was deployed.
std::optional<Verdict> endAfter(Session& attacker, std::int64_t seconds);
void endExpedition(Session& attacker, int stars, const std::vector<p_hero_life>& reportedHeroes);

}  // namespace server
