// What a clan's members may know of its wars.
#include "server/clan/war/war.h"

#include <algorithm>

#include "server/fight/recordings.h"
#include "server/role/role_info.h"
#include "server/village/war_base.h"

namespace server {
namespace {

// The war with this id, if the asker's clan fights or fought it; else null.
const War* warAskedFor(Session& session, std::int64_t warId) {
    const Clan* clan = clanOf(session.world, *session.account);
    const War* war = session.world.records<War>().find(warId);
    return clan && war && war->isOf(clan->id) ? war : nullptr;
}

void tellInfo(Session& session, const c2s_clan_war_info&) {
    const Clan* clan = clanOf(session.world, *session.account);
    session.reply(clan ? warInfoOf(session.world, *clan, session.account->id) : s2c_clan_war_info{});
}

void tellMap(Session& session, const c2s_clan_war_map& request) {
    const War* war = warAskedFor(session, request.battle_id);
    if (!war) return session.refuse(request, ERROR_NOT_FOUND);
    tellWarMap(session, *war, session.account->clan->clan_id);
}

void tellLog(Session& session, const c2s_clan_war_log&) {
    World& world = session.world;
    const Clan* clan = clanOf(world, *session.account);
    s2c_clan_war_log log;
    if (const ClanWars* wars = clan ? world.records<ClanWars>().find(clan->id) : nullptr)
        for (const std::int64_t id : wars->past)
            if (const War* war = world.records<War>().find(id)) log.logs.push_back(logEntryOf(seenBy(*war, clan->id)));
    session.reply(log);
}

void scout(Session& session, const c2s_clan_war_scout& request) {
    const War* war = warAskedFor(session, request.battle_id);
    const Account* owner = war && war->partyWith(request.role_id) ? session.accounts.current(request.role_id) : nullptr;
    if (!owner) return session.refuse(request, ERROR_NOT_FOUND);
    const s2c_role_visit seen = roleVisit(atWarBase(*owner));
    session.reply(s2c_clan_war_scout{owner->id, seen.building, seen.guard_heros});
}

}  // namespace

const p_war_member* WarParty::member(std::int64_t roleId) const {
    const auto found = std::ranges::find(roster, roleId, &p_war_member::role_id);
    return found == roster.end() ? nullptr : &*found;
}

const WarParty* War::partyWith(std::int64_t roleId) const {
    if (first.member(roleId)) return &first;
    return second.member(roleId) ? &second : nullptr;
}

void moveDates(War& war, const SetBack& clock) {
    const std::int64_t matchedAt = war.matchedAt;
    moveDates(layoutOf<War>(), &war, clock.now, clock.seconds);
    if (war.state != stateFinish) war.matchedAt = matchedAt - clock.seconds;
}

ClanWars& changeWarsOf(World& world, std::int64_t clanId) {
    auto records = world.records<ClanWars>();
    ClanWars* wars = records.change(clanId);
    return wars ? *wars : records.put({.id = clanId});
}

const War* currentWarOf(World& world, std::int64_t clanId) {
    const ClanWars* wars = world.records<ClanWars>().find(clanId);
    return wars ? world.records<War>().find(wars->current) : nullptr;
}

bool isAtWar(World& world, std::int64_t clanId) {
    const War* war = currentWarOf(world, clanId);
    return war && war->state != stateFinish;
}

const War* warFoughtBy(World& world, const Account& account) {
    const Clan* clan = clanOf(world, account);
    const War* war = clan ? currentWarOf(world, clan->id) : nullptr;
    return war && war->partyOf(clan->id).member(account.id) ? war : nullptr;
}

Account atWarBase(Account account) {
    Build_Model& model = account.village.buildModel;
    model.buildList = warBaseOf(model, account.layouts);
    model.tombList.clear();
    return account;
}

int warSizeOf(const Clan& clan) {
    return std::min(static_cast<int>(clan.members.size()) / warSizeStep * warSizeStep, largestWarSize);
}

s2c_clan_war_state warStateOf(World& world, const Clan& clan) {
    if (const War* war = currentWarOf(world, clan.id))
        return {war->state, war->id, static_cast<int>(war->first.roster.size())};
    const ClanWars* wars = world.records<ClanWars>().find(clan.id);
    if (wars && wars->searchingSince) return {.state = stateSearch, .join_num = warSizeOf(clan)};
    return {.state = wars && wars->searchFailed ? stateSearchFailed : stateIdle};
}

void tellWarState(World& world, std::int64_t clanId) {
    if (const Clan* clan = world.records<Clan>().find(clanId)) pushToClan(world, *clan, warStateOf(world, *clan));
}

s2c_clan_war_info warInfoOf(World& world, const Clan& clan, std::int64_t roleId) {
    const s2c_clan_war_state state = warStateOf(world, clan);
    const War* war = currentWarOf(world, clan.id);
    if (!war) return {.state = state.state, .join_num = state.join_num};
    const p_clan_brief& enemy = war->enemyOf(clan.id).clan;
    return {.state = state.state,
            .join_num = state.join_num,
            .battle_id = war->id,
            .matched_timestamp = war->matchedAt,
            .enemy_clan_id = enemy.clan_id,
            .ememy_clan_name = enemy.clan_name,
            .enemy_clan_flag = enemy.clan_flag,
            .attack_times = war->partyOf(clan.id).member(roleId) ? seenBy(*war, clan.id).attacksLeft(roleId) : 0};
}

// The client counts an attack only for those whom it knows, so the rosters go first.
void tellWarMap(Session& session, const War& war, std::int64_t clanId) {
    session.reply(s2c_clan_war_map{war.id, war.partyOf(clanId).roster, war.enemyOf(clanId).roster});
    s2c_clan_war_event_info attacks{war.id, war.events};
    for (p_war_event& attack : attacks.event_lst) attack.can_replay = canReplay(session.world, attack.id);
    session.push(attacks);
    s2c_clan_war_donate_troop_info castles{.battle_id = war.id};
    for (const auto& [owner, castle] : war.partyOf(clanId).castles) castles.donate_info.push_back(castle);
    session.push(castles);
}

QorGuildWarData seenBy(const War& war, std::int64_t clanId) {
    const WarParty &own = war.partyOf(clanId), &enemy = war.enemyOf(clanId);
    QorGuildWarData seen(war.id);
    seen.SetClanWarState(war.state);
    seen.SetTimestampMatched(war.matchedAt);
    seen.myClan.info = own.clan;
    seen.enemyClan.info = enemy.clan;
    seen.setRosters(own.roster, enemy.roster);
    for (const p_war_event& event : war.events) seen.AddEventInfo(event);
    return seen;
}

void serveWarRecords(Desk& desk) {
    desk.on<c2s_clan_war_info>(tellInfo);
    desk.on<c2s_clan_war_map>(tellMap);
    desk.on<c2s_clan_war_log>(tellLog);
    desk.on<c2s_clan_war_scout>(scout);
}

}  // namespace server
