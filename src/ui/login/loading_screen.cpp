/*
 * Fills the loading panel with a picked picture and tip, makes it the running scene, and lays a
 * countdown over it when the login has to queue. showWaitLogin hangs the countdown on the panel's
 * root, where a one-second timer calls countDown. Both share the seconds left in _nCountdownSec.
 */
#include "ui/login/loading_screen.h"

#include "common/constants_texts.h"
#include "core/random.h"
#include "engine/node/stage.h"
#include "game.h"
#include "ui/login/cover.h"

namespace {

constexpr const char* kQueueLayout = "res/ui/update/login_battle.json";

std::string anyTip(const Host& host) {
    const auto tips = readTextLines(host.files, LoadingTips);
    return tips.empty() ? "" : host.random.pick(tips);
}

}  // namespace

LoadingUI::LoadingUI(Game& game) : game_(game), panel_(game.host.ui) {}

void LoadingUI::runLoadingScene() {
    showCover(game_.host.ui, panel_.background, anyBackground(game_.host.random));
    panel_.tip.setText(anyTip(game_.host));
    game_.host.stage.runScene(panel_.root, 1);
}

void LoadingUI::setProgress(float percent) { panel_.bar.setPercent(percent); }

void LoadingUI::showWaitLogin(int seconds) {
    _nCountdownSec = seconds;
    // A later call only sets the count anew; a second timer would make it run twice as fast.
    if (_uiWaitLogin) return;
    _uiWaitLogin = game_.host.ui.load(kQueueLayout);
    _uiWaitLogin->name = "uiloginwait";
    Label& left = Bind(game_.host.ui, *_uiWaitLogin, kQueueLayout)("Label_Time");
    waiting_ = &left;
    waiting_->setNumber(seconds);
    panel_.root->add(_uiWaitLogin, 100);
    _uiWaitLogin->every(1, [this] { countDown(); });
}

void LoadingUI::countDown() {
    // From 3 the label goes to 2, to 1, and then to the text.
    if (--_nCountdownSec > 0)
        waiting_->setNumber(_nCountdownSec);
    else
        waiting_->setText("正在进入游戏...");
}
