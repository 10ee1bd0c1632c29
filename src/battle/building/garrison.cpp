/*
 * Keeps stationed troops inside until a unit in the field's soldierList comes within the alarm
 * range, then lets them out as defenders. Once tick has set isOpen_ nothing here clears it. From
 * then on each pause counted in sinceLast_ ends in sendNext, which works through troops_ from the
 * front.
 */
#include "battle/building/garrison.h"

#include <algorithm>

#include "battle/battle_field.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"

namespace {
constexpr double townHallAlarm = 15;  // cells
}

Garrison::Garrison(BattleField& battle, const BuildRecord& record, const BuildRow& row)
    : Build_Class(battle, record, row),
      alarmRange_(record.bId == TOWN_HALL ? townHallAlarm * buildRangeRate : greatestRange),
      troops_(battle.garrisonOf(record.bId)) {
    // sendNext sends a man before it counts him off, so an entry of none would still yield one.
    std::erase_if(troops_, [](const p_troop_info& troop) { return troop.num <= 0; });
}

// A garrison sends out its men even when its building has fallen.
void Garrison::tick(double dt) {
    constexpr double pause = 0.3;
    if (lev == 0 || isSpent() || isFrozen()) return;
    if (!isOpen_) {
        isOpen_ = std::ranges::any_of(field.soldierList, [this](const SoldierBase* unit) { return sees(*unit); });
    } else if ((sinceLast_ += dt) >= pause) {
        sinceLast_ = 0;
        sendNext();
    }
}

bool Garrison::sees(const SoldierBase& unit) const { return distance(getPosition(), unit.getPosition()) < alarmRange_; }

void Garrison::sendNext() {
    if (troops_.empty()) return;
    p_troop_info& next = troops_.front();
    if (SoldierBase* unit = field.addSoldier(getBuildCenterPos(), next.type, DEFENDERS, next.level))
        unit->garrison = buildId;
    // Counts down even when addSoldier gave no unit, so a man who can't be placed doesn't hold up
    // those behind him.
    if (--next.num <= 0) troops_.erase(troops_.begin());
}

void Garrison::hash(StateHash& hash) const {
    Build_Class::hash(hash);
    hash(isOpen_, sinceLast_, troops_.size());
}
