#pragma once

#include <any>
#include <functional>
#include <vector>

#include "ui/common/window.h"

class Player;

int newsOfHeroes(const Player& player);
int newsOfEquipment(const Player& player);

// A short list of what has something to win now, each with its number and the page where it is done.
class QuickPanel : public Window {
public:
    struct Entry {
        const char *button, *badge, *count;
        std::function<int(const Player&)> number;
        const char* page;
        std::function<std::any(const Player&)> parameter;
    };
    QuickPanel(Game& game, WindowHost& host, std::string_view layout, std::vector<Entry> entries);

protected:
    void refresh() override;

private:
    std::vector<Entry> entries_;
};

// "hero_message_ui"
class HeroMessages : public QuickPanel {
public:
    HeroMessages(Game& game, WindowHost& host);
};

// "equip_message_ui"
class EquipMessages : public QuickPanel {
public:
    EquipMessages(Game& game, WindowHost& host);
};
