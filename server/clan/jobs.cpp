// What a member may do to those of a lower job.
#include "config/design_config.h"
#include "server/clan/clan_mates.h"
#include "server/clan/war/war.h"
#include "server/social/clan_chat.h"

namespace server {
namespace {

// Carries out what one member orders through c2s_clan_deal: kicks, promotions and demotions go
// through manage, while starting and stopping a war search is passed to the war functions. manage
// compares the jobs of both members, replies, and then lets kick or giveJob change the clan and
// post a line to its chat. A kicked player gets a message of his own, since he is struck off
// before that line is posted.
void kick(World& world, Clan& clan, Account& member, const Account& actor) {
    strikeOff(clan, member);
    world.push(member.id, s2c_notify_role_clan_msg{0});
    postToClan(world, clan, clanLine(clan, g_DesignConfig.chat_type_kicked, member, actor.name));
}

// Nobody raises another above himself.
bool mayGiveJob(const c2s_clan_deal& request, int actorsJob, int presentJob) {
    // A smaller number is a higher job. An actor with job 2 may raise a member from 4 to 3 or 2,
    // but not to 1. As the actor's own job is allowed, a leader can hand over the lead.
    if (request.operation == DEAL_PROMOTE) return request.param >= actorsJob && request.param < presentJob;
    return request.param > presentJob && request.param <= MEMBER;
}

// A clan has one leader: who names another becomes a co-leader.
void giveJob(World& world, Clan& clan, const Account& member, const Account& actor, int job) {
    // This has to be read before the job is overwritten, or the comparison would always find them
    // equal.
    const bool raised = job < jobOf(clan, member.id);
    clan.members.at(member.id).job = job;
    if (job == LEADER) clan.members.at(actor.id).job = CO_LEADER;
    const int op = raised ? g_DesignConfig.chat_type_raised : g_DesignConfig.chat_type_lowered;
    postToClan(world, clan, clanLine(clan, op, member, actor.name));
}

void manage(Session& session, const c2s_clan_deal& request) {
    World& world = session.world;
    const Account& actor = *session.account;
    Clan* clan = changeClanOf(world, actor);
    if (!clan) return session.refuse(request, ERROR_NO_CLAN);
    const int actorsJob = jobOf(*clan, actor.id), presentJob = jobOf(*clan, request.role_id);
    // A job of 0 means that the player isn't in this clan, so his account isn't even looked up.
    Account* member = presentJob ? session.accounts.change(request.role_id) : nullptr;
    if (!member) return session.refuse(request, ERROR_NO_PLAYER);
    const bool kicks = request.operation == DEAL_KICK;
    // Every operation needs an actor who manages the member; the requested job is checked only
    // when there is one, as a kick ignores param.
    if (!manages(actorsJob, presentJob) || (!kicks && !mayGiveJob(request, actorsJob, presentJob)))
        return session.refuse(request, ERROR_RIGHT);

    session.reply(s2c_clan_deal{});
    if (!kicks) return giveJob(world, *clan, *member, actor, request.param);
    kick(world, *clan, *member, actor);
    neighboursKeepAsking(world, clan->id);
}

void deal(Session& session, const c2s_clan_deal& request) {
    switch (request.operation) {
        case DEAL_KICK:
        case DEAL_PROMOTE:
        case DEAL_DEMOTE: return manage(session, request);
        case DEAL_SEARCH_WAR: return startWarSearch(session, request);
        case DEAL_STOP_SEARCH: return stopWarSearch(session, request);
        default: return session.refuse(request, ERROR_UNKNOWN_REQUEST);
    }
}

}  // namespace

void serveClanJobs(Desk& desk) { desk.on<c2s_clan_deal>(deal); }

}  // namespace server
