#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "ui/clan/clan_page.h"

// The place in a window where clan pages are shown, one at a time, with the way back through those that led there.
// The clan window has one; so may any window that shows a profile or a clan inside itself. Pages are made when they
// are first shown, and kept.
class ClanFrame {
public:
    ClanFrame(const WindowSetup& window, Widget& area, ClanPages pages = allClanPages());

    std::function<void()> onChange;  // another page is shown
    std::function<void()> onLeave;   // Back from the first page; unless it is set otherwise, the window closes

    void startWith(ClanView view);  // forgets the way back
    void ShowPage(ClanView view);   // Back leads to the page that is shown now
    template <class Parameter>
    void ShowPage(const PageTag<Parameter>& page, std::type_identity_t<Parameter> parameter) {
        ShowPage(page.with(std::move(parameter)));
    }
    void BackPage();

    bool canGoBack() const { return visits_.size() > 1; }
    std::string_view currentTag() const { return visits_.empty() ? "" : visits_.back().view.tag; }
    ClanPage* currentPage() const { return current_; }  // null too for a tag that nobody has registered
    Widget& area() const { return area_; }

    // The window calls them from `refresh` and `closed`: a page that nobody sees doesn't redraw.
    void resume();
    void suspend();

private:
    struct Visit {
        ClanView view;
        int number = 0;
    };
    struct Made {
        std::unique_ptr<ClanPage> page;
        int lastVisit = 0;  // the one whose parameter the page holds
    };

    void showLatest();
    Made* GetUIPanel(std::string_view tag);

    WindowSetup window_;
    Widget& area_;
    ClanPages pages_;
    std::map<std::string_view, Made> made_;
    std::vector<Visit> visits_;  // the last one is shown
    ClanPage* current_ = nullptr;
    int lastNumber_ = 0;
};
