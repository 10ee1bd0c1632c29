#include "ui/login/loading_screen.h"

#include "config/text_lines.h"
#include "core/random.h"
#include "engine/bind.h"
#include "engine/image_view.h"
#include "engine/label.h"
#include "engine/progress_bar.h"
#include "engine/stage.h"
#include "game.h"
#include "ui/login/cover.h"

namespace {

constexpr const char* kLayout = "res/ui/update/loading.json";
constexpr const char* kQueueLayout = "res/ui/update/login_battle.json";

std::string anyTip(const Host& host) {
    const auto tips = readTextLines(host.files, LoadingTips);
    return tips.empty() ? "" : tips[host.random.between(0, static_cast<int>(tips.size()) - 1)];
}

}  // namespace

LoadingUI::LoadingUI(Game& game) : game_(game), panel_(game.host.ui.load(kLayout)) {
    const Bind bind(game.host.ui, *panel_, kLayout);
    background_ = &static_cast<ImageView&>(bind("Image_LaodImage"));
    bar_ = &static_cast<ProgressBar&>(bind("ProgressBar_Load"));
    tip_ = &static_cast<Label&>(bind("Label_Tips"));
    setProgress(0);
}

void LoadingUI::runLoadingScene() {
    showCover(game_.host.ui, *background_, anyBackground(game_.host.random));
    tip_->setText(anyTip(game_.host));
    game_.host.stage.runScene(panel_, 1);
}

void LoadingUI::setProgress(float percent) { bar_->setPercent(percent); }

void LoadingUI::showWaitLogin(int seconds) {
    _nCountdownSec = seconds;
    if (_uiWaitLogin) return;
    _uiWaitLogin = game_.host.ui.load(kQueueLayout);
    _uiWaitLogin->name = "uiloginwait";
    waiting_ = &static_cast<Label&>(Bind(game_.host.ui, *_uiWaitLogin, kQueueLayout)("Label_Time"));
    waiting_->setNumber(seconds);
    panel_->add(_uiWaitLogin, 100);
    _uiWaitLogin->every(1, [this] { countDown(); });
}

void LoadingUI::countDown() {
    if (--_nCountdownSec > 0)
        waiting_->setNumber(_nCountdownSec);
    else
        waiting_->setText("正在进入游戏...");
}
