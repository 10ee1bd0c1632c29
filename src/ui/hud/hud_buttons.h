#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/layout/bind.h"

class Game;
class Label;
class Player;
class WindowHost;

// Features whose buttons a new player doesn't see yet.
enum class Feature { Vip, Heroes, Equipment, Wheel, FirstPayment, Friends, SignIn, Conquest };

bool checkUIOpenState(const Player& player, Feature feature);

// The buttons around the village: which of them a player sees, what each opens, and how much waits behind it.
class HudButtons {
public:
    HudButtons(Game& game, WindowHost& windows, const Bind& bind);
    void refresh(const Player& player);

private:
    struct Guarded {
        Widget& button;
        std::function<bool(const Player&)> isShown;
    };
    struct Badge {
        Widget& badge;
        std::function<int(const Player&)> count;
    };
    struct Group {  // its buttons close up where one is hidden
        std::vector<Node*> buttons;
        std::vector<Vec2> places;
    };

    void openPages(const Bind& bind);
    void guard(const Bind& bind);
    void countNews(const Bind& bind);
    void nameForGuide(const Bind& bind);
    void closeUp(const Group& group);

    Game& game_;
    WindowHost& windows_;
    std::vector<Guarded> guarded_;
    std::vector<Badge> badges_;
    std::vector<Group> groups_;
    Label& vip_;
};
