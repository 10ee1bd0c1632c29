#pragma once

#include <string>

class ImageView;

// Rarities, as the `color` columns of items and heroes count them.
enum class AWARD_ITEM_COLOR_LEVEL { NONE, WHITE, GREEN, BLUE, PURPLE, ORANGE };

// Ground and frame by rarity; an unknown one has those of white.
const char* GetItemIconColorImage(int color);
const char* GetItemIconFrame(int color);

std::string getItemName(int item);  // empty for an unknown item
std::string getItemIcon(int item);  // the picture alone; empty for an unknown item

// For layouts with three images of their own for an item; any of them may be null. An unknown item is an empty frame.
void setItemIconColorFM(int item, ImageView* icon, ImageView* ground, ImageView* frame);
