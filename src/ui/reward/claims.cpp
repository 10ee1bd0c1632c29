#include "ui/reward/claims.h"

#include <fmt/format.h>

#include "engine/widget/button.h"
#include "engine/widget/progress_bar.h"
#include "item/award_cell.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"

void showAwards(Game& game, Widget& cells, std::span<const p_goods> goods) {
    auto next = goods.begin();
    for (Widget* cell : inner::children<Widget>(cells)) {
        cell->setVisible(next != goods.end());
        if (next == goods.end()) continue;
        setItemInfo(game, *cell, next->type_id, next->num);
        ++next;
    }
}

void showClaim(Button& button, Claim claim) {
    button.setVisible(true);
    button.setTitle(claim == Claim::Taken ? "已领取" : "领取");
    setUsable(button, claim == Claim::Ready);
}

void showCount(ProgressBar& bar, int count, int needed) {
    bar.setShare(count, needed);
    bar.setText(fmt::format("{}/{}", count, needed));
}
