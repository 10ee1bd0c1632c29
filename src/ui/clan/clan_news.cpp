// What the village's windows do when the player joins or leaves a clan.
#include <cstdint>

#include "game.h"
#include "guild/clan_records.h"
#include "guild/clan_requests.h"
#include "player/player.h"
#include "ui/clan/pages.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"

namespace {

// An application may be approved while the player is in a fight: then a tip must do.
void welcome(Game& game, std::int64_t clan) {
    game.tips->showTips("欢迎来到联盟！");
    if (!game.g_UIMgr->village()) return;
    game.g_UIMgr->closeAll();
    game.g_UIMgr->openPage(joinedClanPages(*game.MyPlayer, clan));
}

void seeOff(Game& game, LeftClan how) {
    for (const std::string_view key : {donate_ui.key, reinforce_ui.key, clan_mail_ui.key, ui_Framework.key})
        game.g_UIMgr->closePage(key);
    game.tips->showTips(how.kicked ? "你被请出了联盟" : "你已退出联盟");
}

}  // namespace

Connection followClanNews(Game& game) {
    return game.MyPlayer->events.connect([&game](const Event& event) {
        on<JoinedClan>(event, [&](const JoinedClan& joined) { welcome(game, joined.clanID); });
        on<LeftClan>(event, [&](const LeftClan& how) { seeOff(game, how); });
        on<AppliedToClan>(event, [&](const AppliedToClan&) { game.tips->showTips("申请已发出，请等待联盟的答复"); });
    });
}
