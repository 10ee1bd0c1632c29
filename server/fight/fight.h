#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "battle/battle.h"
#include "server/world.h"

// A player's fight from its opening to its settling. A feature describes its kind of fight once, names it in
// fight_kinds.cpp, and opens one whenever its rules allow:
//
//   const FightKind sparringKind{.name = "sparring", .type = BATTLE_TYPE::SecondRevolt, .settle = ...};
//   openFight(session, sparringKind, {.defender = defenderSide(other)});
//
// The client's operations, its result, a lost line and a restart are handled here, and end in one call of the kind's
// `settle` or `cancel`. What was deployed has left the attacker's account by then, and he is told all totals
// afterwards.
namespace server {

struct FightKind;

// The one fight that a player has open.
struct Fight {
    static constexpr const char* savedAs = "fight";

    std::int64_t id = 0;  // the attacker's
    std::string kind;
    std::int64_t defender = 0;   // role id; 0: nobody's village
    std::int64_t subject = 0;    // from its Opening
    std::int64_t recording = 0;  // holds both sides; also the key in the messages
    std::int64_t openedAt = 0;
    std::optional<std::int64_t> begunAt;
    int seed = 0;
    int heroHalls = 0, gems = 0;  // of the attacker at the opening
    std::string operations;       // those that were accepted

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("kind", self.kind);
        field("defender", self.defender);
        field("subject", self.subject);
        field("recording", self.recording);
        field("openedAt", self.openedAt);
        field("begunAt", self.begunAt);
        field("seed", self.seed);
        field("heroHalls", self.heroHalls);
        field("gems", self.gems);
        field("operations", self.operations);
    }
};

// How a fight has ended, by the server's own figures.
struct FightOutcome {
    const Fight& fight;
    const BattleSetup& setup;
    const Deployment& deployed;
    const Battle* battle = nullptr;  // as it ended; null for an expedition, whose stars are the client's word
    int stars = 0;
    std::vector<p_hero_life> heroes;  // of the attacker, those that were sent in
    std::int64_t time = 0;            // with `fight.recording`, what "replay_fight_vedio" asks by
};

struct FightKind {
    const char* name = "";  // saved with an open fight
    // Expedition is opened by "dungeon_fight", on the village of its subject. SecondRevolt costs no troops.
    BATTLE_TYPE type = BATTLE_TYPE::Raid;
    bool holdsDefender = false;  // his login waits, and nobody else can attack him
    bool isTimed = true;         // ends `longestOpenFight` after its opening; not where the tutorial holds the clock
    // The recording is dropped afterwards unless this keeps it (recordings.h).
    void (*settle)(Session& attacker, const FightOutcome& outcome) = nullptr;
    void (*cancel)(Session& attacker, const Fight& fight) = nullptr;  // nothing was deployed; may be null
};
const FightKind& fightKindOf(const Fight& fight);

struct Opening {
    p_role_battle_info defender = {};  // see sides.h; empty for an expedition
    std::int64_t subject = 0;          // what the kind needs to know again: a log, a war, an expedition
};
// Sends the fight to the client. One that the player still has open is broken off first.
void openFight(Session& attacker, const FightKind& kind, const Opening& opening);

const Fight* openFightOf(World& world, std::int64_t attacker);  // null: none
// Whether a message with this key speaks of that fight. One without a key means whichever is open.
bool isMeant(const Fight& fight, std::optional<std::int64_t> key);
bool isUnderAttack(World& world, std::int64_t defender);  // by a fight that holds him

// Ends the player's open fight, if any, as a lost line does: settled as it stands now, an expedition as lost.
void breakOffFight(Session& attacker);
// Likewise, but only when something was deployed. Such a fight changes accounts, so it is settled before the next
// opponent is chosen.
void leaveRunningFight(Session& session);

// Plays and settles the fight that a neighbour has just opened:
//   if (world.act(id, c2s_clan_war_attack{enemy})) fightAsNeighbour(world, id);
bool fightAsNeighbour(World& world, std::int64_t neighbour);

}  // namespace server
