#include "game.h"

#include "net/requests.h"
#include "player/user_steps.h"
#include "sound/sound_manager.h"
#include "ui/common/dialogs.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"

Game::Game(Host& host)
    : host(host),
      dialogs(std::make_unique<Dialogs>(host.stage, host.ui)),
      tips(std::make_unique<Tips>(host.stage, host.ui, *dialogs)) {}

Game::~Game() = default;
