/*
 * Keeps a row of cards in step with the counts of unplaced buildings. `showCounts` changes only
 * what differs from `shown_`, while `resetWarehouseUI` also restores key order by building the row
 * again. Both find a card through its tag, which is its key.
 */
#include "scene/layout/warehouse_strip.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/level_row.h"
#include "config/tables.h"
#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"

namespace {
constexpr std::string_view cardLayout = "res/ui/newui/buildcell.json";
}

void WarehouseStrip::showCounts(const std::map<int, int>& counts) {
    for (const auto& [key, count] : shown_)
        if (!counts.contains(key)) removeChildByTag(key);
    for (const auto& [key, count] : counts) {
        const auto before = shown_.find(key);
        if (before == shown_.end()) appendItem(getBuildItem(key));
        if (before == shown_.end() || before->second != count) showCount(*getChildByTag(key), count);
    }
    shown_ = counts;
}

void WarehouseStrip::resetWarehouseUI(const std::map<int, int>& counts) {
    showCounts(counts);
    std::size_t index = 0;
    // After `showCounts` there is one card for each key, but a new one stands last: 203 arriving
    // after 101 and 305 gives 101, 305, 203, which has to be rebuilt.
    if (std::ranges::all_of(counts, [&](const auto& entry) { return row(index++)->tag == entry.first; })) return;
    const float seen = scrolled();
    clear();
    // Without this, `showCounts` would take the cleared cards for present and append none.
    shown_.clear();
    showCounts(counts);
    scrollTo(std::min(seen, furthest()));
}

// A building that is still being built looks like level 1.
std::shared_ptr<Widget> WarehouseStrip::getBuildItem(int key) {
    auto card = cards_.load(cardLayout);
    card->tag = key;
    card->name = fmt::format("Button_Build{}", key);
    // Key 305 is kind 3 at level 5. Key 300 has level 0 and looks like 301, yet keeps a card of
    // its own.
    const int level = std::max(1, key % 100);
    if (const BuildRow* row = g_CSVHashConfig.build.find(levelRow(key / 100, level))) {
        const Bind bind(cards_, *card, cardLayout);
        bind.image("Image_BuildImg").setPicture("res/ui/newui/" + row->Icon);
        bind.label("Label_BuildName").setText(fmt::format("{}(LV.{})", row->Name, level));
    }
    return card;
}

void WarehouseStrip::showCount(Widget& card, int count) {
    Label& number = Bind(cards_, card, cardLayout).label("Label_BuildNum");
    number.setText(fmt::format("X{}", count));
    number.run(sequence({scaleTo(0.08f, 1.3f), scaleTo(0.12f, 1)}), "pop");
}
