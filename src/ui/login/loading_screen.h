#pragma once

#include "ui/login/cover.h"

class Game;

// Covers the time from the login to the first village with a tip to read and a bar that fills.
class LoadingUI {
public:
    explicit LoadingUI(Game& game);
    void runLoadingScene();
    void setProgress(float percent);
    void showWaitLogin(int seconds);  // the login waits in the server's queue

private:
    void countDown();

    Game& game_;
    LoadingPanel panel_;
    std::shared_ptr<Widget> _uiWaitLogin;
    Label* waiting_ = nullptr;
    int _nCountdownSec = 0;
};
