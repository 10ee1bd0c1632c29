// The player's name and how far the tutorial has led.
#include <algorithm>

#include "core/text.h"
#include "server/role/names.h"
#include "server/world.h"

namespace server {
namespace {
constexpr int kShortestName = 4, kLongestName = 12;  // a Han character counts as two

void changeName(Session& session, const c2s_role_change_name& request) {
    const std::string name(trimmed(request.name));
    const int width = utf8_strlen(name);
    const Account* holder = session.accounts.findName(name);
    const bool free = !holder || holder == session.account;
    if (width < kShortestName || width > kLongestName || !free || !isFitName(name))
        return session.refuse(request, ERROR_NAME);
    session.account->name = name;
    session.reply(s2c_role_change_name{name});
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
    desk.on<c2s_role_new_guilde>([](Session& session, const c2s_role_new_guilde& request) {
        if (!request.step.empty()) session.account->guideStep = request.step.front();
    });
    desk.on<c2s_guide_info>(
        [](Session& session, const auto&) { session.reply(s2c_guide_info{session.account->guides}); });
    desk.on<c2s_finish_new_guide>([](Session& session, const c2s_finish_new_guide& request) {
        saveGuide(*session.account, request.step);
        session.reply(s2c_finish_new_guide{});
    });
}

}  // namespace server
