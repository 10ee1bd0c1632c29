// What masters and vassals do without a fight: taxes, stationed troops, release, the call for rescue.
#include "player/social/conquest.h"

#include "common/constants_rules.h"
#include "server/social/friendly_neighbours.h"
#include "server/social/friendships.h"
#include "server/social/vassals.h"
#include "server/village/army.h"

namespace server {
namespace {

Vassalage* ownVassal(Session& session, std::int64_t id) {
    const Vassalage* bond = vassalageOf(session.world, id);
    return bond && bond->master == session.account->id ? session.world.records<Vassalage>().change(id) : nullptr;
}

void tellRelations(Session& session, const c2s_slave_base_info&) {
    World& world = session.world;
    const std::int64_t id = session.account->id;
    s2c_slave_base_info info{.event_lst = eventsOf(world, id)};
    if (const Vassalage* own = vassalageOf(world, id)) info.master = relationFor(world, *own, id);
    for (const Vassalage* bond : vassalsOf(world, id)) info.slaves.push_back(relationFor(world, *bond, id));
    session.reply(info);
}

void tellTaxes(World& world, const Vassalage& bond) {
    if (!world.isOnline(bond.master) && !world.isOnline(bond.id)) return;
    const s2c_slave_taxes_change taxes{bond.id, taxesOf(world, bond)};
    for (const std::int64_t reader : {bond.master, bond.id}) world.push(reader, taxes);
}

void tellTaxesEachMinute(World& world, Span span) {
    if (span.from / 60 == span.now / 60) return;
    for (const Vassalage* bond : world.records<Vassalage>().all()) tellTaxes(world, *bond);
}

void levy(Session& session, const c2s_slave_levy_taxes& request) {
    Vassalage* bond = ownVassal(session, request.slave_id);
    if (!bond) return session.refuse(request, ERROR_NOT_FOUND);
    for (const auto [resource, amount] : taxesOf(session.world, *bond))
        allocResourse(session.account->village, {resource, amount});
    bond->leviedAt = session.now();
    session.reply(s2c_slave_levy_taxes{});
    tellTaxes(session.world, *bond);
}

void station(Session& session, const c2s_slave_station_troops& request) {
    Vassalage* bond = ownVassal(session, request.slave_id);
    if (!bond) return session.refuse(request, ERROR_NOT_FOUND);
    Village& village = session.account->village;
    Troops sent;
    for (const p_troop_info& troop : request.station_troops) {
        if (troop.num < 1 || takeTroops(village.armyCampMgr.troopList, troop.type, troop.num) < troop.num)
            return session.refuse(request, ERROR_NO_ARMY);
        const int level = getTechnologyLevelByType(village.labMgr, troop.type);
        addTroops(sent, troop.type, troop.num, level);
        addTroops(bond->stationed, troop.type, troop.num, level);
    }
    if (stationedHousing(bond->stationed) > jq_slave_config[village.buildModel.townHallLevel()].housing)
        return session.refuse(request, ERROR_PLACE);
    session.reply(s2c_slave_station_troops{bond->id, sent});
    tellArmy(session);
}

// `setFree` sends the reply: master and vassal both get the same message.
void release(Session& session, const c2s_slave_release& request) {
    if (!ownVassal(session, request.slave_id)) return session.refuse(request, ERROR_NOT_FOUND);
    const std::int64_t master = session.account->id;
    setFree(session.world, request.slave_id);
    recordEvent(session.world,
                {.event_type = RELEASE_EVENT, .role_id = master, .slave_id = request.slave_id, .master_id = master});
}

void callFriends(Session& session, const c2s_slave_request_help& request) {
    World& world = session.world;
    const Account& self = *session.account;
    Vassalage* bond = world.records<Vassalage>().change(self.id);
    if (!bond) return session.refuse(request, ERROR_NOT_FOUND);
    if (session.now() < bond->calledAt + secondsBetweenRescueCalls) return session.refuse(request, ERROR_COOLDOWN);
    bond->calledAt = session.now();
    const p_slave_relation relation = relationFor(world, *bond, self.id);
    session.reply(s2c_slave_request_help{relation.master_id, relation.master_name, self.id, self.name});
    for (const std::int64_t helper : self.of<Friendships>().friends)
        if (const auto call = callForRescue(world, self.id, helper))
            world.push(helper, s2c_friend_chat{self.id, self.name, self.vip_level, call->msg_type, call->msg});
    neighboursTryRescue(world, self.id);
}

// The client counts as news what is pushed.
void tellWhatWasMissed(Session& session) {
    for (const p_slave_event& event : eventsOf(session.world, session.account->id))
        if (event.timestamp >= session.account->last_logout_time) session.push(s2c_slave_fight_event{event});
}

// The vassals of a master whose account is damaged go free, as nobody could ever win a fight against him.
void freeVassalsOfTheLost(World& world) {
    for (const Vassalage* bond : world.records<Vassalage>().all())
        if (!world.accounts.find(bond->master)) setFree(world, bond->id);
}

}  // namespace

void serveConquest(Desk& desk) {
    desk.atStart(freeVassalsOfTheLost);
    desk.afterLogin(tellWhatWasMissed);
    desk.on<c2s_slave_base_info>(tellRelations);
    desk.on<c2s_slave_levy_taxes>(levy);
    desk.on<c2s_slave_station_troops>(station);
    desk.on<c2s_slave_release>(release);
    desk.on<c2s_slave_request_help>(callFriends);
    desk.asWorldTimePasses(tellTaxesEachMinute);
}

}  // namespace server
