#pragma once

#include <functional>
#include <memory>

#include "core/connection.h"
#include "res_update_engine.h"

class Game;
class Label;
class ProgressBar;
class Widget;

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
    std::shared_ptr<Widget> panel_;
    ProgressBar* bar_;
    Label* tip_;
    std::function<void()> upToDate_;
    Connection waiting_;
};
