#pragma once

#include <memory>
#include <set>
#include <string>

#include "core/lifetime.h"
#include "core/timers.h"
#include "host.h"
#include "ui/login/notice.h"

class Dialogs;
class GainItemUI;
class GameManager;
class GuideLine;
class Hud;
class LoginExchange;
class LoginRoad;
class NetMgr;
class PlatformData;
class Player;
class QORSoundManager;
class Requests;
class ResourceManager;
class Tips;
class UserSteps;
class WindowRegistry;

// One run of the client, from the logo to the next restart. It owns everything long-lived; to start anew, it is
// destroyed and made again.
class Game {
public:
    explicit Game(Host& host);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    void start();
    void step(double seconds);  // once a frame
    // An error that nobody caught: the player is led back to the login.
    std::string handleScriptError(std::string message);

    Host& host;
    Timers timers;  // real time, whatever speed the scenes run at
    std::unique_ptr<UserSteps> steps;
    std::unique_ptr<QORSoundManager> sounds;
    std::unique_ptr<Dialogs> dialogs;          // message boxes, popups, shopping dialogue, busy overlay
    std::unique_ptr<Tips> tips;                // tips and the broadcast band
    std::unique_ptr<GainItemUI> gain_item_ui;  // what has just been received
    std::unique_ptr<PlatformData> platform;    // the channel, leaving the game
    std::unique_ptr<NetMgr> net;
    std::unique_ptr<Requests> requests;
    std::unique_ptr<LoginExchange> login;
    std::unique_ptr<LoginRoad> road;   // logo, login screen, update, loading
    std::shared_ptr<Player> MyPlayer;  // exists from the login reply on, like `Manager`
    std::unique_ptr<ResourceManager> ResManager;
    std::unique_ptr<GameManager> Manager;
    std::unique_ptr<WindowRegistry> g_UIMgr;  // made with the first village
    std::unique_ptr<GuideLine> g_GuideLine;
    std::unique_ptr<Hud> hud;  // made with the first village

    NoticeContent g_LstNoticeContent;  // the last notice of the server
    Lifetime life;                     // for answers that only the game itself waits for

private:
    Connection spending_;
    std::set<std::string> errors_;
};
