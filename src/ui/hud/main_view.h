#pragma once

#include <memory>

#include "core/connection.h"
#include "player/events.h"
#include "ui/hud/hud_buttons.h"
#include "ui/hud/hud_figures.h"
#include "ui/hud/war_panel.h"

class ChatSide;

// The heads-up display over the own village. It follows the account and redraws once a frame.
class QoRMainUIView {
public:
    QoRMainUIView(Game& game, WindowHost& windows);
    ~QoRMainUIView();

    Widget& root() { return *root_; }
    void setVisible(bool shown) { root_->setVisible(shown); }
    void showTown(bool inTown);
    void hud_update();  // at once and without counting: another scene was shown meanwhile

private:
    void follow(const Event& event);
    void showLeagueNews(bool shown);
    void refresh(bool counting);

    Game& game_;
    std::shared_ptr<Widget> root_;
    const Bind bind_;

public:
    HudFigures figures;
    HudButtons buttons;
    WarPanel war;

private:
    std::unique_ptr<ChatSide> chat_;
    Widget& leagueNews_;
    bool stale_ = false;
    Connection listening_;
};
