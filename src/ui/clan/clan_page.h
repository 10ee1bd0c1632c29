#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "ui/clan/clan_views.h"
#include "ui/common/window.h"

class ClanFrame;

struct ClanPageSetup {
    WindowSetup window;  // of the window that shows the page
    ClanFrame& frame;
    std::string_view tag;
};

// A page of the clan window, written as a window is: a layout of 1116 x 524 and a class in one .cpp file, with `bind`,
// `follow` and `refresh`. `leave()` closes the window that shows it, and `windows` is that window's registry.
//     class ClanInfoPage : public ClanPage {
//     public:
//         explicit ClanInfoPage(const ClanPageSetup& setup) : ClanPage(setup, "res/ui/newui/clan_info.json") {
//             bind.button("Button_WarLog").onTap = [this] { frame.ShowPage(pageWarLog); };
//         }
//         void Refresh(const ShownClan& clan);            // a page without a parameter may have `void Refresh()`
//         static std::vector<ShownClan> examples(Game&);  // for the console and the test of all windows
//     };
//     void registerClanInfoPages(ClanPages& pages) { pages.add<ClanInfoPage>(pageMyClan); }  // see page_list.cpp
// Back leads to a page as it was left: `Refresh` is called again only if the page has shown something else meanwhile.
class ClanPage : public Window {
protected:
    ClanPage(const ClanPageSetup& setup, std::string_view layout);

    ClanFrame& frame;            // ShowPage, BackPage
    const std::string_view tag;  // a class that is registered for two tags is made twice
};

// How to make the page of each tag.
class ClanPages {
public:
    struct Recipe {
        std::function<std::unique_ptr<ClanPage>(const ClanPageSetup&)> make;
        std::function<void(ClanPage&, const std::any& parameter)> refresh;
        std::function<std::vector<ClanView>(Game&)> examples;
    };

    template <class Kind, class Parameter>
    void add(const PageTag<Parameter>& page);
    const std::map<std::string_view, Recipe>& recipes() const { return recipes_; }

private:
    std::map<std::string_view, Recipe> recipes_;
};

ClanPages allClanPages();

template <class Kind, class Parameter>
void ClanPages::add(const PageTag<Parameter>& page) {
    constexpr bool hasParameter = !std::same_as<Parameter, NoParameter>;
    Recipe& recipe = recipes_[page.tag];
    recipe.make = [](const ClanPageSetup& setup) { return std::make_unique<Kind>(setup); };
    if constexpr (hasParameter) {
        recipe.refresh = [](ClanPage& made, const std::any& parameter) {
            static_cast<Kind&>(made).Refresh(std::any_cast<const Parameter&>(parameter));
        };
        recipe.examples = [page](Game& game) {
            std::vector<ClanView> views;
            for (const Parameter& example : Kind::examples(game)) views.push_back(page.with(example));
            return views;
        };
    } else {
        recipe.refresh = []([[maybe_unused]] ClanPage& made, const std::any&) {
            if constexpr (requires(Kind kind) { kind.Refresh(); }) static_cast<Kind&>(made).Refresh();
        };
        recipe.examples = [page](Game&) { return std::vector<ClanView>{page}; };
    }
}
