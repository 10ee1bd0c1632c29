#include "guild/war/war_messages.h"

#include <algorithm>
#include <utility>

#include "common/user_config.h"
#include "config/design_config.h"
#include "core/log.h"
#include "guild/clan_records.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/army/army_camps.h"
#include "player/player.h"

namespace {

struct WarLogGrew {
    std::int64_t newestStart = 0;
};

QorClanWarDataManager& warsOf(Player& player) { return player.of<QorClanWarDataManager>(); }

void tell(Player& player, const ClanWarDataChanged& change) {
    player.events(change);
    changed(player, Topic::ClanWar);
}

void callAttention(Player& player) { set_btnStatus_ClanWar(player, g_DesignConfig.clan_war_warn_warn); }
void showAttacksLeft(Player& player, int left) { set_btnStatus_ClanWar(player, left ? std::to_string(left) : ""); }

QorGuildWarData& takeOrMake(Player& player, std::int64_t battleId) {
    if (!GetClanWarData(player, battleId)) warsOf(player).AddClanWarData(QorGuildWarData(battleId));
    return *warsOf(player).GetClanWarData(battleId);
}

// Whoever shows the war next finds no map, and asks for it again.
void forgetMap(QorGuildWarData& war) {
    war.setRosters({}, {});
    war.ClearEventInfo();
}

// A player who has gone over to the other clan sees the same war from the other side.
void setClans(QorGuildWarData& war, const p_clan_brief& mine, const p_clan_brief& enemy) {
    if (mine.clan_id && mine.clan_id == war.enemyClan.info.clan_id) forgetMap(war);
    war.myClan.info = mine;
    war.enemyClan.info = enemy;
}

void setCurrentWar(Player& player, std::int64_t battleId, int state, int joinNum) {
    if (QorGuildData* clan = GetMyClanData(player)) clan->SetClanWarInfo(state, joinNum);
    warsOf(player).SetCurClanWarID(battleId);
}

void receive_clan_war_log(Player& player, const s2c_clan_war_log& reply) {
    std::int64_t newestStart = 0;
    for (const p_war_log& log : reply.logs) {
        player.of<QorClanWarLog>().AddClanWarLog(log);
        if (log.battle_id <= 0) continue;
        QorGuildWarData& war = takeOrMake(player, log.battle_id);
        war.SetClanWarState(stateFinish);
        war.SetTimestampMatched(log.start_time);
        setClans(war, {log.clan_id, log.clan_name, log.clan_flag},
                 {log.enemy_clan_id, log.ememy_clan_name, log.enemy_clan_flag});
        newestStart = std::max(newestStart, log.start_time);
    }
    player.events(WarLogGrew{newestStart});
    changed(player, Topic::ClanWar);
}

void receive_clan_war_info(Player& player, const s2c_clan_war_info& reply) {
    setCurrentWar(player, reply.battle_id, reply.state, reply.join_num);
    if (reply.battle_id > 0) {
        QorGuildWarData& war = takeOrMake(player, reply.battle_id);
        war.SetClanWarState(reply.state);
        war.SetTimestampMatched(reply.matched_timestamp);
        setClans(war, player.clanData.value_or(war.myClan.info),
                 {reply.enemy_clan_id, reply.ememy_clan_name, reply.enemy_clan_flag});
        if (reply.state == stateFighting)
            showAttacksLeft(player, reply.attack_times);
        else if (isMatched(reply.state))
            callAttention(player);
    }
    tell(player, {.eventType = typeSimpleData, .battleID = reply.battle_id, .warState = reply.state});
}

// A war whose rosters never came has counted no stars, and its entry would read 0 to 0. The server's log is right.
void logFinishedWar(Player& player, const QorGuildWarData& war) {
    if (war.myClan.GetMemberNum() == 0) return request_clan_war_log(player);
    receive_clan_war_log(player, {{logEntryOf(war)}});
}

void enterState(Player& player, QorGuildWarData& war, int state) {
    war.SetClanWarState(state);
    if (state == stateFighting && war.IsMyClanMember(player.pId))
        showAttacksLeft(player, g_DesignConfig.clan_war_attack_time);
    else if (state == stateFighting || state == stateFinish)
        callAttention(player);
    if (state == stateFinish) logFinishedWar(player, war);
}

// The current war, if `owner` takes part in it.
QorGuildWarData* warWithCastleOf(Player& player, std::int64_t owner) {
    QorGuildWarData* war = warsOf(player).GetCurClanWarData();
    return war && war->GetClanMemberInfo(owner) ? war : nullptr;
}

void receive_clan_request_troops(Player& player, const s2c_clan_war_request_troops& push) {
    QorGuildWarData* war = warWithCastleOf(player, push.role_id);
    if (!war) return;
    war->RequestDonateInfo(push.role_id, push.msg);
    tell(player, {.eventType = typeUpdateDonateData, .roleID = push.role_id});
}

void receive_clan_war_kick_troop(Player& player, const s2c_clan_war_kick_troop& reply) {
    QorGuildWarData* war = warWithCastleOf(player, reply.role_id);
    if (!war) return;
    war->KickOutDonateInfo(reply.role_id, reply.troop_type, reply.troop_level);
    tell(player, {.eventType = typeUpdateDonateData, .roleID = reply.role_id});
}

void receive_clan_war_fight_start(Player& player, const s2c_clan_war_fight_start& push) {
    const QorGuildWarData* war = GetCurClanWarData(player);
    if (!war) return devLog("ERROE_WAR[09]:接收联盟战某成员开始攻击消息，但是当前本地没有联盟战数据");
    tell(player, {.eventType = typeUpdateWarAttackData, .battleID = war->GetClanWarID(), .fight = push});
}

void receive_clan_war_fight_cancel(Player& player, const s2c_clan_war_fight_cancel& push) {
    const QorGuildWarData* war = GetCurClanWarData(player);
    if (!war) return devLog("ERROE_WAR[10]:接收联盟战某成员取消攻击消息，但是当前本地没有联盟战数据");
    tell(player, {.eventType = typeCancelWarAttackData,
                  .battleID = war->GetClanWarID(),
                  .fight = {push.attack_role_id, push.attack_clan_id, push.defence_role_id, push.defence_clan_id}});
}

void receive_clan_war_fight_event(Player& player, const s2c_clan_war_fight_event& push) {
    QorGuildWarData* war = warsOf(player).GetCurClanWarData();
    if (!war) return devLog("ERROE_WAR[11]:接收联盟战战斗事件结果消息，但是当前本地没有联盟战数据");
    const p_war_event& event = push.war_event;
    war->AddEventInfo(event);
    if (event.attacker_id == player.pId && war->IsMyClanMember(player.pId) && war->GetClanWarState() == stateFighting)
        showAttacksLeft(player, war->attacksLeft(player.pId));
    tell(player,
         {.eventType = typeUpdateWarEventData, .battleID = war->GetClanWarID(), .defender_id = event.defender_id});
}

void receive_clan_war_reward(Player& player, const s2c_clan_war_reward& held) {
    const BuildRecord* found = player.buildModel.firstOf(CLAN_CASTLE);
    if (!found) return;
    BuildRecord& castle = *player.buildModel.find(found->serverId);
    castle.gold = std::max(held.gold, 0);
    castle.water = std::max(held.water, 0);
    castle.oil = std::max(held.oil, 0);
    changed(player, Topic::Buildings);
}

}  // namespace

const QorGuildWarData* GetClanWarData(const Player& player, std::int64_t battleId) {
    return player.of<QorClanWarDataManager>().GetClanWarData(battleId);
}

const QorGuildWarData* GetCurClanWarData(const Player& player) {
    return player.of<QorClanWarDataManager>().GetCurClanWarData();
}

void request_clan_war_info(Player& player) {
    if (!warsOf(player).DEBUG_SWITCH_LOCAL_CLAN_WAR) player.requests.request(c2s_clan_war_info{});
}

void request_clan_war_log(Player& player) { player.requests.request(c2s_clan_war_log{}); }

void request_clan_war_search_operate(Player& player, bool start) {
    player.requests.request(c2s_clan_deal{.operation = start ? DEAL_SEARCH_WAR : DEAL_STOP_SEARCH});
}

void request_clan_war_map(Player& player, std::int64_t battleId) {
    if (battleId) player.requests.request(c2s_clan_war_map{battleId});
}

void requestMissingRosters(Player& player, std::int64_t battleId) {
    const QorGuildWarData* war = GetClanWarData(player, battleId);
    if (!war || war->myClan.GetMemberNum() == 0) request_clan_war_map(player, battleId);
}

void requestWarTroops(Player& player, std::string text) {
    player.requests.request(c2s_clan_request_troops{WAR_CASTLE, std::move(text), false})
        .answeredBy<s2c_clan_war_request_troops>();
}

void donateWarTroop(Player& player, std::int64_t receiver, int troopType) {
    const int level = getTechnologyLevelByType(player.labMgr, troopType);
    player.requests.request(c2s_clan_donate_troops{WAR_CASTLE, receiver, {player.pId, troopType, 1, level}});
}

void kickWarTroop(Player& player, int troopType, int level) {
    player.requests.request(c2s_clan_war_kick_troop{troopType, level});
}

void set_btnStatus_ClanWar(Player& player, std::string text) {
    player.of<ClanWarBadge>().text = std::move(text);
    changed(player, Topic::ClanWar);
}

void forgetClansWars(Player& player) {
    player.of<QorClanWarLog>().Clear();
    // Should the player come back, the record would lack the attacks and donations in between: it asks for them anew.
    if (QorGuildWarData* war = warsOf(player).GetCurClanWarData()) forgetMap(*war);
    warsOf(player).SetCurClanWarID(0);
    set_btnStatus_ClanWar(player, "");
}

Connection rememberWarTimes(Player& player, Settings& settings) {
    return player.events.connect([&player, &settings](const Event& event) {
        ClanwarConfig times(settings);
        on<ClanWarDataChanged>(event, [&](const ClanWarDataChanged& change) {
            const QorGuildWarData* war = GetClanWarData(player, change.battleID);
            if (war && change.eventType == typeSimpleData)
                times.setClanWarStartTime(static_cast<double>(war->GetTimestampMatched()));
        });
        on<WarLogGrew>(event, [&](const WarLogGrew& log) {
            const auto newest = static_cast<double>(log.newestStart);
            if (times.getLatelyLogTime() >= newest) return;
            times.setLatelyLogTime(newest);
            callAttention(player);
        });
    });
}

void receive_clan_war_state(Player& player, const s2c_clan_war_state& push) {
    setCurrentWar(player, push.battle_id, push.state, push.join_num);
    if (QorGuildWarData* war = warsOf(player).GetCurClanWarData())
        enterState(player, *war, push.state);
    else if (isMatched(push.state))
        request_clan_war_info(player);
    tell(player, {.eventType = typeWarState, .battleID = push.battle_id, .warState = push.state});
}

void receive_clan_war_map(Player& player, const s2c_clan_war_map& reply) {
    if (!reply.battle_id) return devLog("ERROE_WAR[06]:接收到联盟战成员列表，但是联盟战ID为0");
    takeOrMake(player, reply.battle_id).setRosters(reply.member_lst, reply.enemy_member_lst);
    tell(player, {.eventType = typeMemberData, .battleID = reply.battle_id});
}

void receive_clan_war_event_info(Player& player, const s2c_clan_war_event_info& push) {
    if (!push.battle_id) return devLog("ERROE_WAR[07]:接收到联盟战战事信息列表，但是联盟战ID为0");
    QorGuildWarData& war = takeOrMake(player, push.battle_id);
    war.ClearEventInfo();
    for (const p_war_event& event : push.event_lst) war.AddEventInfo(event);
    tell(player, {.eventType = typeWarEventData, .battleID = push.battle_id});
}

void receive_clan_war_donate_troop_info(Player& player, const s2c_clan_war_donate_troop_info& push) {
    if (!push.battle_id) return devLog("ERROE_WAR[08]:接收到联盟战捐兵信息列表，但是联盟战ID为0");
    QorGuildWarData& war = takeOrMake(player, push.battle_id);
    war.ClearDonateInfo();
    for (const p_war_castle& castle : push.donate_info) war.AddDonateInfo(castle);
    tell(player, {.eventType = typeDonateData, .battleID = push.battle_id});
}

void receive_clan_war_update_donate(Player& player, const s2c_clan_update_donate& push) {
    QorGuildWarData* war = warWithCastleOf(player, push.role_id);
    if (!war) return;
    war->UpdateDonateInfo(push.role_id, push.troop);
    if (push.troop.donate_role_id == player.pId) removeSoldier(player, push.troop.type, push.troop.num, true);
    tell(player, {.eventType = typeUpdateDonateData, .roleID = push.role_id});
}

void registerClanWarHandlers(Handlers& handlers, Player& player) {
    const auto on = [&]<class M>(void (*receive)(Player&, const M&)) {
        handlers.on<M>([&player, receive](const M& message) { receive(player, message); });
    };
    on(receive_clan_war_log);
    on(receive_clan_war_info);
    on(receive_clan_war_state);
    on(receive_clan_war_map);
    on(receive_clan_war_event_info);
    on(receive_clan_war_donate_troop_info);
    on(receive_clan_request_troops);
    on(receive_clan_war_kick_troop);
    on(receive_clan_war_fight_start);
    on(receive_clan_war_fight_cancel);
    on(receive_clan_war_fight_event);
    on(receive_clan_war_reward);
}
