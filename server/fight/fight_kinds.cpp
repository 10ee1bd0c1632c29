#include <stdexcept>

#include "server/fight/fight.h"

// Every kind of fight, so that one which was open when the server stopped finds its settling again.
namespace server {

extern const FightKind raidKind, tutorialRaidKind, tutorialRepeatKind, revengeKind;
extern const FightKind expeditionKind;
extern const FightKind conquestKind, revoltKind, rescueKind, sparringKind;
extern const FightKind warAttackKind;

namespace {
const FightKind* const kinds[]{
    &raidKind,     &tutorialRaidKind, &tutorialRepeatKind, &revengeKind,  &expeditionKind,
    &conquestKind, &revoltKind,       &rescueKind,         &sparringKind, &warAttackKind,
};
}

const FightKind& fightKindOf(const Fight& fight) {
    for (const FightKind* kind : kinds)
        if (fight.kind == kind->name) return *kind;
    throw std::runtime_error("no kind of fight is called " + fight.kind);
}

}  // namespace server
