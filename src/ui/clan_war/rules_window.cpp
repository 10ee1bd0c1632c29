/*
 * Shows the rules of the war one page at a time, with a tab for each page and two buttons that
 * turn them in a circle. Opening the window, tapping a tab and turning a page all go through
 * SetShowIndex, which keeps the number in range and marks the window stale. refresh then sets the
 * tabs and pictures and takes the text from the table row with that number.
 */
#include <algorithm>
#include <vector>

#include "config/tables.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "ui/clan_war/pages.h"
#include "ui/common/window_registry.h"

namespace {

// Works as a count because the pages are numbered from idxOverview = 1 without gaps, so the last
// one, 4, is also how many there are.
constexpr int pageCount = idxResult;

class QoRUIGuildWarRegulationUI : public Window {
public:
    explicit QoRUIGuildWarRegulationUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/gw_regulation.json") {
        closeWith({"Button_Close", "Panel_close"});
        // Button_forward counts up and goes from 4 to 1; Button_next counts down and goes from 1
        // to 4.
        bind.button("Button_forward").onTap = [this] { SetShowIndex(page_ == pageCount ? 1 : page_ + 1); };
        bind.button("Button_next").onTap = [this] { SetShowIndex(page_ == 1 ? pageCount : page_ - 1); };
        for (int page = 1; page <= pageCount; ++page) tab(page).onTap = [this, page] { SetShowIndex(page); };
    }

    void opened(const WarRulesPage& wanted) { SetShowIndex(wanted.page); }
    static std::vector<WarRulesPage> examples(Game&) {
        return {{idxOverview}, {idxPrepare}, {idxFighting}, {idxResult}};
    }

private:
    Button& tab(int page) const { return bind(numbered("CheckBox_Page", page)); }

    void SetShowIndex(int page) {
        // A number from outside is brought into range: 0 becomes 1 and 9 becomes 4.
        page_ = std::clamp(page, 1, pageCount);
        markStale();
    }

    void refresh() override {
        for (int page = 1; page <= pageCount; ++page) {
            tab(page).setSelected(page == page_);
            bind.widget(numbered("Image_Arrow", page)).setVisible(page == page_);
            bind.widget(numbered("Image_Topic", page)).setVisible(page == page_);
        }
        const ClanWarRegulationRow* row = g_CSVHashConfig.clanwarregulation.find(page_);
        if (!row) return;
        bind.label("Label_DescTitle").setText(row->title);
        bind.label("Label_DescInfo").setText(row->describe);
    }

    int page_ = idxOverview;
};

}  // namespace

void registerWarRulesWindow(WindowRegistry& windows) { windows.add<QoRUIGuildWarRegulationUI>(war_rules_ui); }
