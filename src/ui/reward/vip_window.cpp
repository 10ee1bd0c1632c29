/*
 * Shows the progress to the next VIP level and a page for each level with its benefits and award.
 * Pages count from 0 and levels from 1, so page p belongs to level p + 1 throughout. The
 * constructor builds the pages once; turning a page or a change in the followed topics leads to
 * refresh(), which fills them all again from the VIP table. Awards are claimed through
 * claimGoods(), which checks the room first.
 */
#include <fmt/format.h>

#include "config/design_config.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"
#include "engine/widget/scroll_view.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "player/reward/activities.h"
#include "player/reward/vip.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window_registry.h"
#include "ui/reward/claims.h"
#include "ui/reward/pages.h"
#include "ui/shop/pages.h"

namespace {

constexpr std::string_view pageLayout = "res/ui/newui/vip_item.json";

// The way to the next VIP level, and a page for what each level brings.
class VIPInfoUI : public Window {
public:
    explicit VIPInfoUI(const WindowSetup& setup);

private:
    void refresh() override;
    void showProgress();
    void showPage(const Bind& page, const VipRow& row);
    void showArrow(std::string_view name, int step);
    void take(int level);

    PageView& view_ = bind("PageView_Levels");
    // Bindings in the order of the pages in view_: index 0 is level 1.
    std::vector<Bind> pages_;
};

VIPInfoUI::VIPInfoUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/vip.json") {
    shrinksOnClose = true;
    closeWith({"btn_close", "Panel_close"});
    bind.widget("btn_pay").onTap = [this] {
        windows.openPage(shop_goods_ui, {.category = SHOP_TREASURE, .fromShop = true});
    };
    // Neither arrow checks the range; showArrow() hides the one that has no page on its side.
    bind.widget("btn_previous").onTap = [this] { view_.turnTo(view_.page() - 1); };
    bind.widget("btn_next").onTap = [this] { view_.turnTo(view_.page() + 1); };
    for (int level = 1; level <= g_DesignConfig.max_vip_level; ++level) {
        const auto page = ui().load(pageLayout);
        // All pages come from the same layout, so each gets a name of its own.
        page->name = numbered("Panel_Vip_", level);
        view_.addPage(page);
        // The level is captured by value, because the loop variable is gone when the button is
        // tapped.
        pages_.emplace_back(ui(), *page, pageLayout).widget("btn_take").onTap = [this, level] { take(level); };
    }
    view_.onTurned = [this](int) { markStale(); };
    follow({Topic::Vip, Topic::Account});
}

void VIPInfoUI::take(int level) {
    const VipRow* row = g_CSVHashConfig.vip.find(level);
    // A level up to max_vip_level may lack a row in the table; then there is nothing to claim.
    if (!row) return;
    // The claim may wait for an answer to the popup, so it is dropped if the window has gone by
    // then.
    claimGoods(game, goodsOf(row->item_award), whileAlive(life, [this, level] { takeVipAward(player(), level); }));
}

void VIPInfoUI::refresh() {
    showProgress();
    showArrow("btn_previous", -1);
    showArrow("btn_next", 1);
    int level = 0;
    for (const Bind& page : pages_) {
        // Compares the old value and then counts up: for the first page 0 is compared with the
        // page in view, while the dot and the row below use 1.
        const bool isShown = level++ == view_.page();
        bind.image(numbered("Image_Dot_", level))
            .setPicture(isShown ? g_DesignConfig.vip_page_point_select : g_DesignConfig.vip_page_point_unselect);
        // Without a row the page keeps what it last showed.
        if (const VipRow* row = g_CSVHashConfig.vip.find(level)) showPage(page, *row);
    }
}

void VIPInfoUI::showProgress() {
    const Vip& vip = player().of<Vip>();
    const VipRow* next = nextVipRow(vip.vipLevel);
    // Stays 0 at the highest level, where there is no next row.
    const double gems = next ? gemsToReach(*next, vip.paySum) : 0;
    bind.label("Label_Level").setText(fmt::format("VIP{}", vip.vipLevel));
    Label& tip = bind("Label_Next");
    ProgressBar& bar = bind("PBar_Paid");
    tip.setVisible(gems > 0);
    // Past this line next isn't null, since only a next row can give more than 0 gems. The bar is
    // full when nothing is left to pay.
    if (gems <= 0) return bar.setPercent(100);
    tip.setText(fmt::format("继续充值{}宝石可升级到V{}", gems, next->id));
    // Measured from the very first payment, not from the present level: 300 paid of a total of
    // 1000 fills 30 percent, whatever the level.
    bar.setShare(vip.paySum, paidSumFor(*next));
}

// An arrow counts the awards that wait on its side.
void VIPInfoUI::showArrow(std::string_view name, int step) {
    const auto exists = [&](int page) { return page >= 0 && page < view_.pages(); };
    int waiting = 0;
    // Walks from the neighbouring page to the end on that side. From page 2 with step -1 it looks
    // at pages 1 and 0, which are levels 2 and 1.
    for (int page = view_.page() + step; exists(page); page += step)
        if (vipAwardClaim(player(), page + 1) == Claim::Ready) ++waiting;
    // Hidden at the first or the last page, where the count is 0 as well.
    bind.widget(name).setVisible(exists(view_.page() + step));
    showBadge(bind.below(name)("badge"), waiting);
}

// Fills one page from its row. The row's id serves as the level for the claim, so it must match
// the number that the button passes to take().
void VIPInfoUI::showPage(const Bind& page, const VipRow& row) {
    const Claim claim = vipAwardClaim(player(), row.id);
    page.label("Label_Rank").setText(fmt::format("V{}", row.id));
    page.label("Label_Title").setText(fmt::format("VIP特权:{}{}", row.id, claim == Claim::Unearned ? "(未开启)" : ""));
    page.label("Label_Condition").setText(fmt::format("充值{}元可获取VIP{}特权", row.condition, row.id));
    page.label("Label_Energy").setText(fmt::format("+{}", row.energy_acc));
    // One value of the table means "no limit" and is shown in words instead of as a number.
    page.label("Label_Sweeps")
        .setText(row.free_trust == sweepsWithoutLimit ? "无上限" : std::to_string(row.free_trust));
    page.label("Label_Purchases").setNumber(row.buy_energy_count);
    showAwards(game, page("Panel_Awards"), goodsOf(row.item_award));
    showClaim(page("btn_take"), claim);
}

}  // namespace

void registerVipWindow(WindowRegistry& windows) { windows.add<VIPInfoUI>(vip_ui); }
