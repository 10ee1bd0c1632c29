// A clan lists its members, and each account names its clan. When the row of one of them was damaged, the other still
// knows: every start brings both in step again.
#include "server/clan/clan.h"

namespace server {
namespace {

void nameLeader(Clan& clan) {
    if (const std::int64_t highest = highestOf(clan)) clan.members.at(highest).job = LEADER;
}

void rejoin(World& world, Account& account) {
    auto clans = world.records<Clan>();
    const p_clan_brief named = *account.clan;
    Clan* clan = clans.change(named.clan_id);
    if (!clan) clan = &clans.put({.id = named.clan_id, .name = named.clan_name, .flag = named.clan_flag});
    enrol(*clan, account, MEMBER, world.now());
}

void bringInStep(World& world) {
    auto clans = world.records<Clan>();
    for (const Clan* clan : clans.all())
        for (const auto& [id, member] : clan->members)
            if (const Account* account = world.accounts.find(id); account && !clanOf(world, *account))
                world.accounts.change(id)->clan = p_clan_brief{clan->id, clan->name, clan->flag};
    for (const Account* account : world.accounts.all())
        if (account->clan && !clanOf(world, *account)) rejoin(world, *world.accounts.change(account->id));
    for (const Clan* clan : clans.all())
        if (jobOf(*clan, highestOf(*clan)) != LEADER) nameLeader(*clans.change(clan->id));
}

}  // namespace

void serveMemberships(Desk& desk) { desk.atStart(bringInStep); }

}  // namespace server
