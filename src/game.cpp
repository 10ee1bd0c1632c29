/*
 * Builds the long-lived parts of one run, ties them together and passes each frame on to them.
 * Members are made in the order of their declaration, which matters: tips takes dialogs, and
 * requests takes net and timers. start() hands over to the login road, then step() drives the
 * scene manager, once there is one, and the timers. An uncaught error ends in handleScriptError(),
 * which gives the dialogs the restart function of the host.
 */
#include "game.h"

#include "core/io/http_client.h"
#include "core/log.h"
#include "engine/layout/ui.h"
#include "engine/node/stage.h"
#include "game_manager.h"
#include "guideline/guide_line.h"
#include "item/gained_items.h"
#include "login/login_exchange.h"
#include "login/login_road.h"
#include "login/res_update_engine.h"
#include "login/server_addresses.h"
#include "net/net_mgr.h"
#include "net/requests.h"
#include "platform/platform_data.h"
#include "player/player.h"
#include "player/user_steps.h"
#include "resource_manager.h"
#include "sound/sound_manager.h"
#include "ui/common/dialogs.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/hud/hud.h"

Game::Game(Host& h)
    : host(h),
      steps(std::make_unique<UserSteps>(
          host.clock,
          [this]() -> std::optional<UserSteps::Account> {
              // The player comes only with the login reply, so the account is asked for when
              // needed and may be missing.
              if (!MyPlayer) return std::nullopt;
              return UserSteps::Account{MyPlayer->pId, MyPlayer->name};
          },
          [this](const std::string& text) {
              // The text travels in the query, where an unescaped & or # would cut it short.
              host.http.send({.url = error_report_url(host) + "?text=" + urlEscape(text), .method = "POST"});
          })),
      sounds(std::make_unique<QORSoundManager>(host.sounds, host.files, host.settings)),
      dialogs(std::make_unique<Dialogs>(host.stage, host.ui)),
      tips(std::make_unique<Tips>(host.stage, host.ui, *dialogs)),
      gain_item_ui(std::make_unique<GainItemUI>(*this)),
      platform(std::make_unique<PlatformData>(*this)),
      net(std::make_unique<NetMgr>()),
      requests(std::make_unique<Requests>(*net, timers)),
      login(std::make_unique<LoginExchange>(*this)),
      road(std::make_unique<LoginRoad>(*this)),
      ResManager(std::make_unique<ResourceManager>(host)),
      g_GuideLine(std::make_unique<GuideLine>(*this)) {
    host.ui.clicked = whileAlive(life, [this] { sounds->PlayEffect_UI(EnumSoundEffectUI::btnClick); });
    spending_ = net->sent.connect([this](std::string_view key) {
        if (lineOf(key).spends()) host.stage.useUpTap();
    });
}

// Without the reset, g_UIMgr, g_GuideLine and hud, declared after Manager, would be destroyed
// before it.
Game::~Game() { Manager.reset(); }  // first: a scene may use all other members until its end

void Game::start() { road->start(); }

void Game::step(double seconds) {
    if (Manager) Manager->gameTick();  // first, as it moves the clock that dates the messages of this frame
    timers.step(seconds);
}

std::string Game::handleScriptError(std::string message) {
    if (!errors_.insert(message).second) return message;  // an error that comes in every frame is told once
    const std::string line(40, '-');
    devLog("{}\n{}\n{}", line, message, line);
    steps->pushUserStep(EnumUserStep::Error, message);
    // No hud means that the first village hasn't been reached; a later error doesn't call
    // setAside().
    if (!hud) ResUpdateEngine::setAside(host.files.writable());
    dialogs->jq_logout(host.restart);
    host.stage.blocker.clear();  // whoever blocked the touches may have failed before freeing them
    return message;
}
