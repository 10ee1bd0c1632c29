// Troops for the clan castle at home: asking for them, and giving them.
#include <algorithm>
#include <vector>

#include "common/constants_rules.h"
#include "server/clan/clan_mates.h"
#include "server/clan/war/war.h"
#include "server/reward/tallies.h"
#include "server/social/typed_text.h"
#include "server/village/army.h"

namespace server {
namespace {

// Serves requests for castle troops and donations to them, split by op_type between the castle at
// home, handled here, and the war castle, handed on to the war functions. ask stores an open
// request in the clan's troopRequests under the asker's id. give finds it by that id, moves troops
// from the donor's army into the asker's castle, and raises recv_num until it reaches require_num.
// The request is then erased, so a further donation needs a new one.
constexpr const char* requestCooldown = "cd_type_request_help";

int housingInCastle(const Account& account) {
    int housing = 0;
    for (const p_troop_info& troop : account.clan_troop) housing += troop.num * housingOfTroop(troop.type, troop.level);
    return housing;
}

// The client counts the waiting time from its tap, so it may be a moment ahead.
int secondsUntilNextRequest(const Account& account, std::int64_t now) {
    // If the cooldown were 600 and began at 1000, the wait at 1300 would be 298 and from 1598 on
    // 0. The upper bound keeps the wait within one full cooldown even when begtime lies ahead of
    // now.
    constexpr int grace = 2;
    const auto last = std::ranges::find(account.cooldowns, requestCooldown, &p_cooldown::type);
    if (last == account.cooldowns.end()) return 0;
    return static_cast<int>(std::clamp<std::int64_t>(last->begtime + jq_request_cd - grace - now, 0, jq_request_cd));
}

void startCooldown(Account& account, std::int64_t now) {
    // The search for the waiting time stops at the first entry of this type, so an old one left in
    // the list would hide the new start.
    std::erase_if(account.cooldowns, [](const p_cooldown& cooldown) { return cooldown.type == requestCooldown; });
    account.cooldowns.push_back({requestCooldown, 0, now});
}

void ask(Session& session, const c2s_clan_request_troops& request) {
    Account& account = *session.account;
    Clan* clan = changeClanOf(session.world, account);
    if (!clan) return session.refuse(request, ERROR_NO_CLAN);
    const int housing = castleHousing(account.village), held = housingInCastle(account);
    // Equality refuses too, so a castle with housing 0 is turned away even though it is empty.
    if (held >= housing) return session.refuse(request, ERROR_PLACE);
    if (const int wait = secondsUntilNextRequest(account, session.now())) {
        if (!request.cool_cd) return session.refuse(request, ERROR_COOLDOWN);
        // Paying is the last step that can refuse, so gems are not spent on a request that another
        // check turns down.
        if (session.refuses(request, spend(account.village, {GEM, priceOfRequest(wait)}))) return;
    }
    startCooldown(account, session.now());
    // Assignment replaces an earlier request of the same player, so he has one at most. recv_num
    // starts with the housing already held, which makes require_num minus recv_num the room still
    // free.
    clan->troopRequests[account.id] = {.role_id = account.id,
                                       .role_name = account.name,
                                       .clan_job = jobOf(*clan, account.id),
                                       .msg = tidied(request.msg, longestClanText),
                                       .require_num = housing,
                                       .recv_num = held,
                                       .request_time = session.now()};
    pushToClan(session.world, *clan, clan->troopRequests[account.id]);
    neighboursReinforce(session.world, *clan, account.id);
}

// The donor, and the level of his troops, come from the server's own records, whatever the request says.
void give(Session& session, const c2s_clan_donate_troops& request) {
    Account& donor = *session.account;
    Clan* clan = changeClanOf(session.world, donor);
    if (!clan) return session.refuse(request, ERROR_NO_CLAN);
    if (request.role_id == donor.id) return session.refuse(request, ERROR_RIGHT);
    const auto open = clan->troopRequests.find(request.role_id);
    Account* receiver = open == clan->troopRequests.end() ? nullptr : session.accounts.change(request.role_id);
    if (!receiver) return session.refuse(request, ERROR_NOT_FOUND);

    s2c_clan_request_troops& wanted = open->second;
    const int type = request.troops.type, count = request.troops.num;
    // The lower bound matters as much as the donor's limit: a negative count would lower recv_num
    // and the tallies below.
    if (count < 1 || count > leftToGive(wanted, donor.id)) return session.refuse(request, ERROR_COUNT);
    if (takeTroops(donor.village.armyCampMgr.troopList, type, count) < count)
        return session.refuse(request, ERROR_NOT_FOUND);
    const p_donated_troop troop{donor.id, type, count, getTechnologyLevelByType(donor.village.labMgr, type)};
    // Room is measured in housing, not in heads: 5 troops of housing 4 need 20, which fits when 10
    // of 30 are held but not when 15 are.
    const int housing = count * housingOfTroop(type, troop.level);
    if (wanted.recv_num + housing > wanted.require_num) return session.refuse(request, ERROR_PLACE);

    putIntoCastle(receiver->clan_troop, troop);
    wanted.troop_lst.push_back(troop);
    wanted.recv_num += housing;
    clan->members.at(donor.id).donated += housing;
    server::count(donor, MissionType::Donate, 0, housing);
    clan->members.at(receiver->id).received += housing;
    pushToClan(session.world, *clan, s2c_clan_update_donate{HOME_CASTLE, receiver->id, troop});
    tellArmy(session);

    const bool filled = wanted.recv_num == wanted.require_num;
    // The neighbour is prompted when the castle is full, or when this donor has reached his limit
    // although room remains.
    if (filled || !leftToGive(wanted, donor.id)) neighbourAsksAgain(session.world, *clan, receiver->id);
    // Erasing comes last because wanted refers into this entry.
    if (filled) clan->troopRequests.erase(open);
}

}  // namespace

void serveDonations(Desk& desk) {
    desk.on<c2s_clan_request_troops>([](Session& session, const c2s_clan_request_troops& request) {
        if (request.op_type == WAR_CASTLE) return askForWarTroops(session, request);
        if (request.op_type != HOME_CASTLE) return session.refuse(request, ERROR_UNKNOWN_REQUEST);
        ask(session, request);
    });
    desk.on<c2s_clan_donate_troops>([](Session& session, const c2s_clan_donate_troops& request) {
        if (request.op_type == WAR_CASTLE) return giveWarTroops(session, request);
        if (request.op_type != HOME_CASTLE) return session.refuse(request, ERROR_UNKNOWN_REQUEST);
        give(session, request);
    });
}

}  // namespace server
