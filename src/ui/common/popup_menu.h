#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/geometry.h"

class Button;
class Label;
class Node;
class Ui;
class Widget;

struct MenuItem {
    std::string text;
    std::function<void()> chosen;
};

// What one may do with the player whose name was tapped. Made once for a list and shown at any of its rows; a tap
// beside it closes it. It lives in its parent, as long as whoever made it does.
class PopupMenu {
public:
    PopupMenu(Ui& ui, Node& parent, std::string_view title, std::vector<MenuItem> items);
    ~PopupMenu();

    void show(Vec2 position);
    void showAndPointTo(Vec2 place);  // its arrow's tip is there, however the menu must slide to fit in
    void hide();
    void setTitle(std::string_view title);
    void enableItem(std::size_t item, bool enabled);
    std::size_t getNumItems() const { return buttonList_.size(); }
    void letTouchesPass();  // the tap that closes it also does what it means below

private:
    void addItems(std::vector<MenuItem> items);

    std::shared_ptr<Widget> background_, menu_;
    Widget* indicator_;
    Label* title_;
    Vec2 indicatorRest_;
    std::vector<Button*> buttonList_;
};
