// Into a clan, at once or by an application, and out of it.
#include <utility>

#include "config/design_config.h"
#include "server/clan/clan_mates.h"
#include "server/social/clan_chat.h"
#include "server/social/typed_text.h"

namespace server {
namespace {

// Brings players into a clan and lets them leave. join admits at once where anyone may enter;
// otherwise it leaves an application in the clan, keyed by the applicant's id, until answer takes
// it out. Both ways end in admit, which enrols the player, withdraws his applications, and tells
// the chat and the neighbours. resign strikes a member off, then either erases the empty clan or
// passes the lead on if he held it.
void admit(World& world, Clan& clan, Account& newcomer, const std::string& admittedBy) {
    enrol(clan, newcomer, MEMBER, world.now());
    withdrawApplications(world, newcomer.id);
    postToClan(world, clan, clanLine(clan, g_DesignConfig.chat_type_joined, newcomer, admittedBy));
    neighboursWelcome(world, clan.id, newcomer.id);
}

bool hasJustApplied(const Clan& clan, std::int64_t roleId, std::int64_t now) {
    // With a gap of 60 seconds, an application made at 1000 blocks another until 1059 and no
    // longer at 1060. One that has been answered is gone from the map and blocks nothing.
    const auto earlier = clan.applications.find(roleId);
    return earlier != clan.applications.end() && now < earlier->second.time + secondsBetweenApplications;
}

void takeApplication(World& world, Clan& clan, const Account& applicant, std::string text) {
    // The text is copied here because it is moved into the chat line below. A later application
    // replaces the earlier one, so each player has one at most.
    clan.applications[applicant.id] = {text, world.now()};
    s2c_chat_msg line = clanLine(clan, g_DesignConfig.chat_type_guildapply, applicant);
    line.msg = std::move(text);
    postToClan(world, clan, line);
    neighboursAnswer(world, clan, applicant.id);
}

void join(Session& session, const c2s_clan_join_request& request) {
    World& world = session.world;
    Account& account = *session.account;
    Clan* clan = world.records<Clan>().change(request.clan_id);
    if (!clan) return session.refuse(request, ERROR_NOT_FOUND);
    if (clanOf(world, account)) return session.refuse(request, ERROR_IN_CLAN);
    if (const auto reason = whyNotAdmitted(*clan, account)) return session.refuse(request, *reason);

    session.reply(s2c_clan_join_request{});
    if (clan->joinType == ANYONE) {
        const Account* leader = session.accounts.find(highestOf(*clan));
        // The clan's own name stands in when the leader's account can't be found.
        return admit(world, *clan, account, leader ? leader->name : clan->name);
    }
    if (hasJustApplied(*clan, account.id, session.now())) return session.refuse(request, ERROR_APPLIED);
    takeApplication(world, *clan, account, tidied(request.msg, longestClanText));
}

void answer(Session& session, const c2s_clan_approve& request) {
    World& world = session.world;
    const Account& judge = *session.account;
    Clan* clan = changeClanOf(world, judge);
    if (!clan) return session.refuse(request, ERROR_NO_CLAN);
    if (!mayAdmit(jobOf(*clan, judge.id))) return session.refuse(request, ERROR_RIGHT);
    // extract removes the application but keeps its text alive for the chat line below. Without an
    // application the result is empty, and the request is refused.
    const auto application = clan->applications.extract(request.role_id);
    Account* applicant = application ? session.accounts.change(request.role_id) : nullptr;
    if (!applicant) return session.refuse(request, ERROR_NOT_FOUND);
    // Only an approval needs a free place, so a full clan can still turn applicants down.
    if (request.result && std::ssize(clan->members) >= clanMemberLimit) return session.refuse(request, ERROR_CLAN_FULL);

    session.reply(s2c_clan_approve{});
    const int op = request.result ? g_DesignConfig.chat_type_approved : g_DesignConfig.chat_type_refused;
    s2c_chat_msg line = clanLine(*clan, op, *applicant, judge.name);
    line.msg = application.mapped().text;
    postToClan(world, *clan, line);
    if (request.result) admit(world, *clan, *applicant, judge.name);
}

void passLeadOn(World& world, Clan& clan, const Account& formerLeader) {
    // The former leader must already be struck off, or he could be found as his own heir. The clan
    // must not be empty either, as at would throw for an id that isn't a member.
    const std::int64_t heir = highestOf(clan);
    clan.members.at(heir).job = LEADER;
    // The heir keeps the job even if his account can't be found; only the chat line is left out.
    if (const Account* account = world.accounts.find(heir))
        postToClan(world, clan, clanLine(clan, g_DesignConfig.chat_type_raised, *account, formerLeader.name));
}

// A clan ends with its last member.
void resign(Session& session, const c2s_clan_resign& request) {
    World& world = session.world;
    Account& account = *session.account;
    if (!account.clan) return session.refuse(request, ERROR_NO_CLAN);
    session.reply(s2c_clan_resign{});
    Clan* clan = changeClanOf(world, account);
    if (!clan) return account.clan.reset();  // its record is damaged

    // Read before strikeOff, after which the clan no longer knows his job.
    const bool led = jobOf(*clan, account.id) == LEADER;
    strikeOff(*clan, account);
    if (clan->members.empty()) {
        // The chat goes first, because clan must not be used once its record is erased.
        forgetClanChat(world, clan->id);
        return world.records<Clan>().erase(clan->id);
    }
    postToClan(world, *clan, clanLine(*clan, g_DesignConfig.chat_type_leaved, account));
    if (led) passLeadOn(world, *clan, account);
}

}  // namespace

void serveJoining(Desk& desk) {
    desk.on<c2s_clan_join_request>(join);
    desk.on<c2s_clan_approve>(answer);
    desk.on<c2s_clan_resign>(resign);
}

}  // namespace server
