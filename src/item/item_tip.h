#pragma once

#include <string_view>

class Game;

// What an item is and how many the player holds, above the windows of whatever scene is shown. Any tap and the Back
// key close it; a new one takes its place.
void showItemTip(Game& game, int item);

constexpr std::string_view unknownItemText = "获取物品信息错误";
