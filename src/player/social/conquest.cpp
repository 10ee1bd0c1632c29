/*
 * Tracks who rules the player and whom he rules, and puts the fights over it into words for a
 * given reader. The request at login brings the whole state, with which recv_slave_info replaces
 * the old; later pushes change single relations, taxes, troops and events in Conquest and announce
 * it under Topic::Conquest. Releasing a vassal and levying his taxes show their effect before the
 * server has answered, so both keep a copy of the relation to restore it from.
 */
#include "player/social/conquest.h"

#include <algorithm>

#include "common/constants_rules.h"
#include "common/constants_texts.h"
#include "core/log.h"
#include "guild/clan_rules.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/army/army_camps.h"
#include "player/player.h"
#include "player/reward/arrivals.h"

namespace {

SlaveRelation* findVassal(Player& player, std::int64_t slaveId) {
    // Casting const away is allowed here because the player passed in is not const. The pointer
    // holds only until slaveList is changed.
    return const_cast<SlaveRelation*>(getSlaveData(player, slaveId));
}

void dropVassal(Player& player, std::int64_t slaveId) {
    std::erase_if(player.of<Conquest>().slaveList, [&](const SlaveRelation& each) { return each.slave_id == slaveId; });
    changed(player, Topic::Conquest);
}

void setTaxes(SlaveRelation& relation, const std::vector<p_key_value>& taxes) {
    // Amounts replace the old ones. A resource that is not named keeps its amount, so clearing the
    // taxes takes three zeros.
    for (const auto [resource, amount] : taxes) {
        if (resource == GOLD) relation.taxes_gold = amount;
        if (resource == WATER) relation.taxes_water = amount;
        if (resource == OIL) relation.taxes_oil = amount;
    }
}

void recv_slave_info(Player& player, const s2c_slave_base_info& reply) {
    Conquest& conquest = player.of<Conquest>();
    // A master whose id is 0 means that the player has none.
    conquest.masterInfo = reply.master && reply.master->master_id ? reply.master : std::nullopt;
    conquest.slaveList = reply.slaves;
    std::erase_if(conquest.slaveList, [](const SlaveRelation& each) { return !each.master_id; });
    conquest.slaveEventList = reply.event_lst;
    changed(player, Topic::Conquest);
}

void recv_new_slave_info(Player& player, const SlaveRelation& relation) {
    if (!relation.master_id) return;
    Conquest& conquest = player.of<Conquest>();
    if (relation.master_id == player.pId) {
        // Removes an entry already held for this vassal, so that the new relation replaces it and
        // he is not listed twice.
        dropVassal(player, relation.slave_id);
        conquest.slaveList.push_back(relation);
    } else {
        // A relation with somebody else as master is taken as the player's own, and replaces the
        // master he had.
        conquest.masterInfo = relation;
    }
    changed(player, Topic::Conquest);
}

void recv_slave_event(Player& player, const SlaveEvent& event) {
    if (!event.event_type) return;
    Conquest& conquest = player.of<Conquest>();
    conquest.slaveEventList.push_back(event);
    setShowTishi(player, conquest.showTishiCount + 1);
}

void recv_slave_release(Player& player, std::int64_t slaveId) {
    if (slaveId == player.pId) player.of<Conquest>().masterInfo.reset();
    // Runs for the player's own id as well, since it also announces that the master is gone.
    dropVassal(player, slaveId);
}

// The troops of this message have no levels.
void station(SlaveRelation* vassal, const std::vector<p_troop_info>& troops) {
    if (!vassal) return;
    for (const p_troop_info& troop : troops) addTroops(vassal->station_troops, troop.type, troop.num, 1);
}

void recv_master_troops(Player& player, const s2c_slave_station_troops& reply) {
    // The troops leave the player's army even when the vassal is no longer listed; station then
    // does nothing.
    for (const p_troop_info& troop : reply.station_troops) removeSoldier(player, troop.type, troop.num, true);
    station(findVassal(player, reply.slave_id), reply.station_troops);
    changed(player, Topic::Conquest);
}

void recv_troops_change(Player& player, const s2c_slave_troops_change& push) {
    SlaveRelation* vassal = findVassal(player, push.slave_id);
    // This list replaces the garrison, whereas recv_master_troops adds to it.
    if (vassal) vassal->station_troops.clear();
    station(vassal, push.station_troops);
    changed(player, Topic::Conquest);
}

void recv_monster_resource_change(Player& player, const s2c_slave_taxes_change& push) {
    std::optional<SlaveRelation>& master = player.of<Conquest>().masterInfo;
    // The push can be about what the player owes as a vassal or what one of his own vassals owes,
    // so both places are looked at.
    if (push.slave_id == player.pId && master) setTaxes(*master, push.taxes);
    if (SlaveRelation* vassal = findVassal(player, push.slave_id)) setTaxes(*vassal, push.taxes);
    changed(player, Topic::Conquest);
}

void recv_request_help(const s2c_slave_request_help& call) {
    routineLog("收到奴隶请求帮助 {} {} {} {}", call.master_id, call.master_name, call.slave_id, call.slave_name);
}

EventWord named(const std::string& name) { return {name, true}; }

std::vector<EventWord> wordsOfConquest(const SlaveEvent& event, std::int64_t reader) {
    const EventWord attacker = named(event.role_name), vassal = named(event.slave_name);
    // The reader is the attacker, the one attacked, or the master whose vassal was attacked.
    // Anybody else gets no words.
    if (event.role_id == reader) return {{"奴役"}, vassal};
    if (event.slave_id == reader) return {attacker, {"对你进行的奴役"}};
    if (event.master_id == reader) return {attacker, {"奴役你的奴隶"}, vassal};
    return {};
}

std::vector<EventWord> wordsOfRevolt(const SlaveEvent& event, std::int64_t reader) {
    const EventWord attacker = named(event.role_name), vassal = named(event.slave_name);
    const EventWord master = named(event.master_name);
    if (event.role_id == reader) return {{"你反抗"}, master, {"的奴役"}};
    // Has to stand before the test for the master. If vassal 7 rises against master 9, role_id and
    // slave_id are both 7, and reader 9 is told of a revolt; the last test would tell him that 7
    // came to free 7.
    if (event.role_id == event.slave_id) return {vassal, {"反抗你的统治"}};
    if (event.slave_id == reader) return {attacker, {"帮助你反抗"}, master};
    if (event.master_id == reader) return {attacker, {"解救你的奴隶"}, vassal};
    return {};
}

std::vector<EventWord> wordsOfRelease(const SlaveEvent& event, std::int64_t reader) {
    if (event.master_id == reader) return {{"你释放了"}, named(event.slave_name)};
    if (event.slave_id == reader) return {{"你的主人"}, named(event.master_name), {"释放了你!"}};
    return {};
}

}  // namespace

const SlaveRelation* getSlaveData(const Player& player, std::int64_t slaveId) {
    const std::vector<SlaveRelation>& vassals = player.of<Conquest>().slaveList;
    const auto found = std::ranges::find(vassals, slaveId, &SlaveRelation::slave_id);
    return found == vassals.end() ? nullptr : &*found;
}

bool hasRoomForVassal(const Player& player) {
    // The number of vassals allowed comes from the row of the town hall's level, so the table
    // needs a row for each level that can occur.
    return std::ssize(player.of<Conquest>().slaveList) < jq_slave_config[player.buildModel.townHallLevel()].vassals;
}

int stationedHousing(const std::vector<p_troop_info>& troops) {
    int housing = 0;
    for (const p_troop_info& troop : troops) housing += housingOfTroop(troop.type, troop.level) * troop.num;
    return housing;
}

bool hasTaxes(const SlaveRelation& relation) {
    return relation.taxes_gold || relation.taxes_water || relation.taxes_oil;
}

std::vector<p_goods> taxesOf(const SlaveRelation& relation) {
    std::vector<p_goods> taxes{{GOLD, relation.taxes_gold}, {WATER, relation.taxes_water}, {OIL, relation.taxes_oil}};
    // Leaves out resources without an amount, so the list is empty when nothing is owed.
    std::erase_if(taxes, [](const p_goods& tax) { return tax.num <= 0; });
    return taxes;
}

void setShowTishi(Player& player, int unseenEvents) {
    // Takes the new total, not a step: recv_slave_event passes the old count plus one, and relies
    // on the announcement here for its event.
    player.of<Conquest>().showTishiCount = unseenEvents;
    changed(player, Topic::Conquest);
}

std::vector<EventWord> wordsOf(const SlaveEvent& event, std::int64_t reader) {
    // A release is no fight, so it returns before the outcome is added. For the other kinds the
    // outcome follows only if the event concerns the reader; otherwise the list stays empty.
    if (event.event_type == RELEASE_EVENT) return wordsOfRelease(event, reader);
    std::vector<EventWord> words;
    if (event.event_type == CONQUEST_EVENT) words = wordsOfConquest(event, reader);
    if (event.event_type == REVOLT_EVENT) words = wordsOfRevolt(event, reader);
    if (!words.empty()) words.push_back({event.star >= starsThatConquer ? "成功了!" : "失败了!"});
    return words;
}

// A refusal brings the vassal back, unless it says that he had gone already.
void send_release_slave(Player& player, std::int64_t slaveId) {
    const SlaveRelation* vassal = getSlaveData(player, slaveId);
    if (!vassal) return;
    // Copies the relation, because dropVassal below erases the one that the pointer refers to. On
    // a refusal the copy goes through recv_new_slave_info, which puts him at the end of the list.
    player.requests.request(c2s_slave_release{slaveId}).refused(player.life, [&player, kept = *vassal](int error) {
        if (error != ERROR_NOT_FOUND) recv_new_slave_info(player, kept);
    });
    dropVassal(player, slaveId);
}

void send_get_resource(Player& player, std::int64_t slaveId) {
    SlaveRelation* vassal = findVassal(player, slaveId);
    if (!vassal || !hasTaxes(*vassal)) return;
    // Both lambdas copy the amounts now, before they are set to zero below. With 300 gold owed,
    // the vassal shows 0 at once, and the player gains the 300 when the server accepts.
    player.requests.request(c2s_slave_levy_taxes{slaveId})
        .accepted(player.life, [&player, taxes = taxesOf(*vassal)] { gain(player, taxes); })
        .undo([before = *vassal](Player& later) {
            // Searches again by id, since the list may have changed while the request was under
            // way and the old pointer may no longer hold.
            SlaveRelation* still = findVassal(later, before.slave_id);
            if (!still || hasTaxes(*still)) return;  // the server has named the totals since
            setTaxes(*still, {{GOLD, before.taxes_gold}, {WATER, before.taxes_water}, {OIL, before.taxes_oil}});
            changed(later, Topic::Conquest);
        });
    // With the totals at zero, a second call stops at hasTaxes and does not ask for the same taxes
    // again.
    setTaxes(*vassal, {{GOLD, 0}, {WATER, 0}, {OIL, 0}});
    changed(player, Topic::Conquest);
}

void registerConquestHandlers(Handlers& handlers, Player& player) {
    // The pushes tell of single changes, so each login asks for the whole state they build on.
    player.atLogin.push_back([&] { player.requests.request(c2s_slave_base_info{}); });
    handlers.on<s2c_slave_base_info>([&](const auto& reply) { recv_slave_info(player, reply); });
    handlers.on<s2c_slave_new_relation>([&](const auto& push) { recv_new_slave_info(player, push.relation); });
    handlers.on<s2c_slave_fight_event>([&](const auto& push) { recv_slave_event(player, push.event); });
    handlers.on<s2c_slave_release>([&](const auto& push) { recv_slave_release(player, push.slave_id); });
    handlers.on<s2c_slave_station_troops>([&](const auto& reply) { recv_master_troops(player, reply); });
    handlers.on<s2c_slave_troops_change>([&](const auto& push) { recv_troops_change(player, push); });
    handlers.on<s2c_slave_taxes_change>([&](const auto& push) { recv_monster_resource_change(player, push); });
    handlers.on<s2c_slave_request_help>(recv_request_help);
}
