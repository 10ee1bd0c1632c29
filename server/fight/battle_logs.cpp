/*
 * Keeps two lists of past fights for a player, and sends them when the client asks. After a fight,
 * writeBattleLogs makes one entry for each side from the same outcome, and append stores it under
 * that side's id. An entry keeps its recording for as long as it stays in the list. The rest finds
 * entries, marks them as read, or withdraws the right to revenge.
 */
#include "server/fight/battle_logs.h"

#include <algorithm>
#include <cstdlib>

#include "server/fight/recordings.h"

namespace server {
namespace {

struct BattleLogs {
    static constexpr const char* savedAs = "battleLogs";

    std::int64_t id = 0;                          // the player's
    std::vector<p_battle_log> attacks, defences;  // the oldest first

    // `self` is deduced, so the same list of fields serves for reading a const record and for
    // filling one.
    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("attacks", self.attacks);
        field("defences", self.defences);
    }
};

// Creates the record if there is none, so it is for writing. Those who merely read use find or
// change, and treat a missing record as empty.
BattleLogs& logsOf(World& world, std::int64_t roleId) {
    auto records = world.records<BattleLogs>();
    BattleLogs* logs = records.change(roleId);
    return logs ? *logs : records.put({.id = roleId});
}

// Neighbours and the tutorial's targets read no logs, so they keep none.
void append(World& world, std::int64_t roleId, LogKind kind, const p_battle_log& log) {
    if (isNeighbour(roleId) || isTutorialTarget(roleId)) return;
    BattleLogs& logs = logsOf(world, roleId);
    std::vector<p_battle_log>& list = kind == LogKind::Attack ? logs.attacks : logs.defences;
    list.push_back(log);
    // Each entry holds the recording for itself, so a fight listed by both sides stays until both
    // have dropped it. The hold is taken here because the fight's own one is released once its
    // kind has settled.
    keepRecording(world, log.vedio_log_id);
    if (list.size() <= keptBattleLogs) return;
    // Must come before the erase, which destroys the entry that names the recording. One entry was
    // added, so removing one is enough to return to the limit.
    releaseRecording(world, list.front().vedio_log_id);
    list.erase(list.begin());
}

// `enemy` is the side opposite the list's owner. The outcome must have a battle, as loot and
// damage are read from it. The trophies lose their sign: -12 is logged as 12.
p_battle_log logAgainst(const BattleRecord& enemy, const FightOutcome& outcome, int trophies) {
    const Loot& loot = outcome.battle->field().getResourseList;
    return {.log_id = outcome.fight.recording,
            .vedio_log_id = outcome.fight.recording,
            .raid_time = outcome.time,
            .enemy_id = enemy.role_id,
            .enemy_name = enemy.role_name,
            .enemy_trophy = enemy.trophies,
            .enemy_clan_id = enemy.clan.clan_id,
            .enemy_clan_name = enemy.clan.clan_name,
            .enemy_clan_flag = enemy.clan.clan_flag,
            .loot_gold = loot.gold,
            .loot_water = loot.water,
            .loot_oil = loot.oil,
            .star = outcome.stars,
            .damage = outcome.battle->battleBroke(),
            .trophy = std::abs(trophies),
            .can_replay = true,
            .attacker_troops = troopsOfLog(outcome)};
}

void sendLogs(Session& session, const c2s_role_battle_log&) {
    s2c_role_battle_log reply;
    if (const BattleLogs* logs = session.world.records<BattleLogs>().find(session.account->id))
        reply = {logs->attacks, logs->defences};
    // Entries are written with can_replay true, so the answer is worked out at each request, in
    // the reply's copy and not in the stored log.
    for (auto* list : {&reply.attack_logs, &reply.defence_logs})
        for (p_battle_log& log : *list) log.can_replay = canReplay(session.world, log.vedio_log_id);
    session.reply(reply);
}

}  // namespace

void markBattleLogsRead(World& world, std::int64_t roleId) {
    BattleLogs* logs = world.records<BattleLogs>().change(roleId);
    if (!logs) return;
    for (auto* list : {&logs->attacks, &logs->defences})
        for (p_battle_log& log : *list) log.is_read = true;
}

// The pointer leads into the stored list. Appending or dropping an entry can make it invalid, so
// it mustn't be kept.
const p_battle_log* findBattleLog(World& world, std::int64_t roleId, LogKind kind, std::int64_t logId) {
    const BattleLogs* logs = world.records<BattleLogs>().find(roleId);
    if (!logs) return nullptr;
    const std::vector<p_battle_log>& list = kind == LogKind::Attack ? logs->attacks : logs->defences;
    const auto found = std::ranges::find(list, logId, &p_battle_log::log_id);
    return found == list.end() ? nullptr : &*found;
}

// Each side is told what it has won or lost.
void writeBattleLogs(Session& attacker, const FightOutcome& outcome, int trophies, std::int64_t avengedLog) {
    World& world = attacker.world;
    const std::int64_t id = attacker.account->id;
    const BattleSetup& setup = outcome.setup;
    const p_battle_log attack = logAgainst(setup.defender, outcome, trophies);
    attacker.push(s2c_role_new_battle_log{attack, avengedLog});
    append(world, id, LogKind::Attack, attack);

    // Starts from the opposite of the attacker's change and takes the defender's own trophies into
    // account, so the two logs needn't show the same number.
    p_battle_log defence = logAgainst(setup.attacker, outcome, trophyChange(-trophies, setup.defender.trophies));
    defence.can_revenge = true;
    append(world, outcome.fight.defender, LogKind::Defence, defence);

    if (!avengedLog) return;
    // The avenged fight was an attack on this player, so it stands among his defences. If it has
    // dropped out of the list by now, nothing is changed.
    for (p_battle_log& log : logsOf(world, id).defences)
        if (log.log_id == avengedLog) log.can_revenge = false;
}

std::vector<p_troop_info> troopsOfLog(const FightOutcome& outcome) {
    constexpr int clanTroops = 9999;
    const BattleRecord& army = outcome.setup.attacker;
    std::vector<p_troop_info> troops = outcome.deployed.used();
    // A hero is listed like a troop, under the id of his type and with the number 1. `at` throws
    // if a hero was sent who isn't in the recorded army.
    for (const std::int64_t id : outcome.deployed.sentHeroes())
        troops.push_back({.type = army.heroes.at(id).hero_typeid, .num = 1, .level = army.heroes.at(id).level});
    // Clan troops that came along and are no longer in hand have been deployed. They make one
    // entry, whose num carries the clan's flag instead of a count.
    if (!army.clanTroops.empty() && !outcome.deployed.hasClanTroops())
        troops.push_back({.type = clanTroops, .num = army.clan.clan_flag});
    return troops;
}

void serveBattleLogs(Desk& desk) { desk.on<c2s_role_battle_log>(sendLogs); }

}  // namespace server
