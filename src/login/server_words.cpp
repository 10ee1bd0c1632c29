/*
 * Turns refusals, disconnects and faults of the device's files into what the player sees: a wait,
 * a tip, or a notice whose button calls one of the host's callbacks. A refusal passes a row of
 * early returns whose order counts: the login queue first, then the heartbeat, then what the
 * running scene explains itself. What is left over becomes a tip.
 */
#include "login/server_words.h"

#include "common/constants_texts.h"
#include "core/io/whole_file.h"
#include "core/text.h"
#include "game.h"
#include "game_manager.h"
#include "login/login_road.h"
#include "messages/account.h"
#include "messages/base.h"
#include "net/requests.h"
#include "player/user_steps.h"
#include "scene/followed_fight.h"
#include "ui/common/dialogs.h"
#include "ui/common/tips.h"

namespace {

constexpr int kLongestQueue = 208;  // seconds

bool isExplainedByItsScene(const Game& game, std::string_view refused) {
    const bool playsCards = game.Manager && game.Manager->currentSceneType() == ENUM_SCENE_TYPE::CardBattle;
    return isWordOfFight(refused) || (playsCards && isWordOfCardBattle(refused));
}

}  // namespace

void recv_message_err(Game& game, const s2c_message_err& error) {
    // A queued login is no failure, so it returns before anything is recorded as an error.
    if (error.errcode == ERROR_LOGIN_QUEUE) {
        game.dialogs->busy.keepWaiting();
        return game.road->showWaitLogin(kLongestQueue);
    }
    const std::string_view refused = game.requests->refusedBy(error);
    if (refused == keyOf<c2s_heart_beat>()) return;  // not every server knows it, and nobody has to
    // Parts that are empty or zero are left out: an error with nothing but code 5 gives "errcode 5
    // ,".
    std::string text;
    if (!error.type.empty()) text += fmt::format("msg type {} ,", error.type);
    if (error.errcode) text += fmt::format("errcode {} ,", error.errcode);
    if (!error.errstr.empty()) text += fmt::format("errstr {} ", error.errstr);
    // Recorded before the scene is asked, so a refusal without a tip here still leaves its step.
    game.steps->pushUserStep(EnumUserStep::ServerError, text);
    // The error's own type counts first; the refused request stands in when that type is empty.
    if (isExplainedByItsScene(game, error.type.empty() ? refused : error.type)) return;
    game.tips->showErrorTips(error.errcode, "recv message error: " + text);
    game.dialogs->dismisProgress();
}

std::string disconnectText(int logoutReason) {
    switch (logoutReason) {
        case 103: return "服务器正在维护，请稍候...";
        case 106: return "帐号验证失败。";
        case 108: return "服务器人数已满。";
        case 109: return "此帐号已在其他设备登陆。";
        case 110: return "网络连接超时，请检查网络连接是否正常。";
        case 111: return "帐号数据无法读取，原数据已保留。请联系服务器管理员。";
        // A reason without a text of its own shows its number, so that 107 can be told from 112.
        default: return fillText("服务器链接中断，请重新登陆游戏(错误码%d)", logoutReason);
    }
}

void showDisconnectDialog(Game& game, int logoutReason) {
    game.steps->pushUserStep(EnumUserStep::Logout, std::to_string(logoutReason));
    game.dialogs->dismisProgress();
    game.dialogs->showNotice(disconnectText(logoutReason), game.host.restart);
}

void showNoServer(Game& game) {
    const Question question{.title = "网络异常", .text = "连接游戏服务器失败！", .oneButton = true};
    game.dialogs->showPopup(question, game.host.restart);
}

void showNoAccountName(Game& game) {
    game.dialogs->showNotice("服务器给出的帐号名无效，没有保存。请重新登陆游戏。", game.host.restart);
}

// The server reads the same settings at its start, so both must start anew.
void showDeviceFault(Game& game, const FileFault& fault) {
    const std::string what = fault.line ? fillText("文件第%d行附近有误，请改正后重新启动游戏：", fault.line)
                                        : "文件无法读写，请检查权限和磁盘空间，再重新启动游戏：";
    game.dialogs->showNotice(what + '\n' + fault.file.string(), game.host.quit);
}
