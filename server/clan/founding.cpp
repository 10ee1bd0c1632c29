// Founding a clan, and changing its settings.
#include <algorithm>

#include "config/design_config.h"
#include "config/tables.h"
#include "core/text.h"
#include "server/clan/clan_mates.h"
#include "server/role/names.h"
#include "server/social/typed_text.h"

namespace server {
namespace {

// Takes the settings from c2s_clan_create or c2s_clan_modify_info. False when one of them isn't on offer.
bool takeSettings(Clan& clan, const auto& request) {
    clan.flag = request.flag;
    clan.announce = tidied(request.announce, longestAnnouncement);
    clan.joinType = request.join_type;
    clan.requiredTrophies = request.require_trophy;
    clan.warFrequency = request.war_freq;
    clan.location = request.location;
    // A setting counts as on offer when the config tables know it: the flag must be found, and the
    // other three must have a text that isn't empty. Both trophy bounds are themselves allowed.
    return g_CSVHashConfig.clanflag.find(clan.flag) && !GetClanJoinType(clan.joinType).empty() &&
           !GetClanWarFrequency(clan.warFrequency).empty() && !GetClanLocation(clan.location).empty() &&
           clan.requiredTrophies >= ClanJoinMinTrophiesSet && clan.requiredTrophies <= ClanJoinMaxTrophiesSet;
}

bool isFreeName(World& world, const std::string& name) {
    // The comparison is exact, so two names that differ only in case don't count as the same here.
    return faultOfClanName(name).empty() && isFitName(name) &&
           std::ranges::none_of(world.records<Clan>().all(), [&](const Clan* clan) { return clan->name == name; });
}

void found(Session& session, const c2s_clan_create& request) {
    World& world = session.world;
    Account& founder = *session.account;
    // The trimmed name is both the one checked and the one stored, so spaces around it can't make
    // a taken name look free. Until add, this clan is only a local value, and a refusal leaves no
    // record behind.
    Clan wanted{.name = std::string(trimmed(request.name))};
    if (clanOf(world, founder)) return session.refuse(request, ERROR_IN_CLAN);
    if (!hasRebuiltCastle(founder.village)) return session.refuse(request, ERROR_NO_CASTLE);
    if (!isFreeName(world, wanted.name)) return session.refuse(request, ERROR_NAME);
    if (!takeSettings(wanted, request)) return session.refuse(request, ERROR_NOT_FOUND);
    // The gold is taken after every other check has passed, as nothing below can refuse any more.
    if (session.refuses(request, spend(founder.village, {GOLD, g_DesignConfig.clan_create_expend_money}))) return;

    // wanted is moved from here, so the steps below must use the stored clan, which also supplies
    // the id.
    Clan& clan = world.records<Clan>().add(std::move(wanted));
    enrol(clan, founder, LEADER, session.now());
    withdrawApplications(world, founder.id);
    session.reply(s2c_clan_create{clan.id});
    neighboursApplyTo(world, clan);
}

void edit(Session& session, const c2s_clan_modify_info& request) {
    World& world = session.world;
    Clan* clan = changeClanOf(world, *session.account);
    if (!clan) return session.refuse(request, ERROR_NO_CLAN);
    if (!mayEditClan(jobOf(*clan, session.account->id))) return session.refuse(request, ERROR_RIGHT);
    // Here the settings go straight into the clan's own record, not into a local value as in
    // found, so membership and the right to edit have to be settled first.
    if (!takeSettings(*clan, request)) return session.refuse(request, ERROR_NOT_FOUND);

    // No line of the chat tells of new settings, so the other members are sent the clan's record.
    const s2c_clan_basic_info record = recordOf(world, *clan);
    for (const auto& [id, member] : clan->members) {
        // Each account carries its own copy of the clan's name and flag, which would go on showing
        // the old flag if it weren't rewritten. A member whose account can't be had is skipped
        // here but is still sent the record.
        if (Account* account = world.accounts.change(id))
            account->clan = p_clan_brief{clan->id, clan->name, clan->flag};
        if (id != session.account->id) world.push(id, record);
    }
    session.reply(s2c_clan_modify_info{});
    neighboursApplyTo(world, *clan);
}

}  // namespace

void serveFounding(Desk& desk) {
    desk.on<c2s_clan_create>(found);
    desk.on<c2s_clan_modify_info>(edit);
}

}  // namespace server
