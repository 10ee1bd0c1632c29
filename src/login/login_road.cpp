#include "login/login_road.h"

#include <utility>

#include "common/constants_texts.h"
#include "common/user_config.h"
#include "core/clock.h"
#include "engine/draw/pictures.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "game.h"
#include "login/login_exchange.h"
#include "login/res_update_engine.h"
#include "login/server_addresses.h"
#include "login/server_words.h"
#include "platform/platform_data.h"
#include "scene/map/map_view.h"
#include "sound/sound_manager.h"
#include "ui/login/loading_screen.h"
#include "ui/login/login_screen.h"
#include "ui/login/update_screen.h"

namespace {

constexpr double kLogoSeconds = 2;
constexpr double kBeforeLoading = 0.1;
constexpr double kBeforePreload = 1.5;  // the loading screen has faded in
constexpr const char* kLogo = "s_game_name.0.png";
constexpr const char* kPreloadList = "res/config/preload.txt";  // sheets that every scene needs

std::shared_ptr<Node> logoScene(Pictures& pictures) {
    auto scene = makeLayer();
    scene->make<ColorBox>(designSize, Color{255, 255, 255}).setAnchor({});
    scene->make<Sprite>(pictures.get(kLogo, {640, 280})).setPosition({designSize.width / 2, designSize.height / 2});
    return scene;
}

}  // namespace

LoginRoad::LoginRoad(Game& game) : game_(game) {}
LoginRoad::~LoginRoad() = default;

void LoginRoad::start() {
    if (!game_.host.flags.nologo) showLogo();
    game_.sounds->PlayEffect_Loading(Jingle::StartUp);
    const double loginAt = game_.host.clock.steady() + kLogoSeconds;
    next_ = game_.timers.eachFrame([this, loginAt](double) {
        if (!g_VynLoginUI)  // it is made while the player looks at the logo
            g_VynLoginUI = std::make_unique<VynLoginUI>(game_, [this] { game_.platform->RequestLogin(); });
        if (game_.host.clock.steady() >= loginAt) enterLoaderScene();
    });
}

void LoginRoad::showLogo() { game_.host.stage.runScene(logoScene(game_.host.pictures), 1); }

void LoginRoad::enterLoaderScene() {
    next_.disconnect();
    initLoader();
}

void LoginRoad::initLoader() {
    game_.sounds->PlayEffect_Loading(Jingle::Loading);
    g_VynLoginUI->runLoginingScene();
}

void LoginRoad::EnterGame() {
    if (const auto fault = accountThere(game_.host).fault()) return showDeviceFault(game_, *fault);
    if (std::exchange(entered_, true)) return;  // a second tap, or a second login from the channel
    next_ = game_.timers.after(kBeforeLoading, [this] { initLoaderAfterLogin(); });
}

void LoginRoad::initLoaderAfterLogin() {
    g_UpdateEngine = std::make_unique<UpdateEngine>(game_);
    if (updateWanted())
        g_UpdateEngine->checkGameVersion([this] { showLoading(); });
    else
        showLoading();
}

// Updates are looked for only on request: not every server has some to offer.
bool LoginRoad::updateWanted() const {
    return !game_.host.flags.nologo && game_.host.environment("KPNX_ENABLE_UPDATE") == "yes";
}

void LoginRoad::showLoading() {
    ResUpdateEngine::countStart(game_.host.files.writable(), true);
    g_LoadingUI = std::make_unique<LoadingUI>(game_);
    g_LoadingUI->runLoadingScene();
    next_ = game_.timers.after(kBeforePreload, [this] { enterPreload(); });
}

void LoginRoad::enterPreload() {
    land_ = game_.host.pictures.texture(MapPlan{}.background);
    if (land_) land_->decodeAhead();
    preloadList_ = readTextLines(game_.host.files, kPreloadList);
    next_ = game_.timers.eachFrame([this](double) { SyncLoad(); });
}

// One sheet a frame. Pictures are decoded beside the main thread, a few at a time, so that the bar tells the truth.
void LoginRoad::SyncLoad() {
    constexpr std::size_t atOnce = 4;
    if (loaded_ >= atOnce)
        if (const auto& sheet = preloaded_[loaded_ - atOnce]) sheet->texture()->waitForDecoding();
    if (loaded_ == preloadList_.size()) return enterGameScene();
    g_LoadingUI->setProgress(100.f * static_cast<float>(loaded_) / static_cast<float>(preloadList_.size()));
    preloaded_.push_back(game_.host.pictures.sheet(preloadList_[loaded_++], true));
}

void LoginRoad::enterGameScene() {
    next_.disconnect();
    g_VynLoginUI.reset();
    game_.login->initGame();
}

void LoginRoad::arrived() {
    ResUpdateEngine::endTrial(game_.host.files.writable());
    g_UpdateEngine.reset();
    g_LoadingUI.reset();
    land_.reset();
}

void LoginRoad::showWaitLogin(int seconds) {
    ResUpdateEngine::countStart(game_.host.files.writable(), false);  // he may leave before it is his turn
    if (g_LoadingUI) g_LoadingUI->showWaitLogin(seconds);
}
