#pragma once

#include <functional>
#include <memory>
#include <string>

#include "common/constants_map.h"
#include "core/connection.h"
#include "engine/draw/geometry.h"
#include "ui/hud/build_menu_rules.h"

class Label;
class Node;
class Ui;
class Widget;

struct BuildMenuContent {
    MenuButtons buttons;
    std::string title;  // stands above them
};

// The row of buttons under what is selected on a map. It slides in and out, one row at a time, and follows what its
// buttons show. A map has one as a member:
//     menu.show([=] { return ...content...; }, [=](BuildAction action) { ... });
class BuildMenu {
public:
    BuildMenu(Ui& ui, Node& parent, float height = jq_show_btn_height1);
    ~BuildMenu();

    void show(std::function<BuildMenuContent()> content, std::function<void(BuildAction)> tapped);
    void hide();
    void markStale() { stale_ = true; }
    Widget* hud_getInfoBtnByIndex(int index) const;  // from 1; null without such a button

private:
    void build(BuildMenuContent content);
    float addButton(const MenuButton& content, float x);  // returns how wide the button is
    void addTitle(const std::string& title);
    void slideIn();
    void slideOut();
    void gone();
    void refresh();

    Ui& ui_;
    std::shared_ptr<Node> place_;  // the row hangs on it
    std::shared_ptr<Widget> row_;
    std::vector<Widget*> cells_;  // its buttons, from the left
    Label* title_ = nullptr;
    MenuButtons shown_;
    std::function<BuildMenuContent()> content_;  // none: nothing is selected
    std::function<void(BuildAction)> tapped_;
    bool leaving_ = false, stale_ = false;
};
