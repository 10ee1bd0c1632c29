#pragma once

#include <variant>

#include "battle/loot.h"
#include "battle/order/operation.h"
#include "common/grid.h"

// Names a unit by its number in the fight or a building by its server index, whatever has become of it.
struct Fighter {
    enum Kind { None, Unit, Building } kind = None;
    int id = 0;
    explicit operator bool() const { return kind != None; }
    friend bool operator==(Fighter, Fighter) = default;
};

// What a fight tells whoever shows it: the moments that its state alone doesn't tell, in their order.

struct Began {};    // scouting is over
struct Performed {  // the newest entry of the log
    Operation operation;
};
struct Placed {
    Fighter who;
};
struct Struck {  // a fighter begins a blow, a shot or a summoning
    Fighter who;
    Offset at;
    bool isCharged = false;  // the heavy blow of a hero who has gathered strength
};
struct Fired {  // a shot has left the fighter
    Fighter who, target;
    int shot = 0;  // as in ShotInFlight
};
struct Landed {
    Fighter who;  // whose shot
    Offset at;
    int shot = 0;  // 0: a blast without a shot, of a trap or a bomb carrier
};
struct Hit {
    Fighter who;
    double damage = 0;
};
struct Healed {
    Fighter who;
    double life = 0;
};
struct Frozen {
    Fighter who;
    double seconds = 0;
};
struct Died {
    Fighter who;
    bool isFlung = false;  // the unit's `movement` says where to
};
struct Buried {     // a tombstone stands where an attacker fell
    MapPoint cell;  // of the village
    int kind = 1;
};
struct Revealed {
    Fighter who;
};
struct Chosen {  // units go for this building
    Fighter who;
};
struct SpellTurned {  // each spell goes through these phases in this order; only Beats comes more than once
    enum Phase { Drops, Opens, Acts, Beats, Ends } phase = Drops;
    int spell = 0;  // tells it from the others of the fight
    int type = 0, level = 1;
    Offset at;
    int reach = 0;  // its square is 2 x reach - 1 village cells wide
};
struct SkillTurned {  // a skill also ends when its hero falls; only a storm outlasts him
    enum Phase { Begins, Beats, Ends } phase = Begins;
    Fighter who;
    Offset at;  // where the hero is; the beat of a frost shot is where it has landed
};
struct Bolted {  // a bolt falls
    Offset at;
    double seconds = 0;  // until it strikes
};
struct Looted {
    Fighter from;
    Loot loot;
};
struct StarsWon {
    int stars = 0;  // all so far
};
enum class BattleEnd { Destroyed = 1, OutOfTime, NothingLeft, Left };
struct Ended {  // the last event
    BattleEnd reason;
};
using BattleEvent = std::variant<Began, Performed, Placed, Struck, Fired, Landed, Hit, Healed, Frozen, Died, Buried,
                                 Revealed, Chosen, SpellTurned, SkillTurned, Bolted, Looted, StarsWon, Ended>;
