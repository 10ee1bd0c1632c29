#include "guild/clan_records.h"

#include <utility>

#include "player/player.h"

namespace {

GuildInfo infoOf(const p_clan_info& clan) {
    return {.ID = clan.clan_id,
            .Name = clan.clan_name,
            .Description = clan.announce,
            .Flag = clan.clan_flag,
            .Trophies = clan.trophies,
            .WinTimes = clan.war_win,
            .MemberNum = clan.member_num,
            .JoinType = clan.join_type,
            .JoinTrophies = clan.required_trophy,
            .WarFrequency = clan.war_freq,
            .Location = clan.clan_location,
            .UniqueID = clan.clan_tag,
            .BattleId = clan.battle_id,
            .BattleStartTime = clan.battle_start_time};
}

bool isTooOld(const QorGuildDataManager::Cached& cached, const Clock& clock) {
    return clock.steady() - cached.storedAt > QorGuildDataManager::largestAge;
}

// The record says nothing of the war, so what was known of it stays.
void replaceOwn(std::optional<QorGuildData>& own, QorGuildData record) {
    if (own && own->info.ID == record.info.ID)
        if (const auto& war = own->GetClanWarInfo()) record.SetClanWarInfo(war->state, war->join_num);
    own = std::move(record);
}

}  // namespace

QorGuildData::QorGuildData(const s2c_clan_basic_info& reply) {
    if (reply.base_info) info = infoOf(*reply.base_info);
    for (const p_clan_member& member : reply.member_lst) AddMemberInfo(member);
}

void QorGuildData::AddMemberInfo(const p_clan_member& member) {
    std::erase_if(members_, [&](const auto& entry) { return entry.second.role_id == member.role_id; });
    members_[member.clan_idx] = member;
}

void QorGuildData::CountDonation(std::int64_t donor, std::int64_t receiver, int housing) {
    for (auto& [rank, member] : members_) {
        if (member.role_id == donor) member.donate_num += housing;
        if (member.role_id == receiver) member.recv_num += housing;
    }
}

const p_clan_member* QorGuildData::FindMemberInfo(std::int64_t roleId) const {
    for (const auto& [rank, member] : members_)
        if (member.role_id == roleId) return &member;
    return nullptr;
}

bool AddGuildData(Player& player, QorGuildData record) {
    const std::int64_t id = record.info.ID;
    if (!id) return false;
    auto& clans = player.of<QorGuildDataManager>();
    std::erase_if(clans.cached, [&](const auto& entry) { return isTooOld(entry.second, player.clock); });
    if (record.FindMemberInfo(player.pId)) replaceOwn(clans.own, record);
    clans.cached[id] = {std::move(record), player.clock.steady()};
    return true;
}

void RemoveGuildData(Player& player, std::int64_t clanId) { player.of<QorGuildDataManager>().cached.erase(clanId); }

void CountDonation(Player& player, std::int64_t donor, std::int64_t receiver, int housing) {
    auto& clans = player.of<QorGuildDataManager>();
    if (!clans.own) return;
    clans.own->CountDonation(donor, receiver, housing);
    if (const auto copy = clans.cached.find(clans.own->info.ID); copy != clans.cached.end())
        copy->second.record.CountDonation(donor, receiver, housing);
}

const QorGuildData* GetGuildData(const Player& player, std::int64_t clanId) {
    const auto& cached = player.of<QorGuildDataManager>().cached;
    const auto found = cached.find(clanId);
    return found == cached.end() || isTooOld(found->second, player.clock) ? nullptr : &found->second.record;
}

void ResignClan(Player& player) {
    auto& own = player.of<QorGuildDataManager>().own;
    if (own) RemoveGuildData(player, own->info.ID);
    own.reset();
}

const QorGuildData* GetMyClanData(const Player& player) {
    const auto& own = player.of<QorGuildDataManager>().own;
    return own ? &*own : nullptr;
}

QorGuildData* GetMyClanData(Player& player) { return const_cast<QorGuildData*>(GetMyClanData(std::as_const(player))); }

bool IsJoinGuild(const Player& player) { return GetMyClanData(player) != nullptr; }

int jobIn(const Player& player, std::int64_t clanId) {
    const QorGuildData* own = GetMyClanData(player);
    const p_clan_member* member = own && own->info.ID == clanId ? own->FindMemberInfo(player.pId) : nullptr;
    return member ? member->clan_job : NO_JOB;
}
