#pragma once

#include <variant>

#include "battle/loot.h"
#include "common/offset.h"

// Names a unit by its number in the fight or a building by its server index, whatever has become of it.
struct Fighter {
    enum Kind { None, Unit, Building } kind = None;
    int id = 0;
    explicit operator bool() const { return kind != None; }
    friend bool operator==(Fighter, Fighter) = default;
};

// What a fight tells whoever shows it: the moments that its state alone doesn't tell.
struct Placed {
    Fighter who;
};
struct Struck {  // it begins a blow or a shot
    Fighter who;
    Offset at;
};
struct Fired {  // the shot has left it
    Fighter who, target;
};
struct Landed {
    Fighter who;  // whose shot
    Offset at;
};
struct Hit {
    Fighter who;
    double damage = 0;
};
struct Died {
    Fighter who;
};
struct Revealed {
    Fighter who;
};
struct Chosen {  // units go for this building
    Fighter who;
};
struct Cast {  // a spell drops from above
    int type = 0;
    Offset at;
};
struct Bolted {  // a bolt falls
    Offset at;
};
struct Looted {
    Fighter from;
    Loot loot;
};
enum class BattleEnd { Destroyed = 1, OutOfTime, NothingLeft, Left };
struct Ended {
    BattleEnd reason;
};
using BattleEvent =
    std::variant<Placed, Struck, Fired, Landed, Hit, Died, Revealed, Chosen, Cast, Bolted, Looted, Ended>;
