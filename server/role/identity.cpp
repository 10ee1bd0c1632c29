// The player's name and how far the tutorial has led.
#include <algorithm>

#include "common/constants_rules.h"
#include "config/tables.h"
#include "core/text.h"
#include "server/figures.h"
#include "server/role/names.h"
#include "server/world.h"

namespace server {
namespace {

void changeName(Session& session, const c2s_role_change_name& request) {
    const std::string name(trimmed(request.name));
    const int width = utf8_strlen(name);
    const Account* holder = session.accounts.findName(name);
    const bool free = !holder || holder == session.account;
    if (width < shortestName || width > longestName || !free || !isFitName(name))
        return session.refuse(request, ERROR_NAME);
    session.account->name = name;
    session.reply(s2c_role_change_name{name});
}

void commitStep(Session& session, const c2s_role_new_guilde& request) {
    int& step = session.account->guideStep;
    if (!request.step.empty()) step = std::max(step, request.step.front());
    session.reply(s2c_role_new_guilde{{step}});
}

// An account at the tutorial's first step that has already built is older than the tutorial, and skips it. The hero
// hall proves nothing: that step builds it, and the line may have dropped before the step was committed.
void excuseBuilders(Session& session) {
    Account& account = *session.account;
    const auto isOwnWork = [](const auto& entry) {
        const BuildRecord& record = entry.second;
        if (record.bId == HERO_HALL) return false;
        const auto start = std::ranges::find(g_CSVConfig.startVillage, record.serverId, &StartBuildingRow::id);
        return start == g_CSVConfig.startVillage.end() || record.lev > start->level || record.isUpgrading();
    };
    if (account.guideStep == 1 && std::ranges::any_of(account.village.buildModel.buildList, isOwnWork))
        account.guideStep = pastTheTutorial;
}

void saveGuide(Account& account, const p_guide_step& step) {
    const auto known = std::ranges::find(account.guides, step.key, &p_guide_step::key);
    if (known != account.guides.end())
        *known = step;
    else if (account.guides.size() < 100)
        account.guides.push_back(step);
}
}  // namespace

void serveIdentity(Desk& desk) {
    desk.on<c2s_role_change_name>(changeName);
    desk.on<c2s_role_new_guilde>(commitStep);
    desk.beforeLogin(excuseBuilders);
    desk.on<c2s_guide_info>(
        [](Session& session, const auto&) { session.reply(s2c_guide_info{session.account->guides}); });
    desk.on<c2s_finish_new_guide>([](Session& session, const c2s_finish_new_guide& request) {
        saveGuide(*session.account, request.step);
        session.reply(s2c_finish_new_guide{});
    });
}

}  // namespace server
