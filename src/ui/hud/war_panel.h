#pragma once

#include "engine/layout/bind.h"
#include "ui/common/page.h"

class Game;
class Label;
class Node;
class Player;
class WindowHost;

// The big button of war, and the ways to fight that it shows.
class WarPanel {
public:
    WarPanel(Game& game, WindowHost& windows, const Bind& bind, Widget& hud);
    void refresh(const Player& player);

    // Missions lead here: the button in question gleams until the next choice.
    void showDungeonButtonTips(bool shown) { showTips(dungeonLight_, shown); }
    void showLootButtonTips(bool shown) { showTips(lootLight_, shown); }
    void hideButtonTips();

private:
    void SetGuildWarnTips(bool shown, std::string_view text);
    void open(bool opened);
    void showTips(Node& light, bool shown);
    void lead(Widget& button, Opening page);

    Game& game_;
    WindowHost& windows_;
    Widget &panel_, &usual_, &ways_;
    Widget &guildWar_, &noGuild_;
    Widget& warning_;
    Label& warningText_;
    Node &lootLight_, &dungeonLight_;
    bool opened_ = false;
};
