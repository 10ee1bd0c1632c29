/*
 * Turns the shots under way into a plain list for drawing, first those of units, then those of
 * buildings. Each gets its points and shares of the way for this step and the last, by elapsed
 * time or by recorded points.
 */
#include "battle/shots.h"

#include <algorithm>

#include "battle/battle.h"
#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"

namespace {

void placeByTime(ShotInFlight& shot, double flown, double flight) {
    // A flight of no length counts as finished, which also avoids a division by zero.
    const auto shareAt = [flight](double time) { return flight > 0 ? std::clamp(time / flight, 0.0, 1.0) : 1.0; };
    shot.lastShare = shareAt(flown - battleStep);
    shot.share = shareAt(flown);
    shot.lastAt = shot.from + (shot.to - shot.from) * shot.lastShare;
    shot.at = shot.from + (shot.to - shot.from) * shot.share;
}

void placeByPoints(ShotInFlight& shot, Offset lastAt, Offset at) {
    const auto shareAt = [&](Offset point) {
        const double flown = distance(shot.from, point);
        // The way may change while `to` moves, so the share is measured anew: 3 flown and 1 to go
        // make 0.75.
        return flown > 0 ? flown / (flown + distance(point, shot.to)) : 0;
    };
    shot.lastAt = lastAt;
    shot.at = at;
    shot.lastShare = shareAt(lastAt);
    shot.share = shareAt(at);
}

}  // namespace

void listShots(const BattleField& field, std::vector<ShotInFlight>& shots) {
    shots.clear();
    for (const SoldierShot& its : field.shots) {
        shots.push_back({its.id, its.shooter->name(), its.target->name(), its.from, its.to});
        placeByTime(shots.back(), its.time, its.length);
    }
    for (const auto& [id, building] : field.buildItemList)
        for (const BuildShot& its : building->attackDataList) {
            shots.push_back({its.id, building->name(), its.target->name(), its.from, its.pos});
            // Only a shot whose countdown has begun can be placed by time; otherwise its own
            // points decide.
            if (its.left < its.flight)
                placeByTime(shots.back(), its.flight - its.left, its.flight);
            else
                placeByPoints(shots.back(), its.lastAt, its.at);
        }
}
