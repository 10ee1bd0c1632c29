#pragma once

#include <functional>

#include "core/connection.h"
#include "login/res_update_engine.h"
#include "ui/login/cover.h"

class Game;

// Asks for newer resources, brings them in while the player watches, and starts the game anew on them.
class UpdateEngine {
public:
    explicit UpdateEngine(Game& game);

    void checkGameVersion(std::function<void()> upToDate);  // otherwise the update screen takes over
    void runUpdateScene();

private:
    void onError(ResUpdateEngine::ErrorCode code);
    void showFailure();

    Game& game_;
    ResUpdateEngine engine_;
    LoadingPanel panel_;
    std::function<void()> upToDate_;
    Connection waiting_;
};
