// The way into an expedition's fight, and what it brings.
#include "server/card/dungeons.h"
#include "server/expedition/expeditions.h"
#include "server/fight/fight.h"
#include "server/fight/sides.h"

namespace server {
namespace {

// Only a victory takes energy and an entry. So both are checked once more at the end: a sweep may have used them up.
void settle(Session& session, const FightOutcome& outcome) {
    const int id = static_cast<int>(outcome.fight.subject);
    s2c_dungeon_result result{.dungeon_id = id};
    // The result sent without a victory, or when the entry is refused by now, names the dungeon
    // and no gain.
    if (outcome.stars > 0 && expeditionsOf(*session.account).canEnterDungeon(id, 1) == CAN_ENTER_DUNGEON::CAN_ENTER) {
        std::vector<std::int64_t> heroes;
        for (const p_hero_life& hero : outcome.heroes) heroes.push_back(hero.hero_id);
        result = winExpedition(session, id, outcome.stars, heroes);
    }
    session.push(result);
    tellExpeditions(session);
}

}  // namespace

// Without `extern` this constant would have internal linkage, and other files couldn't refer to
// it.
extern const FightKind expeditionKind{
    .name = "expedition", .type = BATTLE_TYPE::Expedition, .isTimed = false, .settle = settle};

namespace {

void enter(Session& session, const c2s_dungeon_enter& request) {
    if (request.with_cards.value_or(false)) return enterCardDungeon(session, request);
    const ExpeditionRow* row = getDungeonCSVConfig(request.dungeon_id);
    if (!row || !isOnTheMap(*row)) return session.refuse(request, ERROR_NOT_FOUND);
    // This check takes nothing yet: energy and the entry are booked by winExpedition when the
    // fight is settled.
    const CAN_ENTER_DUNGEON allowed = expeditionsOf(*session.account).canEnterDungeon(row->id, 1);
    if (allowed != CAN_ENTER_DUNGEON::CAN_ENTER) return session.refuse(request, errorOf(allowed));
    if (!hasArmy(*session.account)) return session.refuse(request, ERROR_NO_ARMY);
    // The subject is the dungeon's id, which settle reads back from the outcome. A fight that is
    // still open is broken off first.
    openFight(session, expeditionKind, {.subject = row->id});
}

void leave(Session& session, const c2s_dungeon_exit& request) {
    // An exit without a key may mean either kind of dungeon, so both are tried.
    if (!request.key) leaveCardDungeon(session);
    const Fight* fight = openFightOf(session.world, session.account->id);
    // With a key, the exit ends just the fight of that key, so a late exit can't end a newer
    // fight. The kinds are compared by address, which needs one object for each kind. Breaking off
    // settles the expedition with 0 stars.
    if (fight && &fightKindOf(*fight) == &expeditionKind && isMeant(*fight, request.key)) breakOffFight(session);
}

}  // namespace

void serveExpeditionFights(Desk& desk) {
    desk.on<c2s_dungeon_enter>(enter);
    desk.on<c2s_dungeon_exit>(leave);
}

}  // namespace server
