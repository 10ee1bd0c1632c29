// The codes stand in res/config/gift_codes.txt of the server's folder: a line each, "CODE item count item count ...".
#include <algorithm>
#include <sstream>

#include "core/text.h"
#include "messages/activity.h"
#include "server/reward/grants.h"
#include "server/world.h"

namespace server {
namespace {

using GiftCodes = std::map<std::string, std::vector<p_goods>>;

GiftCodes readCodes(const Files& files) {
    GiftCodes codes;
    std::istringstream lines(files.read("res/config/gift_codes.txt").value_or(""));
    for (std::string line, code; std::getline(lines, line);) {
        std::istringstream words(line);
        if (!(words >> code) || code.starts_with('#')) continue;
        for (p_goods goods; words >> goods.type_id >> goods.num;) codes[code].push_back(goods);
    }
    return codes;
}

void redeem(Session& session, const c2s_activity_operations& request, const GiftCodes& codes) {
    const std::string typed = lowerCase(request.token);
    const auto gift = std::ranges::find_if(codes, [&](const auto& gift) { return lowerCase(gift.first) == typed; });
    if (gift == codes.end()) return session.refuse(request, ERROR_CODE);
    const auto& [code, goods] = *gift;
    auto& used = session.account->activities.codes;  // as the list writes them, or one code would pay many times
    if (std::ranges::find(used, code) != used.end()) return session.refuse(request, ERROR_TAKEN);
    used.push_back(code);
    grant(*session.account, goods);
    session.reply(s2c_activity_operations{goods});
}

}  // namespace

void serveGiftCodes(Desk& desk, const Files& files) {
    desk.on<c2s_activity_operations>(
        [codes = readCodes(files)](Session& session, const auto& request) { redeem(session, request, codes); });
}

}  // namespace server
