#pragma once

#include <cstddef>
#include <functional>
#include <vector>

class Button;
class Widget;

// Buttons of which one is chosen, each with the page that it shows, if it has one. The first is chosen at the start.
//     TabGroup tabs_{{{bind("btn_troops"), bind("Panel_Troops")}, {bind("btn_spells"), bind("Panel_Spells")}}};
class TabGroup {
public:
    struct Tab {
        Button& button;  // with the part "tab" it has a badge
        Widget* page = nullptr;
    };
    explicit TabGroup(std::vector<Tab> tabs);
    TabGroup(const TabGroup&) = delete;

    std::function<void(std::size_t tab)> onChoose;  // the player has tapped another one

    void choose(std::size_t tab);  // tells nobody; beyond the last: none is chosen
    std::size_t chosen() const { return chosen_; }
    void setNews(std::size_t tab, int count);
    Button& button(std::size_t tab) const { return tabs_.at(tab).button; }
    std::size_t size() const { return tabs_.size(); }

private:
    void tapped(std::size_t tab);

    std::vector<Tab> tabs_;
    std::size_t chosen_ = 0;
};
