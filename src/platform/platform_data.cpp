/*
 * Stands between the game and a channel's login. Requests to log in, log out or leave go to the
 * channel if there is one, and its callbacks then lead to the same steps that the game takes by
 * itself without one. The user data from the login is kept for the role reports.
 */
#include "platform/platform_data.h"

#include <nlohmann/json.hpp>

#include "core/log.h"
#include "game.h"
#include "login/login_exchange.h"
#include "login/login_road.h"
#include "platform/channel.h"
#include "platform/native.h"
#include "player/player.h"
#include "player/reward/vip.h"
#include "scene/village/village_commands.h"
#include "ui/common/dialogs.h"

using nlohmann::json;

namespace {

std::string orElse(const std::string& text, std::string otherwise) {
    return text.empty() ? std::move(otherwise) : text;
}

std::string doubleBackslashes(std::string_view text) {
    std::string doubled;
    for (const char letter : text) doubled.append(letter == '\\' ? 2 : 1, letter);
    return doubled;
}

// Some values may come as text or as a whole number: 42 and "42" both give "42". A missing key or
// another type gives an empty string.
std::string textOf(const json& object, const char* key) {
    const auto found = object.find(key);
    if (found == object.end()) return {};
    return found->is_string() ? found->get<std::string>() : found->is_number_integer() ? found->dump() : std::string();
}

}  // namespace

std::string roleJson(RoleReport kind, const RoleRecord& role, const std::string& channelUser) {
    // The kinds must count from 1 in the order of these names, as the value less one is the index.
    constexpr const char* names[] = {"enterServer", "levelUp", "createRole"};
    const json record{
        {"_id", names[static_cast<int>(kind) - 1]},
        {"roleId", role.roleId > 0 ? std::to_string(role.roleId) : channelUser},
        {"roleName", orElse(role.roleName, "Ordavia+" + channelUser)},
        {"roleLevel", role.roleLevel},
        {"zoneId", role.zoneId},
        {"zoneName", orElse(role.zoneName, "Ordavia+1服")},
        {"balance", role.balance},
        {"vip", role.vip},
        {"partyName", orElse(role.partyName, "无帮派")},
    };
    // Bytes that are not valid UTF-8 are replaced, where the default handler would throw.
    return record.dump(-1, ' ', false, json::error_handler_t::replace);
}

PlatformData::PlatformData(Game& game) : game_(game) {
    HelloHV* channel = game.host.native.channel();
    if (!channel) return;
    channel->setDelegates({
        .callbackLoginSuccess =
            [this](const std::string& data) {
                // The data is stored before the game is entered, so reports sent from then on
                // carry this user.
                SetChannelData(data);
                game_.road->EnterGame();
            },
        .callbackLoginFail = [](const std::string&) { devLog("the channel's login failed"); },
        .callbackLogout = [this](const std::string&) { ConfirmLogout(); },
        .callbackGameExit = [this](const std::string&) { game_.host.quit(); },
        .callbackExitNoDialog = [this](const std::string&) { ConfirmExitGame(); },
    });
}

PlatformData::~PlatformData() {
    // The callbacks hold this object's address, so they are taken back before it goes.
    if (HelloHV* channel = game_.host.native.channel()) channel->setDelegates({});
}

void PlatformData::SetChannelData(const std::string& text) {
    // Without exceptions a failed parse gives a discarded value, which is no object and so leads
    // to the second try. Doubling comes only then, because it would change text that is already
    // escaped properly.
    json data = json::parse(text, nullptr, false);
    if (!data.is_object())
        data = json::parse(doubleBackslashes(text), nullptr, false);  // some channels don't escape their backslashes
    // If both tries fail, the data of an earlier login is cleared too.
    ChannelData = data.is_object() ? Channel{textOf(data, "userId"), textOf(data, "token"), textOf(data, "channelId")}
                                   : Channel{};
}

void PlatformData::RequestLogin() {
    // With a channel this only starts the login; EnterGame follows from callbackLoginSuccess.
    if (HelloHV* channel = game_.host.native.channel())
        channel->loginCallback("simulate login");
    else
        game_.road->EnterGame();
}

void PlatformData::RequestLogout() {
    if (HelloHV* channel = game_.host.native.channel())
        channel->logoutCallback("simulate logout");
    else
        ConfirmLogout();
}

void PlatformData::RequestExitGame() {
    if (HelloHV* channel = game_.host.native.channel())
        channel->exitCallback("simulate logout");
    else
        ConfirmExitGame();
}

// Reached directly without a channel, otherwise from its logout callback. The restart comes last,
// after the logout has been reported and requested.
void PlatformData::ConfirmLogout() {
    endSelection(game_);
    game_.host.native.analytics().logout();
    game_.login->logoutReq();
    game_.host.restart();
}

void PlatformData::ConfirmExitGame() {
    const Question question{
        .title = "确定退出", .text = "您今天还有未完成的任务\n您确定要离开游戏？", .depth = depths::leaving};
    // Nothing ends until the player agrees; the host hears of the exit before it is told to quit.
    game_.dialogs->showExitQuestion(question, [this] {
        game_.host.native.raise("RQ_EXIT");
        game_.host.quit();
    });
}

// The zone name is left empty here, so roleJson puts in its default, as it does for a player
// without a clan.
void PlatformData::SetRoleReport(RoleReport kind, const Player& player) {
    const std::string report = roleJson(kind,
                                        {.roleId = player.pId,
                                         .roleName = player.name,
                                         .roleLevel = player.lev,
                                         .zoneName = {},
                                         .balance = player.gem,
                                         .vip = player.of<Vip>().vipLevel,
                                         .partyName = player.clanData ? player.clanData->clan_name : ""},
                                        ChannelData.userId);
    routineLog("role report: {}", report);
    if (HelloHV* channel = game_.host.native.channel()) channel->sendRoleReport(report);
}
