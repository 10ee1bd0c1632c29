#include "server/clan/clan.h"

#include <algorithm>
#include <ranges>
#include <tuple>
#include <utility>

#include "config/design_config.h"

namespace server {

const Clan* clanOf(World& world, const Account& account) {
    const Clan* clan = account.clan ? world.records<Clan>().find(account.clan->clan_id) : nullptr;
    return clan && clan->members.contains(account.id) ? clan : nullptr;
}

Clan* changeClanOf(World& world, const Account& account) {
    const Clan* clan = clanOf(world, account);
    return clan ? world.records<Clan>().change(clan->id) : nullptr;
}

bool areClanMates(const Account& one, const Account& other) {
    return one.clan && other.clan && one.clan->clan_id == other.clan->clan_id;
}

int jobOf(const Clan& clan, std::int64_t roleId) {
    const auto member = clan.members.find(roleId);
    return member == clan.members.end() ? NO_JOB : member->second.job;
}

std::int64_t highestOf(const Clan& clan) {
    const auto highest = std::ranges::min_element(clan.members, {}, [](const auto& entry) {
        const auto& [id, member] = entry;
        return std::tuple(member.job != LEADER, isNeighbour(id), member.job, member.since);
    });
    return highest == clan.members.end() ? 0 : highest->first;
}

bool hasPlayers(const Clan& clan) { return !std::ranges::all_of(std::views::keys(clan.members), isNeighbour); }

void enrol(Clan& clan, Account& account, ClanJob job, std::int64_t now) {
    clan.members[account.id] = {.job = job, .since = now};
    account.clan = p_clan_brief{clan.id, clan.name, clan.flag};
}

void strikeOff(Clan& clan, Account& account) {
    clan.members.erase(account.id);
    clan.troopRequests.erase(account.id);
    account.clan.reset();
}

void withdrawApplications(World& world, std::int64_t roleId) {
    auto clans = world.records<Clan>();
    for (const Clan* clan : clans.all())
        if (clan->applications.contains(roleId)) clans.change(clan->id)->applications.erase(roleId);
}

p_clan_info infoOf(World& world, const Clan& clan) {
    constexpr std::int64_t tagsBegin = 10'000'000;
    int trophies = 0;
    for (const auto& [id, member] : clan.members)
        if (const Account* account = world.accounts.find(id)) trophies += account->trophy;
    return {.clan_id = clan.id,
            .clan_name = clan.name,
            .clan_flag = clan.flag,
            .join_type = clan.joinType,
            .trophies = trophies,
            .member_num = static_cast<int>(clan.members.size()),
            .war_win = clan.warWins,
            .required_trophy = clan.requiredTrophies,
            .war_freq = clan.warFrequency,
            .clan_location = clan.location,
            .clan_tag = tagsBegin + clan.id,
            .announce = clan.announce,
            .battle_id = clan.battleId,
            .battle_start_time = clan.battleStartTime};
}

std::vector<p_clan_member> membersOf(World& world, const Clan& clan) {
    std::vector<p_clan_member> members;
    for (const auto& [id, member] : clan.members)
        if (const Account* account = world.accounts.find(id))
            members.push_back({.role_id = id,
                               .role_name = account->name,
                               .clan_job = member.job,
                               .level = account->level,
                               .trophy = account->trophy,
                               .donate_num = member.donated,
                               .recv_num = member.received});
    std::ranges::sort(members, {}, [](const p_clan_member& each) { return std::pair(-each.trophy, each.role_id); });
    int rank = 0;
    for (p_clan_member& member : members) {
        member.clan_idx = ++rank;
        if (const int before = clan.members.at(member.role_id).rankAtMidnight) member.delta = before - rank;
    }
    return members;
}

s2c_clan_basic_info recordOf(World& world, const Clan& clan) { return {infoOf(world, clan), membersOf(world, clan)}; }

s2c_chat_msg clanLine(const Clan& clan, int op, const Account& about, std::string actorName) {
    return {.op = op,
            .role_id = about.id,
            .role_name = about.name,
            .clan_job = jobOf(clan, about.id),
            .clan_name = clan.name,
            .param = std::move(actorName)};
}

void putIntoCastle(std::vector<p_troop_info>& castle, const p_donated_troop& troop) {
    for (p_troop_info& held : castle)
        if (held.type == troop.type && held.level == troop.level) {
            held.num += troop.num;
            return;
        }
    castle.push_back({troop.type, troop.num, troop.level});
}

int leftToGive(const s2c_clan_request_troops& request, std::int64_t donor) {
    int left = g_DesignConfig.reinforce_limit;
    for (const p_donated_troop& troop : request.troop_lst)
        if (troop.donate_role_id == donor) left -= troop.num;
    return left;
}

std::optional<ErrorCode> whyNotAdmitted(const Clan& clan, const Account& account) {
    if (!hasRebuiltCastle(account.village)) return ERROR_NO_CASTLE;
    if (clan.joinType == NOBODY) return ERROR_CLAN_CLOSED;
    if (std::ssize(clan.members) >= clanMemberLimit) return ERROR_CLAN_FULL;
    if (account.trophy < clan.requiredTrophies) return ERROR_TROPHIES;
    return std::nullopt;
}

}  // namespace server
