#pragma once

#include <memory>

#include "ui/hud/main_view.h"

// What lies over the own village: figures, buttons and all windows. Made with the first village, it moves from one to
// the next.
class Hud {
public:
    explicit Hud(Game& game);
    ~Hud();

    void attach(Node& scene);         // to the village that is shown now
    void attachWindows(Node& scene);  // to another player's village: no figures, no buttons, and no window open yet
    void attachInTown(Node& scene);   // to the town hub: only the purses
    std::unique_ptr<QoRMainUIView> qorMain;

private:
    bool return_key();

    Game& game_;
    Connection backKey_, clanNews_;
};

// The display of this game; made when it is first asked for.
Hud& hud_init(Game& game);
