// War castles on the preparation day: asking for troops, giving them, sending them away.
#include <ranges>

#include "config/design_config.h"
#include "server/clan/clan_mates.h"
#include "server/clan/war/war.h"
#include "server/reward/tallies.h"
#include "server/social/friendly_neighbours.h"
#include "server/social/typed_text.h"
#include "server/village/army.h"

namespace server {
namespace {

int roomIn(const p_war_castle& castle) {
    int room = castle.capacity;
    for (const p_donated_troop& troop : castle.castle_troops)
        room -= troop.num * housingOfTroop(troop.type, troop.level);
    return room;
}

// The side that the asker fights for, while it still prepares; null after a refusal.
template <class Request>
WarParty* preparingParty(Session& session, const Request& request) {
    const War* fought = warFoughtBy(session.world, *session.account);
    if (!fought || fought->state != statePrepare) {
        session.refuse(request, fought ? ERROR_CLOSED : ERROR_NOT_IN_WAR);
        return nullptr;
    }
    War& war = *session.world.records<War>().change(fought->id);
    return war.first.member(session.account->id) ? &war.first : &war.second;
}

bool giveOneTroop(World& world, std::int64_t neighbour, std::int64_t asker) {
    const Account* donor = world.accounts.current(neighbour);
    const War* war = donor ? warFoughtBy(world, *donor) : nullptr;
    const WarParty* party = war ? war->partyWith(asker) : nullptr;
    const int type = party ? largestTroopWithin(donor->village, roomIn(party->castles.at(asker))) : 0;
    return type && world.act(neighbour, c2s_clan_donate_troops{WAR_CASTLE, asker, {.type = type, .num = 1}});
}

void letNeighboursFill(World& world, const War& war, std::int64_t asker) {
    const auto mates = std::views::keys(war.partyWith(asker)->castles);
    std::vector<std::int64_t> first;  // nobody, once neighbours who wait would come too late
    if (world.now() + secondsLeftToPlayers + slowestAnswer < battleDayStart(war.matchedAt))
        first.assign(mates.begin(), mates.end());
    for (const std::int64_t mate : mates)
        if (isNeighbour(mate))
            helpUnlessPlayersDo(world, asker, first, [mate, asker](World& later) {
                for (int given = 0; given < g_DesignConfig.reinforce_limit; ++given)
                    if (!giveOneTroop(later, mate, asker)) break;
            });
}

// Troops that are sent away are lost: no donor gets them back.
void kick(Session& session, const c2s_clan_war_kick_troop& request) {
    WarParty* party = preparingParty(session, request);
    if (!party) return;
    std::vector<p_donated_troop>& troops = party->castles.at(session.account->id).castle_troops;
    const std::size_t before = troops.size();
    kickFromWarCastle(troops, request.troop_type, request.troop_level);
    if (troops.size() == before) return session.refuse(request, ERROR_NOT_FOUND);
    pushToParty(session.world, *party,
                s2c_clan_war_kick_troop{session.account->id, request.troop_type, request.troop_level});
}

}  // namespace

void askForWarTroops(Session& session, const c2s_clan_request_troops& request) {
    WarParty* party = preparingParty(session, request);
    if (!party) return;
    p_war_castle& castle = party->castles.at(session.account->id);
    castle.request_msg = tidied(request.msg, longestClanText);
    pushToParty(session.world, *party, s2c_clan_war_request_troops{castle.role_id, castle.request_msg});
    letNeighboursFill(session.world, *warFoughtBy(session.world, *session.account), castle.role_id);
}

void giveWarTroops(Session& session, const c2s_clan_donate_troops& request) {
    Account& donor = *session.account;
    WarParty* party = preparingParty(session, request);
    if (!party) return;
    if (request.role_id == donor.id) return session.refuse(request, ERROR_RIGHT);
    if (!party->member(request.role_id)) return session.refuse(request, ERROR_NO_PLAYER);

    p_war_castle& castle = party->castles.at(request.role_id);
    const int type = request.troops.type, count = request.troops.num;
    if (count < 1 || count > g_DesignConfig.reinforce_limit - unitsGivenBy(castle.castle_troops, donor.id))
        return session.refuse(request, ERROR_COUNT);
    if (takeTroops(donor.village.armyCampMgr.troopList, type, count) < count)
        return session.refuse(request, ERROR_NOT_FOUND);
    const p_donated_troop troop{donor.id, type, count, getTechnologyLevelByType(donor.village.labMgr, type)};
    addToWarCastle(castle.castle_troops, troop);
    if (roomIn(castle) < 0) return session.refuse(request, ERROR_PLACE);
    server::count(donor, MissionType::Donate, 0, count * housingOfTroop(type, troop.level));
    pushToParty(session.world, *party, s2c_clan_update_donate{WAR_CASTLE, castle.role_id, troop});
    tellArmy(session);
}

void serveWarCastles(Desk& desk) { desk.on<c2s_clan_war_kick_troop>(kick); }

}  // namespace server
