/*
 * Fills a set of numbered cells, one for each trainable troop type, with what the subclass answers
 * through heading() and choice(), and turns a tap on a cell into pick(). The order of troops_
 * decides which cell belongs to which type, for drawing and tapping alike.
 */
#include "ui/common/pieces/troop_picker.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"
#include "ui/common/pieces/unit_cells.h"

TroopPicker::TroopPicker(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/reinforce.json"), troops_(troopTypes()) {
    closeWith({"Button_Close", "Panel_close"});
    follow({Topic::Army});
    for (const int type : troops_)
        cellOf(type).widget("troop").onTap = [this, type] {
            // Comes before the question, so that a tap on a choice that is no longer enabled leads
            // to a redraw too.
            markStale();
            if (choice(type).enabled) pick(type);
        };
}

Bind TroopPicker::cellOf(int troopType) const {
    const auto place = std::ranges::find(troops_, troopType) - troops_.begin();
    return bind.below(numbered("Panel_Army", static_cast<int>(place) + 1));
}

void TroopPicker::refresh() {
    const Heading head = heading();
    bind.label("Label_Title").setText(head.title);
    bind.label("Label_Caption").setText(head.caption);
    bind.label("Label_ReinforcedNum").setText(fmt::format("{}/{}", head.used, head.limit));
    bind.label("Label_Hint").setText(head.hint);
    ProgressBar& bar = bind("ProgressBar_Reinforced");
    bar.setShare(head.used, head.limit);

    for (const int type : troops_) {
        const Choice offered = choice(type);
        TroopLook look{.type = type, .level = offered.level, .gray = !offered.enabled};
        // Without this test a troop that was never given would be labelled "x0".
        if (offered.given > 0) look.count = offered.given;
        const Bind cell = cellOf(type);
        showTroop(cell("troop"), look);
        cell.label("Label_Remainder").setText(fmt::format("还剩{}个", offered.left));
    }
}
