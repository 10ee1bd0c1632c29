/*
 * Shows troops or spells as a row of cells and counts how many of each are marked for dismissal.
 * show rebuilds the cells only when the entries differ, so that a mere redraw keeps the marks.
 * Marks live in cells_ alone; draw hands the rows to the list, which calls fill, and fill
 * subtracts the marks from what is displayed.
 */
#include "ui/building/troop_list.h"

#include <algorithm>
#include <numeric>

#include "common/game_types.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "ui/common/pieces/unit_cells.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/armyincamp.json";
constexpr std::size_t fewestCells = 8;
constexpr Color white{}, green{0, 255, 0};

}  // namespace

TroopList::TroopList(Ui& ui, ListView& list) : ui_(ui), list_(list) {
    if (const Element* cell = ui.element(layout)) list.setRowModel(std::make_shared<const Element>(*cell));
}

void TroopList::show(std::vector<TroopEntry> entries, bool dismissible) {
    // Sorted before the comparison below, so that the same troops in another order don't count as
    // a change and cost the player the marks.
    std::ranges::sort(entries, {}, [](const TroopEntry& troop) { return std::pair(troop.type, troop.level); });
    dismissible_ = dismissible;
    // The second condition is for a first call without troops: the entries are equal then, but the
    // empty cells still have to be made.
    if (entries != entries_ || cells_.empty()) {
        entries_ = entries;
        // Fills up with cells of type 0: 3 entries give 8 cells, 10 entries give 10.
        cells_.assign(std::max(entries.size(), fewestCells), {});
        for (std::size_t i = 0; i < entries.size(); ++i) cells_[i].troop = entries[i];
    }
    draw();
}

std::vector<TroopEntry> TroopList::marked() const {
    std::vector<TroopEntry> marked;
    for (const Cell& cell : cells_)
        if (cell.subCount) marked.push_back({cell.troop.type, cell.troop.level, cell.subCount});
    return marked;
}

// Doesn't call onMark, so the caller updates whatever depends on the marks.
void TroopList::clearMarks() {
    for (Cell& cell : cells_) cell.subCount = 0;
    list_.refresh();
}

void TroopList::draw() {
    std::vector<std::uint64_t> keys(cells_.size());
    // The keys are merely positions, 1 for the first cell, and so stay the same when only the
    // contents change.
    std::iota(keys.begin(), keys.end(), 1);
    list_.showRows(std::move(keys), [this](std::size_t index, Widget& cell) { fill(index, cell); });
}

void TroopList::fill(std::size_t index, Widget& widget) {
    const auto& [troop, subCount] = cells_[index];
    const Bind bind(ui_, widget, layout);
    // Shows what would be left: of 20 troops with 3 marked, 17 in green.
    showTroop(bind("troop"), {troop.type, troop.level, troop.count - subCount});
    bind.label("count").setTextColor(subCount ? green : white);
    Widget& dismiss = bind("Button_delete");
    dismiss.setVisible(dismissible_ && troop.type && !isSpell(troop.type));
    // Captures the index and not the cell, because show may replace the cells.
    dismiss.onTap = [this, index] { mark(index); };
}

void TroopList::mark(std::size_t index) {
    Cell& cell = cells_[index];
    // Never more than there are: with 5 troops a sixth tap leaves the mark at 5.
    cell.subCount = std::min(cell.subCount + 1, cell.troop.count);
    list_.refresh();
    if (onMark) onMark();
}
