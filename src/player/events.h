#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "core/by_type.h"
#include "messages/common.h"

// Something that has happened to the account. Any struct will do, so a subject declares its own events beside its code.
// An Event only refers to that struct, so it is valid only while the listeners are called.
class Event {
public:
    template <class Kind>
    Event(const Kind& kind) : kind_(&kind), type_(typeKey<Kind>()) {}
    Event(const Event&) = delete;

    template <class Kind>
    const Kind* as() const {
        return type_ == typeKey<Kind>() ? static_cast<const Kind*>(kind_) : nullptr;
    }

private:
    const void* kind_;
    TypeKey type_;
};

// Listens to one kind: on<LevelRose>(event, [&](const LevelRose& rose) { ... });
template <class Kind>
void on(const Event& event, auto&& act) {
    if (const Kind* kind = event.as<Kind>()) act(*kind);
}

// What the account tells whoever shows it. Windows that care about a topic mark themselves stale and redraw once a
// frame.
enum class Topic {
    Account,    // name, level, trophies, gems, purses, shield: all that the HUD shows
    Buildings,  // levels, jobs, stocks
    Army,       // troops in the camps
    Training,
    Spells,
    Research,
    Layouts,
    SignIn,
    Missions,
    Activities,
    Vip,
    Clan,        // own clan, the time until the next request for troops
    ClanTroops,  // in the clan castle
    Conquest,
    Friends,
    Heroes,  // growth, halls, health, a proposed split
    Equips,
    Items,
    Wheel,
    Achievements,
    DailyTasks,
    Lottery,
    Expeditions,  // energy, stars, entries, chests
    Cards,        // team, formation, arena, world boss
    Mail,         // and the battle logs
    Chat,
    ClanRecords,  // of any clan that was looked at
    ClanWar,
};
struct Changed {
    Topic topic;
};

struct LevelRose {  // of a building; its upgrade or construction ended
    int serverId = 0, buildType = 0, level = 0;
};
struct BuildingAdded {
    int serverId = 0, buildType = 0;
};
struct BuildingGone {  // an obstacle, or a construction that was cancelled
    int serverId = 0, buildType = 0;
    int gems = 0;  // found under it
};
struct BuildingsReset {};  // buildings may have moved or changed their server index: look at all of them again

struct SoldiersArrive {  // they walk from a building to their camp, or appear at the camp when nobody trained them
    int type = 0, count = 0, level = 0;
    int fromServerId = 0, campServerId = 0;  // fromServerId 0: sent by clan mates, into the clan castle
};
struct SoldiersLeave {
    int type = 0, count = 0;
    int campServerId = 0;
    bool donated = false;  // donated troops walk off, all others vanish
};
struct ResearchDone {
    int type = 0, level = 0;
    bool paid = false;  // finished for gems
};
struct GuardHeroChanged {
    int hallServerId = 0;
    std::int64_t heroId = 0;  // 0: nobody guards the hall any more
};

struct HeroEvolved {
    std::int64_t heroId = 0;
};
struct StarTried {  // an attempt to raise a hero's stars
    std::int64_t heroId = 0;
    int outcome = 0;  // 1 a star by luck, 2 a star by full progress, else progress only
};

struct AttributesChanged {  // old and new values by ROLE_ATTR_KEY
    std::map<int, std::pair<int, int>> values;
};
struct PlayerLevelRose {
    int level = 0;
};
struct Gained {  // shown in the window of gained items
    std::vector<p_goods> goods;
};
struct GiftOpened {  // by a gift code
    std::vector<p_goods> goods;
};
struct Notice {  // a passing tip
    int tipId = 0;
};
struct Broadcast {  // a line for the ticker
    int type = 0;
    std::string text;
    std::vector<std::string> params;
};
struct LayoutsArrived {};
