#include "guild/clan_requests.h"

#include <utility>

#include "config/design_config.h"
#include "guild/clan_records.h"
#include "guild/donations.h"
#include "guild/war/war_messages.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"

namespace {

// Members may come and go by the hundred a second. The first news of a second asks for the clan's record at once, and
// the next second begins with one request for all others.
struct NewsOfMembers {
    bool hasAsked = false, areMore = false;
};

void receive_guild_baseinfo(Player& player, const s2c_clan_basic_info& reply) {
    if (!reply.base_info) return;
    const p_clan_info& clan = *reply.base_info;
    AddGuildData(player, QorGuildData(reply));
    player.requests.redo<c2s_clan_modify_info>();
    const bool own = IsJoinGuild(player) && GetMyClanData(player)->info.ID == clan.clan_id;
    if (own) recv_camp_changed(player, p_clan_brief{clan.clan_id, clan.clan_name, clan.clan_flag});
    player.events(ClanRecordArrived{clan.clan_id, own});
    changed(player, Topic::ClanRecords);
}

void receive_guild_require_create(Player& player, const s2c_clan_create& reply) {
    request_guild_baseinfo(player, reply.clan_id);
    player.events(JoinedClan{reply.clan_id});
}

void receive_guild_modify_info(Player& player) {
    if (const QorGuildData* own = GetMyClanData(player)) request_guild_baseinfo(player, own->info.ID);
}

void takeSettings(Player& player, const c2s_clan_modify_info& settings) {
    const QorGuildData* own = GetMyClanData(player);
    if (!own) return;
    QorGuildData record = *own;
    record.info.Flag = settings.flag;
    record.info.Description = settings.announce;
    record.info.JoinType = settings.join_type;
    record.info.JoinTrophies = settings.require_trophy;
    record.info.WarFrequency = settings.war_freq;
    record.info.Location = settings.location;
    AddGuildData(player, std::move(record));
    changed(player, Topic::ClanRecords);
}

void leaveClan(Player& player, LeftClan how) {
    if (!player.clanData) return;  // some servers tell it twice
    ResignClan(player);
    forgetClansWars(player);
    recv_camp_changed(player, std::nullopt);
    player.events(how);
    changed(player, Topic::ClanRecords);
}

}  // namespace

void request_guild_baseinfo(Player& player, std::int64_t clanId) {
    if (clanId) player.requests.request(c2s_clan_basic_info{clanId});
}

void request_guild_resign(Player& player) { player.requests.request(c2s_clan_resign{}); }

void dealWithMember(Player& player, ClanDeal deal, std::int64_t roleId, ClanJob newJob) {
    player.requests.request(c2s_clan_deal{deal, roleId, newJob});
}

// The form sends all settings, so it must be filled with the latest ones: with older ones, a second change would undo
// the first.
void editClan(Player& player, const c2s_clan_modify_info& settings) {
    player.requests.request(settings).undo(receive_guild_modify_info).redo([settings](Player& later) {
        takeSettings(later, settings);
    });
    takeSettings(player, settings);
}

void request_guild_join(Player& player, std::int64_t clanId, std::string message) {
    if (!clanId) return;
    const QorGuildData* clan = GetGuildData(player, clanId);
    const bool waits = clan && clan->info.JoinType == ON_APPROVAL;
    player.requests.request(c2s_clan_join_request{clanId, std::move(message)}).accepted(player.life, [&player, waits] {
        if (waits) player.events(AppliedToClan{});
    });
}

void chat_msg_about_clan(Player& player, const s2c_chat_msg& line) {
    if (line.op < g_DesignConfig.chat_type_approved || line.op > g_DesignConfig.chat_type_lowered) return;
    const bool hasJoined = line.op <= g_DesignConfig.chat_type_joined && line.role_id == player.pId;
    NewsOfMembers& news = player.of<NewsOfMembers>();
    news.areMore = news.hasAsked && !hasJoined;
    news.hasAsked = true;
    if (!news.areMore) request_guild_baseinfo(player, line.clan_id);
    if (!hasJoined) return;
    request_clan_war_log(player);
    request_clan_war_info(player);
    player.events(JoinedClan{line.clan_id});
}

void clanTick(Player& player) {
    NewsOfMembers& news = player.of<NewsOfMembers>();
    const QorGuildData* own = GetMyClanData(player);  // none, if he has left since
    if (own && news.areMore) request_guild_baseinfo(player, own->info.ID);
    news = {.hasAsked = news.areMore};
}

void registerClanHandlers(Handlers& handlers, Player& player) {
    player.atLogin.push_back([&] {
        if (!player.clanData) return;
        request_guild_baseinfo(player, player.clanData->clan_id);
        request_clan_war_log(player);
        request_clan_war_info(player);
    });
    handlers.on<s2c_clan_basic_info>([&](const auto& reply) { receive_guild_baseinfo(player, reply); });
    handlers.on<s2c_clan_create>([&](const auto& reply) { receive_guild_require_create(player, reply); });
    handlers.on<s2c_clan_modify_info>([&](const auto&) { receive_guild_modify_info(player); });
    handlers.on<s2c_clan_resign>([&](const auto&) { leaveClan(player, {}); });
    handlers.on<s2c_notify_role_clan_msg>([&](const auto& notice) {
        if (!notice.clan_id) leaveClan(player, {.kicked = !player.requests.isPending<c2s_clan_resign>()});
    });
    registerDonationHandlers(handlers, player);
    registerClanWarHandlers(handlers, player);
}
