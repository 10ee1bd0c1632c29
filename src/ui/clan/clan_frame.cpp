/*
 * Moves between clan pages inside one area of a window and remembers the visits that led to the
 * present one. `ShowPage` adds a visit and `BackPage` drops one; both end in `showLatest`, which
 * closes the old page, makes or finds the new one and refreshes it if needed.
 */
#include "ui/clan/clan_frame.h"

#include <utility>

#include "core/log.h"

ClanPage::ClanPage(const ClanPageSetup& setup, std::string_view layout)
    : Window(setup.window, layout), frame(setup.frame), tag(setup.tag) {
    Widget& area = frame.area();
    area.addChild(root().removeFromParent());
    root().setPosition({area.size().width / 2, area.size().height / 2});
}

ClanFrame::ClanFrame(const WindowSetup& window, Widget& area, ClanPages pages)
    : onLeave([window] { window.windows.closePage(window.key); }),
      window_(window),
      area_(area),
      pages_(std::move(pages)) {}

void ClanFrame::startWith(ClanView view) {
    // `lastNumber_` runs on, so a page kept from before still meets a new number and is refreshed.
    visits_.clear();
    ShowPage(std::move(view));
}

void ClanFrame::ShowPage(ClanView view) {
    visits_.push_back({std::move(view), ++lastNumber_});
    showLatest();
}

void ClanFrame::BackPage() {
    if (!canGoBack()) return onLeave();
    visits_.pop_back();
    showLatest();
}

void ClanFrame::resume() {
    if (current_ && !current_->isOpen()) current_->show(false);
}

void ClanFrame::suspend() {
    if (current_) current_->close(true);
}

void ClanFrame::showLatest() {
    if (ClanPage* left = std::exchange(current_, nullptr)) {
        left->close(false);
        left->root().setVisible(false);  // at once, even if it is still fading out with the window
    }
    const Visit visit = visits_.back();  // a copy: the page may turn to another one while it is refreshed
    if (Made* made = GetUIPanel(visit.view.tag)) {
        current_ = made->page.get();
        // Visit 1 shows clan 5 and visit 2 shows clan 8 on the same page. Going back finds 2 where
        // 1 is wanted, so clan 5 is filled in again. Numbers start at 1, so a new page, at 0, is
        // always refreshed.
        if (std::exchange(made->lastVisit, visit.number) != visit.number)
            pages_.recipes().at(visit.view.tag).refresh(*current_, visit.view.parameter);
        resume();
    }
    if (onChange) onChange();
}

ClanFrame::Made* ClanFrame::GetUIPanel(std::string_view tag) {
    const auto recipe = pages_.recipes().find(tag);
    if (recipe == pages_.recipes().end()) {
        devLog("No page of the clan window is registered as {}.", tag);
        return nullptr;
    }
    Made& made = made_[recipe->first];
    if (!made.page) made.page = recipe->second.make({window_, *this, recipe->first});
    return &made;
}
