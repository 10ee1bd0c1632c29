/*
 * Fills the panels of the hero develop window: the star level with progress to the next, the
 * choice of a feed for aptitude, the shares of aptitude in the figures, and the materials a step
 * costs. Each Update takes the hero's current state and writes it into the loaded layout, keeping
 * no copy. Values that come in pairs, such as now and next, go through the helpers at the top, so
 * both sides look alike.
 */
#include "ui/hero/develop_panels.h"

#include <fmt/format.h>

#include "config/design_config.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"
#include "hero/equipment.h"
#include "hero/items.h"
#include "item/item_icon.h"
#include "player/village.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/hero/hero_motion.h"
#include "ui/hero/hero_parts.h"
#include "ui/hero/hero_sheet.h"

namespace {

// A star count without a row in the table is shown as no stars and 0%.
void showStarLevel(const Bind& panel, std::string_view strip, int stars) {
    const HeroStarUpRow* row = g_CSVHashConfig.heroStarUp.find(stars);
    showStars(panel(strip), row ? stars : 0, g_DesignConfig.hero_max_star_num);
    panel.label("Label_Value").setText(fmt::format("{}%", row ? row->value_per : 0));
}

void showTrend(const Bind& row, int now, int proposed) {
    const auto show = [&](const char* arrow, Color color) {
        row.image("Image_Apt_Drift").setPicture(arrow);
        row.label("Label_Aptitude_New").setTextColor(color);
    };
    if (proposed > now) return show(g_DesignConfig.ui_trend_arrow_up, gainColor);
    if (proposed < now) return show(g_DesignConfig.ui_trend_arrow_down, lackingColor);
    // An unchanged value still sets arrow and color, since the row may show a rise or fall from
    // the last update.
    show(g_DesignConfig.ui_trend_arrow_un, {});
}

void showShare(const Bind& row, const AptitudeShare& share) {
    row.label("Label_Aptitude_Old").setText(aptitudeText(share.now));
    row.label("Label_Aptitude_New").setText(aptitudeText(share.proposed));
    showTrend(row, share.now, share.proposed);
    row.label("Label_Value_Change").setText(share.figure.desc);
    fillBar(row("Progress_bar"), share.figure.progress);
    // Without a next progress the second bar is emptied, so that it doesn't keep an earlier
    // proposal.
    fillBar(row("Progress_barUp"), share.figure.nextProgress.value_or(0));
}

void showCost(const Bind& slot, const Village& payer, const Price& price) {
    Label &title = slot("Label_TitleName"), &amount = slot("Label_CostNum");
    ImageView& icon = slot("Image_CostMaterialIcon");
    // Items show what is held against what is needed, such as 3/10 with 3 held and 10 asked. Other
    // prices show the amount alone.
    if (price.kind == Price::Item) {
        icon.setPicture(getItemIcon(price.id));
        title.setText(getEquipNameByType(price.id));
        amount.setText(fmt::format("{}/{}", GetItemNum(payer.items, price.id), price.amount));
    } else {
        icon.setPicture(getResourceIcon(price.id));
        title.setText(fmt::format("消耗{}", getResNameByType(price.id)));
        amount.setNumber(price.amount);
    }
    // The default color is set again when the price can be paid, because a slot is reused for
    // other prices.
    amount.setTextColor(lacking(payer, price) ? lackingColor : Color{});
}

}  // namespace

// `root` is declared before `bind` in the class and so is set first, which `bind` depends on. The
// panel starts hidden, and whoever owns it has to show it.
DevelopPanel::DevelopPanel(Ui& ui, Widget& zone, std::string_view layout)
    : root(loadInto(ui, zone, layout)), bind(ui, root, layout) {
    root.setVisible(false);
}

void VynUIDevelop_StarUp::Update(const Hero& hero) {
    const bool isTop = hero.grade >= g_DesignConfig.hero_max_star_num;
    showStarLevel(bind.below("Panel_Now"), "Panel_Star_Now", hero.grade);
    bind.widget("Panel_Maximum").setVisible(isTop);
    // Set both ways on each update, as the same panel may go from a hero at the top to one below
    // it.
    for (const char* panel : {"Panel_Next", "Panel_Progress"}) bind.widget(panel).setVisible(!isTop);
    if (isTop) return;

    showStarLevel(bind.below("Panel_Next"), "Panel_Star_Next", hero.grade + 1);
    // With no row for the next star the progress reads 0/0. Otherwise 30 gathered of 120 reads
    // 30/120 and fills a quarter of the bar.
    const HeroStarUpRow* next = g_CSVHashConfig.heroStarUp.find(hero.grade + 1);
    const int progress = next ? hero.star_exp : 0, limit = next ? next->progress_limit : 0;
    bind.label("Label_203").setText(fmt::format("{}/{}", progress, limit));
    fillBar(bind("ProgressBar_201"), percentOf(progress, limit));
}

void VynUIDevelop_StarUp::stampStar(int number) { lightStar(bind("Panel_Star_Now"), number); }

VynUIDevelop_AptitudeAdd::VynUIDevelop_AptitudeAdd(Ui& ui, Widget& zone, std::function<void()> feedChosen)
    : DevelopPanel(ui, zone, "res/ui/newui/hero_aptitude_add.json") {
    // The index of the chosen tab is dropped: the callback takes no argument, and its owner can
    // ask feed() for the choice.
    feeds_.onChoose = [feedChosen = std::move(feedChosen)](std::size_t) { feedChosen(); };
}

void VynUIDevelop_AptitudeAdd::Update(const Hero& hero) {
    const int total = hero.potentials.total, most = g_DesignConfig.hero_max_aptitude_num;
    bind.label("Label_AptitudeCount").setText(aptitudeText(total));
    bind.label("Label_AptitudeValue").setText(aptitudeText(total) + "/" + aptitudeText(most));
    fillBar(bind("ProgressBar_Aptitude"), percentOf(total, most));
    // At the limit the choice of feeds gives way to a tip; exactly one of the two is visible.
    bind.widget("Panel_AddType").setVisible(total < most);
    bind.widget("Label_Tip").setVisible(total >= most);
    for (const int feed : {FEED_NORMAL, FEED_GOLD, FEED_GEM}) {
        const HeroAptAddRow* row = GetAptitudInfo(total, feed);
        // The feed's distance from FEED_NORMAL is its tab. The three constants must therefore be
        // consecutive and in the order of the tabs in feeds_, and feed() relies on the same when
        // it adds the index back. A feed without a row for this total gets an empty text.
        inner::setText(feeds_.button(feed - FEED_NORMAL), "Label_Gain",
                       row ? fmt::format("+{}~{}", aptitudeText(row->add_min), aptitudeText(row->add_max)) : "");
    }
}

void VynUIDevelop_AptitudeAdd::stampTotal() { stampIn(bind.widget("Label_AptitudeCount")); }

void VynUIDevelop_AptitudeDis::Update(const EquipMgr& equips, const Hero& hero) {
    bind.label("Label_AptitudeCount").setText(aptitudeText(hero.potentials.total));
    bind.widget("Label_Desc").setVisible(isAptutideChange(hero));
    bind.widget("Label_Unfed").setVisible(hero.potentials.total == 0);
    // Without attributes for this type and level the shares aren't worked out, and the three rows
    // keep what they showed. The labels above are set first so that they are right in either case.
    if (!GetAttributeCfg(hero.type_id, hero.level)) return;
    const auto [damage, life, speed] = aptitudeShares(equips, hero);
    showShare(bind.below("Panel_Attack"), damage);
    showShare(bind.below("Panel_Life"), life);
    showShare(bind.below("Panel_Speed"), speed);
}

void refreshMaterialPanel(const Bind& bind, const Village& payer, const Prices& prices) {
    // Goes through all the slots, not just the prices, to hide those left from a longer price. Two
    // prices fill slots 1 and 2 and hide 3 to 5; lines beyond the fifth aren't shown.
    for (std::size_t line = 0; line < costSlots; ++line) {
        const std::string slot = numbered("Panel_Cost", static_cast<int>(line) + 1);
        bind.widget(slot).setVisible(line < prices.size());
        if (line < prices.size()) showCost(bind.below(slot), payer, prices[line]);
    }
}
