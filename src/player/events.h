#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "messages/common.h"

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
struct BuildingsReset {};  // several may stand elsewhere or have another server index: look at all of them again

struct SoldiersArrive {  // they walk from a building to their camp; from the camp itself when nobody trained them
    int type = 0, count = 0, level = 0;
    int fromServerId = 0, campServerId = 0;  // from 0: clan mates sent them, and they go into the clan castle
};
struct SoldiersLeave {
    int type = 0, count = 0;
    int campServerId = 0;
    bool donated = false;  // they walk off, the others just go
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

struct AttributesChanged {  // by the server; old and new values by ROLE_ATTR_KEY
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
struct WheelStopped {
    std::vector<int> wins;  // rows of roulette_lottery
};
struct LayoutsArrived {};

using Event = std::variant<Changed, LevelRose, BuildingAdded, BuildingGone, BuildingsReset, SoldiersArrive,
                           SoldiersLeave, ResearchDone, GuardHeroChanged, HeroEvolved, StarTried, AttributesChanged,
                           PlayerLevelRose, Gained, GiftOpened, Notice, Broadcast, WheelStopped, LayoutsArrived>;

// Listens to one kind: on<LevelRose>(event, [&](const LevelRose& rose) { ... });
template <class Kind>
void on(const Event& event, auto&& act) {
    if (const Kind* kind = std::get_if<Kind>(&event)) act(*kind);
}
