/*
 * Handles the daily sign, a late sign paid for in gems, and the awards for an index of cumulative
 * signs. These share the account's one SignMgr. Each handler checks before it changes that record,
 * then grants and replies, so a refused request leaves the record as it was. When a day begins,
 * the record is reset before the client is told.
 */
#include "player/reward/sign_in.h"
#include "messages/activity.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"
#include "server/world.h"

namespace server {
namespace {

void sign(Session& session, const c2s_daily_sign& request) {
    Account& account = *session.account;
    SignMgr& month = account.sign;
    if (request.is_recover) {
        const Cost price{GEM, getRecoverSignCost(month)};
        if (session.refuses(request, canRecoverSign(month, dateOf(session.now()), account.village.gem))) return;
        costResourse(account.village, price);
        recoverSign(month);
    } else {
        if (!month.canSignToday()) return session.refuse(request, ERROR_TAKEN);
        signToday(month);
        // Only a sign for today counts for missions; a recovered one doesn't.
        count(account, MissionType::SignIn);
    }
    // Read after signToday or recoverSign, so the award follows month_times as this sign left it.
    grant(account, signAwardItems(month.month_times));
    session.reply(s2c_daily_sign{request.is_recover});
}

void takeCumulative(Session& session, const c2s_daily_sign_acc& request) {
    SignMgr& month = session.account->sign;
    if (canTakeSignAward(month, dateOf(session.now()), request.index) != CanTakeSignAccAwardRet::CanTake)
        return session.refuse(request, ERROR_TAKEN);
    // This list is also what the info reply sends.
    month.acc_sign_status.push_back(request.index);
    grant(*session.account, accAwardItems(request.index));
    session.reply(s2c_daily_sign_acc{request.index});
}

void startDay(Session& session, NewDay day) {
    resetSign(session.account->sign, day.newMonth);
    session.push(s2c_daily_sign_reset{day.newMonth});
}

}  // namespace

void serveSignIn(Desk& desk) {
    desk.whenDayBegins(startDay);
    desk.on<c2s_daily_sign_info>([](Session& session, const auto&) {
        const SignMgr& month = session.account->sign;
        session.reply(
            s2c_daily_sign_info{month.month_times, month.month_recover, month.is_today_sign, month.acc_sign_status});
    });
    desk.on<c2s_daily_sign>(sign);
    desk.on<c2s_daily_sign_acc>(takeCumulative);
}

}  // namespace server
