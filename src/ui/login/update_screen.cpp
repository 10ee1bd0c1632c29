/*
 * Checks for a newer version and, if only the resources are newer, downloads them behind a
 * progress screen and restarts the game. checkGameVersion either calls upToDate_ without showing
 * the screen or starts the scene; from then on the engine reports through the delegate set in the
 * constructor. waiting_ holds the pending timer, first the one before the download, later the one
 * before the restart.
 */
#include "ui/login/update_screen.h"

#include "core/io/files.h"
#include "engine/node/stage.h"
#include "game.h"
#include "platform/native.h"
#include "ui/common/dialogs.h"
#include "ui/login/cover.h"

namespace {

constexpr double kBeforeDownload = 2.5;  // the update screen has faded in
constexpr double kBeforeRestart = 1.5;

}  // namespace

UpdateEngine::UpdateEngine(Game& game)
    : game_(game),
      engine_(game.host.http, game.timers, initResServerUrl(game.host), game.host.files.writable()),
      panel_(game.host.ui) {
    showCover(game.host.ui, panel_.background, LoadingBGImage[0]);
    panel_.tip.setText("游戏更新中..");
    engine_.setDelegate({.onError = [this](auto code) { onError(code); },
                         .onProgress = [this](int percent) { panel_.bar.setPercent(static_cast<float>(percent)); },
                         .onSuccess = [this] { waiting_ = game_.timers.after(kBeforeRestart, game_.host.restart); }});
}

void UpdateEngine::runUpdateScene() { game_.host.stage.runScene(panel_.root, 1); }

void UpdateEngine::checkGameVersion(std::function<void()> upToDate) {
    // Kept as a member because onError may need it long after the check, when the engine finds
    // nothing to change.
    upToDate_ = std::move(upToDate);
    engine_.checkVersion([this](bool newerCore, bool newerRes) {
        if (!newerCore && !newerRes) return upToDate_();
        // A newer core goes first: even if the resources are newer too, only the message is shown
        // and no download starts.
        if (newerCore)
            game_.host.native.showMsgBox("有新的更新", "需要更新大版本，请至各平台下载最新版客户端！");
        else
            waiting_ = game_.timers.after(kBeforeDownload, [this] { engine_.updateRes(); });
        runUpdateScene();
    });
}

// Not all codes are failures: two only change the tip and one goes on into the game. The rest end
// in the popup, whose answer is a restart.
void UpdateEngine::onError(ResUpdateEngine::ErrorCode code) {
    switch (code) {
        case ResUpdateEngine::FIRST_UNPACKING: return panel_.tip.setText("首次加载游戏时间较长，请耐心等待..");
        case ResUpdateEngine::CHANGED_FILES: return panel_.tip.setText("游戏更新中..");
        case ResUpdateEngine::UP_TO_DATE: return upToDate_();  // the version was raised, but nothing has changed
        default: showFailure();
    }
}

void UpdateEngine::showFailure() {
    const Question question{.title = "更新失败", .text = "游戏更新没有完成，请检查网络后重试。", .oneButton = true};
    game_.dialogs->showPopup(question, game_.host.restart);
}
