#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/connection.h"
#include "engine/draw/geometry.h"

class Button;
class Label;
class Node;
class Ui;
class Widget;

struct MenuItem {
    std::string text;
    std::function<void()> chosen;
    bool enabled = true;
    bool danger = false;  // red: it throws somebody out
};

// A menu of what one may do with the player whose name was tapped. It is made once for a list and filled for any of its
// rows; a tap beside it or the Back key closes it. It hangs in `parent`, which is as large as the screen, until its
// owner is gone.
//     menu_.open(member.name, {{"参观", [=, this] { visit(member.id); }}}, row.worldBox().centre());
class PopupMenu {
public:
    PopupMenu(Ui& ui, Node& parent, std::string_view title = {}, std::vector<MenuItem> items = {});
    ~PopupMenu();

    void open(std::string_view title, std::vector<MenuItem> items, Vec2 place);  // without items it stays closed
    void show(Vec2 position);
    void showAndPointTo(Vec2 place);  // its arrow's tip is there, however the menu must slide or turn to fit in
    void hide();
    void setTitle(std::string_view title);
    void enableItem(std::size_t item, bool enabled);
    std::size_t getNumItems() const { return buttonList_.size(); }
    void letTouchesPass();  // the tap that closes it also does what it means below

private:
    void fill(std::string_view title, std::vector<MenuItem> items);
    void addItem(const Button& model, Vec2 position, MenuItem item);

    Ui& ui_;
    std::shared_ptr<Widget> background_, menu_;
    Widget* indicator_ = nullptr;
    Label* title_ = nullptr;
    Vec2 indicatorRest_;
    std::vector<Button*> buttonList_;
    Connection backKey_;
};
