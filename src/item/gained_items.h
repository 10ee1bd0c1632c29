#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "core/connection.h"
#include "messages/common.h"

class Game;
class Widget;

// What the player has just received, one item after the other, above the windows of whatever scene is shown:
//     game.gain_item_ui->openWindow(reply.awards);
// The model raises `Gained` for the same effect.
class GainItemUI {
public:
    explicit GainItemUI(Game& game) : game_(game) {}
    ~GainItemUI();

    void openWindow(const std::vector<p_goods>& goods);  // behind those that still wait
    void closeWindow();                                  // drops those that still wait
    bool getVisible() const { return open_; }

private:
    void appear();
    void followScene();
    void showNext();
    void setItem(const p_goods& goods);
    void celebrate();

    Game& game_;
    std::shared_ptr<Widget> root_;  // made when it is first needed
    std::deque<p_goods> gain_item_list;
    bool open_ = false;
    Connection beat_, backKey_;
};
