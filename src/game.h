#pragma once

#include <memory>

#include "core/lifetime.h"
#include "host.h"

class Connections;
class Dialogs;
class GameManager;
class GuideLine;
class Player;
class QORSoundManager;
class Requests;
class Tips;
class UserSteps;
class WindowRegistry;

// One run of the client, from the login screen to the next restart. It owns everything long-lived; to start anew, it is
// destroyed and made again.
class Game {
public:
    explicit Game(Host& host);
    ~Game();

    Host& host;
    std::unique_ptr<UserSteps> steps;
    std::unique_ptr<QORSoundManager> sounds;
    std::unique_ptr<Dialogs> dialogs;          // message boxes, popups, shopping dialogue, busy overlay
    std::unique_ptr<Tips> tips;                // tips and the broadcast band
    std::unique_ptr<Requests> requests;        // exists while connected, as do the next two
    std::shared_ptr<Player> MyPlayer;
    std::shared_ptr<GameManager> Manager;
    std::unique_ptr<WindowRegistry> g_UIMgr;   // with the first village
    std::shared_ptr<GuideLine> g_GuideLine;
    Lifetime life;                             // for answers that only the game itself waits for
};
