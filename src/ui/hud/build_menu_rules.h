#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "common/game_types.h"
#include "scene/village/build_action.h"

class Player;
struct BuildRecord;

// One button under what is selected on a map: what it says, and why it can't be used now.
struct MenuButton {
    BuildAction action = BuildAction::Info;
    std::string label;
    std::string icon;
    std::optional<Cost> price;
    std::string figure;      // in place of a price: an amount to collect, a time
    std::string hint;        // says why nothing would happen
    bool lacking = false;    // more than the player has; the tap offers the rest
    bool idle = false;       // nothing would happen
    bool coolsDown = false;  // its icon is grey; gems would skip the wait

    friend bool operator==(const MenuButton&, const MenuButton&) = default;
};
using MenuButtons = std::vector<MenuButton>;

MenuButtons get_choose_build_btn(const Player& player, const BuildRecord& building);  // in the own village
MenuButtons get_line_wall_btn(const Player& player, std::span<const int> walls, bool editing = false);
MenuButtons get_edit_choose_btn(const Player& player, const BuildRecord* building);  // in the layout editor
MenuButtons get_watch_build_btn(const BuildRecord& building);                        // in a village that is visited

std::string getMenuBuildLbl(const BuildRecord& building);  // "训练营(3级)"
