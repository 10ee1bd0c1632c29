// What players may know of one another: profiles and villages.
#include "hero/hero_store.h"
#include "server/clan/clan.h"
#include "server/reward/tallies.h"
#include "server/role/role_info.h"
#include "server/world.h"

namespace server {
namespace {

p_role_profile baseOf(World& world, const Account& account) {
    // Target 0 is the tally for all targets, so these two are the totals of raids and defences
    // won.
    p_role_profile base{.role_id = account.id,
                        .role_name = account.name,
                        .label = std::to_string(account.id),
                        .level = account.level,
                        .trophy = account.trophy,
                        .attack_won = counted(account, MissionType::Raid, 0),
                        .defence_won = counted(account, MissionType::Defence, 0)};
    // Without a clan the clan fields keep their defaults.
    if (const Clan* clan = clanOf(world, account)) {
        // at throws for an id that isn't there, so this relies on clanOf giving only a clan whose
        // members include the account.
        const ClanMember& member = clan->members.at(account.id);
        base.donate_num = member.donated;
        base.recv_num = member.received;
        base.clan_id = clan->id;
        base.clan_name = clan->name;
        base.clan_job = member.job;
        base.clan_flag = clan->flag;
    }
    return base;
}

// An id of 0 means a search by name. What is found is fetched again through current, and callers
// must be ready for null.
const Account* askedFor(Accounts& accounts, const auto& request) {
    const Account* found = request.id ? accounts.find(request.id) : accounts.findName(request.name);
    return found ? accounts.current(found->id) : nullptr;
}

void tell(Session& session, const c2s_role_profile& request) {
    const Account* asked = askedFor(session.accounts, request);
    if (!asked) return session.refuse(request, ERROR_NO_PLAYER);
    s2c_role_profile profile{
        .base_info = baseOf(session.world, *asked), .lab_info = asked->village.labMgr.technologyList, .hero_lst = {}};
    // A hero's record is made from the hero and his village together, so both are passed on.
    for (const auto& [id, hero] : asked->village.heroes) profile.hero_lst.push_back(recordOf(asked->village, hero));
    session.reply(profile);
}

// Finds the player as tell does, but answers through roleVisit, which leaves out hidden buildings.
void visit(Session& session, const c2s_role_visit& request) {
    const Account* host = askedFor(session.accounts, request);
    if (!host) return session.refuse(request, ERROR_NO_PLAYER);
    session.reply(roleVisit(*host));
}

}  // namespace

void serveProfiles(Desk& desk) {
    desk.on<c2s_role_profile>(tell);
    desk.on<c2s_role_visit>(visit);
}

}  // namespace server
