#pragma once

#include <functional>
#include <span>

#include "player/reward/awards.h"

class Button;
class Game;
class ProgressBar;
class Widget;

// What all windows of rewards show alike.

// The cells of a panel of "award" parts, in their order; those that are left over are hidden.
void showAwards(Game& game, Widget& cells, std::span<const p_goods> goods);
void showClaim(Button& button, Claim claim);              // "领取" or "已领取"; grey and disabled unless it is ready
void showCount(ProgressBar& bar, int count, int needed);  // "3/10"

// Claims at once, or asks first when the storages have no room for all of the goods: what doesn't fit is lost.
// A claim that uses a window belongs to it: whileAlive(life, ...).
void claimGoods(Game& game, std::span<const p_goods> goods, std::function<void()> claim);
void claimActivityReward(Game& game, int activity, int key);  // the same for the reward of an activity
