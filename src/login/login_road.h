#pragma once

#include <memory>
#include <vector>

#include "core/connection.h"

class Game;
class LoadingUI;
class Sheet;
class Texture;
class UpdateEngine;
class VynLoginUI;

// The way from the icon to the account: logo, login screen, update check, loading screen, connection.
class LoginRoad {
public:
    explicit LoginRoad(Game& game);
    ~LoginRoad();

    void start();
    void EnterGame();                 // the player has logged in
    void arrived();                   // the first village is shown
    void showWaitLogin(int seconds);  // the server's login queue

private:
    void showLogo();
    void enterLoaderScene();
    void initLoader();
    void initLoaderAfterLogin();
    bool updateWanted() const;
    void showLoading();
    void enterPreload();
    void SyncLoad();
    void enterGameScene();

    Game& game_;
    std::unique_ptr<VynLoginUI> g_VynLoginUI;
    std::unique_ptr<UpdateEngine> g_UpdateEngine;
    std::unique_ptr<LoadingUI> g_LoadingUI;
    std::vector<std::string> preloadList_;
    std::vector<std::shared_ptr<const Sheet>> preloaded_;  // stay for the rest of the run
    std::size_t loaded_ = 0;
    bool entered_ = false;
    std::shared_ptr<const Texture> land_;  // the ground below the first village
    Connection next_;                      // the step that waits for its time
};
