#pragma once

#include <string>

#include "engine/draw/geometry.h"

class Player;
struct BuildRecord;
struct BuildRow;

// Work whose time is shown above a building.
struct BuildJob {
    enum Kind { None, Upgrade, Removal, Production };
    Kind kind = None;
    int secondsLeft = 0;
    int percent = 0;     // of its bar
    bool waits = false;  // done, but nobody has room for what it made
    std::string icon;    // of what is produced
    friend bool operator==(const BuildJob&, const BuildJob&) = default;
};

// Everything that a building shows of its state. Whoever has the state fills it in; equal looks look the same.
struct BuildLook {
    int type = 0;          // ENUM_BUILD_TYPE, 900 and up obstacles
    int level = 0;         // 0 while it is built; it then looks like level 1
    bool broken = false;   // a sprung trap, the ruined clan castle
    bool working = false;  // its figure moves
    bool boosted = false;
    bool vacant = false;  // a hero hall that nobody guards
    int fill = 0;         // of a storage, 0 to 4
    BuildJob job;

    enum Tag { NoTag, NoResearch, NoSpell, CoolingDown, NoTraining, CampFull, CastleFull, MayRequest };
    Tag tag = NoTag;  // a word to the player
    enum Goods { Little, Ready, NoRoom };
    Goods goods = Little;    // of a producer: Ready to be collected, or no storage has room for them
    int held = 0, room = 0;  // shown behind its name, unless it has no room for anything
    int clanFlag = 0;        // on the clan castle; 0: none
    std::string clanName;
    int weaponType = 1;  // the attack mode of a tower that has two

    friend bool operator==(const BuildLook&, const BuildLook&) = default;
};

const BuildRow* buildRowOf(const BuildLook& look);     // null for what the tables don't know
int sideOf(const BuildLook& look);                     // of its plot, in cells
float nameHeight(const BuildLook& look);               // above the foot, clear of its roof
float tagHeight(const BuildLook& look);                // the lower edge of its tag above the foot
bool risesOver(const BuildLook& look, Vec2 fromFoot);  // whether its walls, roof or tag are seen at that point

BuildLook lookOf(const BuildRecord& record);  // without its work and signs, which the record alone doesn't tell

// How a building of an account looks now. Visitors see neither its work nor anything to do.
BuildLook lookOf(const Player& player, const BuildRecord& record, bool own = true);
