#pragma once

#include <memory>

class Player;
class Ui;
class Widget;
struct ShopRow;

// A card of the shop: the goods, their price today, and why they can't be had now. Buildings and shields turn over.
std::shared_ptr<Widget> makeGoodsCard(Ui& ui, const Player& player, const ShopRow& goods);
