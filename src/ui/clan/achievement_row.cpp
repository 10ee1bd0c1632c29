/*
 * Puts two copies of one cell layout into a panel and fills each from an optional achievement. A
 * cell is hidden when it has no achievement or the table has no row for it, and the other cell
 * keeps its place.
 */
#include "ui/clan/achievement_row.h"

#include <fmt/format.h>

#include "config/tables.h"
#include "engine/layout/bind.h"
#include "engine/widget/label.h"
#include "engine/widget/panel.h"
#include "engine/widget/progress_bar.h"
#include "ui/common/pieces/marks.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/playerinfo_achieve.json";
constexpr int idsAType = 10;

}  // namespace

VynClanUiItem_RoleAchieveInfo::VynClanUiItem_RoleAchieveInfo(Ui& ui, float width)
    : row(std::make_shared<Panel>(ui)), ui_(ui), left_(row->add(ui.load(layout))), right_(row->add(ui.load(layout))) {
    const Size cell = left_.size();
    row->setSize({width, cell.height});
    // Positions are centres: in a width of 800, cells 380 wide go to 190 and 610, with 40 between
    // them.
    left_.setPosition({cell.width / 2, cell.height / 2});
    right_.setPosition({width - cell.width / 2, cell.height / 2});
}

void VynClanUiItem_RoleAchieveInfo::Update(const std::optional<p_achieve>& left,
                                           const std::optional<p_achieve>& right) {
    fill(left_, left);
    fill(right_, right);
}

void VynClanUiItem_RoleAchieveInfo::fill(Widget& cell, const std::optional<p_achieve>& achievement) {
    // Type 3 at level 2 gives the key 32. Keys stay distinct only while levels are below ten.
    const AchieveRow* design =
        achievement ? g_CSVHashConfig.achieve.find(achievement->type * idsAType + achievement->level) : nullptr;
    cell.setVisible(design != nullptr);
    if (!design) return;
    const Bind bind(ui_, cell, layout);
    bind.label("Label_AchieveName").setText(design->name);
    bind.label("Label_Condition").setText(design->desc);
    showStars(bind("Image_FinishedStar"), achievement->level);
    // Reaching the count is enough, so 10 of 10 swaps the bar for the label.
    const bool done = achievement->counter >= design->actioncount;
    bind.widget("Label_Progress1").setVisible(done);
    bind.widget("Image_Progress2").setVisible(!done);
    ProgressBar& bar = bind("ProgressBar_Progress2");
    bar.setShare(achievement->counter, design->actioncount);
    bind.label("Label_Progress2").setText(fmt::format("{}/{}", achievement->counter, design->actioncount));
}
