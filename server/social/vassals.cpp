/*
 * Keeps the bond between a master and his vassal, and works out taxes and calls for rescue from
 * it. A bond is stored under the vassal's id, so he has one master at most; enthral first ends an
 * older bond through setFree, which also sends stationed troops home. Taxes and calls are not
 * stored as such but derived whenever somebody asks, from the bond, the buildings and the friend
 * lists. What happened is kept apart from this, in a log for each player.
 */
#include "server/social/vassals.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <string>

#include "player/building/storage_rules.h"
#include "player/card/arena_rules.h"
#include "player/social/friends.h"
#include "server/social/friendships.h"
#include "server/village/army.h"

namespace server {
namespace {

struct ConquestLog {
    static constexpr const char* savedAs = "conquestLog";

    std::int64_t id = 0;                // the player's
    std::vector<p_slave_event> events;  // the oldest first

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("events", self.events);
    }
};

std::string nameOf(World& world, std::int64_t roleId) {
    const Account* account = world.accounts.find(roleId);
    return account ? account->name : "";
}

// Adds up the buildings that produce this resource and have a configuration row. An unknown
// account produces nothing.
std::int64_t hourlyOutput(const Account* account, int resource) {
    std::int64_t output = 0;
    if (!account) return 0;
    for (const auto& [id, record] : account->village.buildModel.buildList)
        if (const BuildRow* row = resourceOfProducer(record.bId) == resource ? record.configData() : nullptr)
            output += outputAnHour(*row);
    return output;
}

// All of them, however full the camps are by now.
void comeHome(Session& master, const std::vector<p_troop_info>& troops) {
    Village& village = master.account->village;
    for (const p_troop_info& troop : troops) {
        const int level = getTechnologyLevelByType(village.labMgr, troop.type);  // may have risen meanwhile
        addTroops(village.armyCampMgr.troopList, troop.type, troop.num, level);
    }
    // Once, after all troops are back, so the master hears the final state.
    tellArmy(master);
}

}  // namespace

const Vassalage* vassalageOf(World& world, std::int64_t vassal) { return world.records<Vassalage>().find(vassal); }

std::vector<const Vassalage*> vassalsOf(World& world, std::int64_t master) {
    std::vector<const Vassalage*> bonds = world.records<Vassalage>().all();
    std::erase_if(bonds, [&](const Vassalage* bond) { return bond->master != master; });
    // The longest-held vassal comes first.
    std::ranges::sort(bonds, {}, &Vassalage::since);
    return bonds;
}

void enthral(World& world, std::int64_t master, std::int64_t vassal, std::int64_t battle) {
    // Has to come before the put: the new bond takes the same id, and with the old one would go
    // the record of the troops its master had stationed there.
    setFree(world, vassal);
    // The levy starts at the moment of conquest, so the new master can't tax time before it.
    const Vassalage& bond = world.records<Vassalage>().put(
        {.id = vassal, .master = master, .battle = battle, .since = world.now(), .leviedAt = world.now()});
    for (const std::int64_t reader : {master, vassal})
        world.push(reader, s2c_slave_new_relation{relationFor(world, bond, reader)});
}

// Everything here reads the bond, so it is erased last. Without a bond nothing happens, which lets
// enthral call this for anybody.
void setFree(World& world, std::int64_t vassal) {
    const Vassalage* bond = vassalageOf(world, vassal);
    if (!bond) return;
    for (const std::int64_t reader : {bond->master, vassal}) world.push(reader, s2c_slave_release{vassal});
    // callForRescue finds a call only while the bond exists, so the friends who saw it have to be
    // told before the erasure.
    for (const std::int64_t helper : friendsOf(world, vassal))  // his call has found its end
        if (callForRescue(world, vassal, helper)) world.push(helper, s2c_slave_against{bond->master, vassal});
    if (!bond->stationed.empty())
        world.workFor(bond->master, [&](Session& master) { comeHome(master, bond->stationed); });
    world.records<Vassalage>().erase(vassal);
}

std::vector<p_key_value> taxesOf(World& world, const Vassalage& bond) {
    // Counts the minute marks passed, not full spans of 60 seconds: from second 119 to second 121
    // is 2 - 1 = 1 minute. The clamp keeps the count from going below zero and stops it growing
    // after the longest time.
    const auto minutes = std::clamp<std::int64_t>(world.now() / 60 - bond.leviedAt / 60, 0, longestTaxTime / 60);
    std::vector<p_key_value> taxes;
    for (const int resource : {GOLD, WATER, OIL}) {
        // Multiplies before it divides, so that part of an hour isn't lost: 600 an hour over 90
        // minutes gives 600 * 90 / 60 = 900, and a tax of 20 percent on that is 180.
        const std::int64_t output = hourlyOutput(world.accounts.find(bond.id), resource) * minutes / 60;
        taxes.push_back({resource, static_cast<int>(output * taxPercent / 100)});
    }
    return taxes;
}

p_slave_relation relationFor(World& world, const Vassalage& bond, std::int64_t reader) {
    // Power and level describe the other side: the master reads about his vassal, anybody else
    // about the master.
    const Account* other = world.accounts.find(reader == bond.master ? bond.id : bond.master);
    const std::vector<p_key_value> taxes = taxesOf(world, bond);
    return {.master_id = bond.master,
            .master_name = nameOf(world, bond.master),
            .slave_id = bond.id,
            .slave_name = nameOf(world, bond.id),
            .battle_id = bond.battle,
            .conquer_time = bond.since,
            .taxes_gold = taxes[0].value,
            .taxes_water = taxes[1].value,
            .taxes_oil = taxes[2].value,
            .station_troops = bond.stationed,
            .fp = other ? fightPowerOf(other->village) : 0,
            .level = other ? other->level : 0};
}

std::optional<p_friend_msg> callForRescue(World& world, std::int64_t vassal, std::int64_t helper) {
    const Vassalage* bond = vassalageOf(world, vassal);
    // A calledAt of zero means that no call is open. The master himself is never asked to help
    // against himself.
    if (!bond || !bond->calledAt || bond->master == helper) return std::nullopt;
    const Account *caller = world.accounts.find(vassal), *called = world.accounts.find(helper);
    // Friendship has to hold in both directions, so the call vanishes for a helper as soon as
    // either one removes the other.
    if (!caller || !called || !listsAsFriend(*caller, helper) || !listsAsFriend(*called, vassal)) return std::nullopt;
    const auto townHallOf = [](const Account& each) { return each.village.buildModel.townHallLevel(); };
    const Account* master = world.accounts.find(bond->master);
    // A neighbour doesn't call a player whose town hall is lower than his master's: master 8 and
    // helper 7 gives no call, 8 and 8 does. The call of a real player reaches every mutual friend
    // but the master.
    if (isNeighbour(vassal) && master && townHallOf(*master) > townHallOf(*called)) return std::nullopt;
    // The master's id and name in one text, such as "42;Rook".
    const std::string text = fmt::format("{};{}", bond->master, nameOf(world, bond->master));
    return p_friend_msg{FRIEND_RESCUE_CALL, text, bond->calledAt};
}

void recordEvent(World& world, p_slave_event event) {
    // The caller supplies ids only; names and time are filled in here and stay as they were at the
    // event, even if somebody is renamed later.
    event.role_name = nameOf(world, event.role_id);
    event.slave_name = nameOf(world, event.slave_id);
    event.master_name = nameOf(world, event.master_id);
    event.timestamp = world.now();
    auto logs = world.records<ConquestLog>();
    // The set makes sure that one who appears in two roles gets the event once. An id of 0 stands
    // for nobody and is skipped, and neighbours keep no log.
    for (const std::int64_t reader : std::set{event.role_id, event.slave_id, event.master_id}) {
        if (!reader || isNeighbour(reader)) continue;
        ConquestLog* log = logs.change(reader);
        std::vector<p_slave_event>& events = (log ? *log : logs.put({.id = reader})).events;
        events.push_back(event);
        // One event was added, so removing the oldest restores the limit.
        if (events.size() > keptConquestEvents) events.erase(events.begin());
        world.push(reader, s2c_slave_fight_event{event});
    }
}

std::vector<p_slave_event> eventsOf(World& world, std::int64_t roleId) {
    const ConquestLog* log = world.records<ConquestLog>().find(roleId);
    return log ? log->events : std::vector<p_slave_event>{};
}

}  // namespace server
