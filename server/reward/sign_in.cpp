#include "server/reward/sign_in.h"

#include "messages/activity.h"
#include "player/reward/sign_in.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"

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
        count(account, MissionType::SignIn);
    }
    grant(account, signAwardItems(month.month_times));
    session.reply(s2c_daily_sign{request.is_recover});
}

void takeCumulative(Session& session, const c2s_daily_sign_acc& request) {
    SignMgr& month = session.account->sign;
    if (canTakeSignAward(month, dateOf(session.now()), request.index) != CanTakeSignAccAwardRet::CanTake)
        return session.refuse(request, ERROR_TAKEN);
    month.acc_sign_status.push_back(request.index);
    grant(*session.account, accAwardItems(request.index));
    session.reply(s2c_daily_sign_acc{request.index});
}

void startDay(Account& account, Session* session, std::int64_t now) {
    const Date today = dateOf(now), before = dateOf(account.village.serverTick);
    if (today == before) return;
    const bool newMonth = !today.inMonthOf(before);
    resetSign(account.sign, newMonth);
    if (session) session->push(s2c_daily_sign_reset{newMonth});
}

}  // namespace

void serveSignIn(Desk& desk) {
    desk.asTimePasses(startDay);
    desk.on<c2s_daily_sign_info>([](Session& session, const auto&) {
        const SignMgr& month = session.account->sign;
        session.reply(
            s2c_daily_sign_info{month.month_times, month.month_recover, month.is_today_sign, month.acc_sign_status});
    });
    desk.on<c2s_daily_sign>(sign);
    desk.on<c2s_daily_sign_acc>(takeCumulative);
}
