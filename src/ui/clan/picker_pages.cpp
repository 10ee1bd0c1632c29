// The pages on which a flag or a location is chosen for the page that led there.
#include <functional>
#include <utility>
#include <vector>

#include "config/tables.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "guild/clan_rules.h"
#include "ui/clan/clan_frame.h"
#include "ui/common/icons.h"

namespace {

// What both pickers share: a subclass gathers the ids in its `Refresh` and draws a single one in
// `fill`, while `offer` handles the mark, the tap and the way back.
class PickerPage : public ClanPage {
protected:
    using ClanPage::ClanPage;

    void offer(const std::vector<int>& ids, int current, std::function<void(int)> chosen) {
        list_.show(ids, std::identity{}, [this, current](int id, Widget& cell) {
            // Set to true or false for each button, so that a cell doesn't keep the mark of an
            // earlier choice. A cell that isn't a button gives null here and goes unmarked.
            if (auto* card = dynamic_cast<Button*>(&cell)) card->setSelected(id == current);
            fill(Bind(ui(), cell, tag), id);
        });
        // The page may be shown again after it has been scrolled; a new offer starts at the top.
        list_.scrollTo(0);
        // Keeps its own copy of `ids`, because the vector in `Refresh` is gone when a row is
        // tapped. The index counts rows, not ids: with 1, 2, 5 a tap on index 2 reports 5.
        list_.onRow = [this, ids, chosen = std::move(chosen)](std::size_t index) {
            // Called before going back, so the page behind already has the new value when it
            // appears again.
            if (chosen) chosen(ids[index]);
            frame.BackPage();
        };
    }

private:
    virtual void fill(const Bind& cell, int id) = 0;

    ListView& list_ = bind("ListView_Choices");
};

class VynClanUIPanel_spFlag : public PickerPage {
public:
    explicit VynClanUIPanel_spFlag(const ClanPageSetup& setup)
        : PickerPage(setup, "res/ui/newui/guild_flag_picker.json") {}

    void Refresh(const FlagChoice& choice) {
        std::vector<int> ids;
        for (const ClanFlagRow& row : g_CSVConfig.clanflag) ids.push_back(row.id);
        offer(ids, choice.current, choice.chosen);
    }
    static std::vector<FlagChoice> examples(Game&) { return {{}}; }

private:
    void fill(const Bind& cell, int id) override { cell.image("Image_Flag").setPicture(getClanFlagIcon(id)); }
};

class VynClanUIPanel_LvLocation : public PickerPage {
public:
    explicit VynClanUIPanel_LvLocation(const ClanPageSetup& setup)
        : PickerPage(setup, "res/ui/newui/guild_location_picker.json") {}

    void Refresh(const LocationChoice& choice) {
        std::vector<int> ids;
        // The rows below `firstRealLocation` are offered only for a search; as a clan's own
        // location they can't be chosen.
        for (const ClanLocationRow& row : g_CSVConfig.clanlocation)
            if (choice.forSearch || row.id >= firstRealLocation) ids.push_back(row.id);
        offer(ids, choice.current, choice.chosen);
    }
    // The search variant is the fuller one: it leaves out no row of the table.
    static std::vector<LocationChoice> examples(Game&) { return {{.forSearch = true}}; }

private:
    void fill(const Bind& cell, int id) override { cell.label("Label_Location").setText(GetClanLocation(id)); }
};

}  // namespace

void registerPickerPages(ClanPages& pages) {
    pages.add<VynClanUIPanel_spFlag>(pageFlag);
    pages.add<VynClanUIPanel_LvLocation>(pageLocation);
}
