/*
 * Shows the login layout, passes the button's tap to the caller's login function, and brings up
 * the server's notice. runLoginingScene starts the scene; its entry leads to requestNotice, then
 * requestUrl, and a good reply to showNotice. The panel can outlive its time on the stage, so late
 * events first ask whether it is still there.
 */
#include "ui/login/login_screen.h"

#include "core/io/files.h"
#include "core/io/http_client.h"
#include "engine/layout/bind.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "game.h"
#include "login/res_update_engine.h"
#include "login/server_addresses.h"
#include "platform/platform_data.h"
#include "ui/login/cover.h"

namespace {
constexpr double kNoticeTimeLimit = 3;
constexpr const char* kLayout = "res/ui/update/login.json";
}  // namespace

VynLoginUI::VynLoginUI(Game& game, std::function<void()> login) : game_(game), panel_(game.host.ui.load(kLayout)) {
    const Bind bind(game.host.ui, *panel_, kLayout);
    showCover(game.host.ui, bind("Image_LaodImage"), anyBackground(game.host.random));
    enter_ = &bind.button("Button_LoginGame");
    enter_->onTap = std::move(login);
    // The screen is made behind the logo, and stays in memory while the game loads.
    panel_->keep(game.host.stage.onBack([&game, &panel = *panel_] {
        // Off the stage the handler does nothing and returns false, so the back key does not ask
        // to quit during loading.
        const bool isShown = panel.stage();
        if (isShown) game.platform->RequestExitGame();
        return isShown;
    }));
}

void VynLoginUI::runLoginingScene() {
    game_.host.stage.runScene(panel_, 1);
    entered_ = game_.host.stage.sceneEntered.connect([this] { requestNotice(); });
}

// Not if the player has gone on already, or an update has damaged the layout.
bool VynLoginUI::canEnter() const {
    // The test touches the middle of the button: the last widget hit must be the button itself, so
    // one listed after it makes the answer false.
    const Vec2 finger = enter_->worldBox().centre();
    std::vector<TouchHit> hits;
    panel_->listHits(finger, 0, hits);
    return panel_->stage() && panel_->worldBox().contains(finger) && !hits.empty() && hits.back().node.get() == enter_;
}

void VynLoginUI::requestNotice() {
    // Done once; the entry of a later scene must not count a start or fetch the notice again.
    entered_.disconnect();
    if (canEnter()) ResUpdateEngine::countStart(game_.host.files.writable(), false);  // he may just look, and leave
    const std::string url = server_notice_url(game_.host);
    if (!game_.host.flags.hideNotice && !url.empty()) requestUrl(url);
}

void VynLoginUI::requestUrl(const std::string& url) {
    notice_ = game_.host.http.fetch({.url = url, .timeout = kNoticeTimeLimit}, [this](const HttpReply& reply) {
        if (reply.ok() && panel_->stage()) showNotice(reply.body);
    });
}

void VynLoginUI::showNotice(const std::string& body) {
    game_.g_LstNoticeContent = readNotice(body);
    // The board is built for the first notice and filled anew for later ones.
    if (!_uiNotice) _uiNotice = std::make_unique<VynNoticeUI>(game_, *panel_);
    _uiNotice->Update(game_.g_LstNoticeContent);
    _uiNotice->setVisible(true);
}
