#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/connection.h"
#include "ui/login/notice_board.h"

class Button;
class Game;
class Widget;

// The first screen that the player can act on: the game's name, one button and, once it has faded in, the notice board.
class VynLoginUI {
public:
    VynLoginUI(Game& game, std::function<void()> login);
    void runLoginingScene();
    void showNotice(const std::string& body);

private:
    bool canEnter() const;
    void requestNotice();
    void requestUrl(const std::string& url);

    Game& game_;
    std::shared_ptr<Widget> panel_;
    Button* enter_;
    std::unique_ptr<VynNoticeUI> _uiNotice;
    Connection entered_, notice_;
};
