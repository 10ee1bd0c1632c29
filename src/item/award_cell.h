#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/draw/geometry.h"
#include "item/item_icon.h"

class Game;
class Ui;
class Widget;

// Something that is won, in the frame of its rarity and with its count. A cell is the part "award" in a layout or a
// list, or made by code; it may be filled again at any time. A tap on an item opens its tip; for another deed, set the
// cell's `onTap` after filling it.
std::shared_ptr<Widget> makeAwardCell(Ui& ui);  // 96 x 96

void setItemInfo(Game& game, Widget& cell, int item, int count);  // a count of 1 or less isn't shown

struct Award {
    int id = 0;  // of an item, or the type of a hero
    int count = 1;
    bool isHero = false;  // a hero's card has no tip
};
// As `setItemInfo`; in card mode and lotteries with a glow, from the rarity `glowsFrom` on. White never glows.
void setInfo(Game& game, Widget& cell, const Award& award, std::optional<AWARD_ITEM_COLOR_LEVEL> glowsFrom = {});

// How a filled cell arrives at `target` in its parent. `landed` is not called for a cell that is gone by then.
void showAsSeal(Widget& cell, Vec2 target, std::function<void()> landed = {});  // stamped onto it
void showAsChest(Game& game, Widget& cell, Vec2 start, Vec2 target,
                 std::function<void()> landed = {});  // celebrated at `start` first
