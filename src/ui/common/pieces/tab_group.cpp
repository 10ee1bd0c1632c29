/*
 * Keeps one button of a group selected and shows only its page, if it has one. Taps go through
 * `tapped`, which reports a change, while `choose` tells nobody. The handlers hold `this`, so the
 * group must stay at its address.
 */
#include "ui/common/pieces/tab_group.h"

#include "engine/widget/button.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"

TabGroup::TabGroup(std::vector<Tab> tabs) : tabs_(std::move(tabs)) {
    for (std::size_t tab = 0; tab < tabs_.size(); ++tab) tabs_[tab].button.onTap = [this, tab] { tapped(tab); };
    choose(0);
}

void TabGroup::choose(std::size_t tab) {
    chosen_ = tab;
    for (std::size_t each = 0; each < tabs_.size(); ++each) {
        tabs_[each].button.setSelected(each == tab);
        if (Widget* page = tabs_[each].page) page->setVisible(each == tab);
    }
}

void TabGroup::setNews(std::size_t tab, int count) {
    if (Widget* badge = inner::named(button(tab), "badge")) showBadge(*badge, count);
}

void TabGroup::tapped(std::size_t tab) {
    // Compared first, as `choose` overwrites `chosen_`.
    const bool isAnother = tab != chosen_;
    choose(tab);  // also the same one: a check box has just unchecked itself
    if (const auto tell = onChoose; tell && isAnother) tell(tab);
}
