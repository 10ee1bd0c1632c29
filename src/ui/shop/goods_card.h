#pragma once

#include <memory>
#include <string>

#include "common/missing.h"

class Player;
class Ui;
class Widget;
struct ShopRow;

// A card of the shop. Those of buildings and shields turn over.
std::shared_ptr<Widget> makeGoodsCard(Ui& ui, const ShopRow& goods);
// Shows what may change while it is looked at: the price, and whether the goods can be had now.
void showGoodsCard(Ui& ui, Widget& card, const Player& player, const ShopRow& goods);

std::string reasonAgainst(const Player& player, const ShopRow& goods, Missing missing);  // says a tap on a grey card
