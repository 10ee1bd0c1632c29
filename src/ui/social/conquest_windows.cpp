// The player's master and vassals, the troops that he stations with one, and the log of it all.
#include <fmt/format.h>

#include <algorithm>
#include <numeric>
#include <utility>
#include <vector>

#include "common/constants_rules.h"
#include "core/time_text.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "game_manager.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/social/conquest.h"
#include "player/social/friends.h"
#include "ui/common/dialogs.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/steady_list.h"
#include "ui/common/pieces/troop_picker.h"
#include "ui/common/ticker.h"
#include "ui/common/window_registry.h"
#include "ui/reward/claims.h"
#include "ui/search/pages.h"
#include "ui/social/pages.h"

namespace {

// Used both to build the rows of the list and to bind their widgets in refresh, so the two can't
// drift apart.
constexpr std::string_view vassalLayout = "res/ui/newui/slave_item.json";

// The level of the town hall is the index itself, without an offset, so the table needs an entry
// for every level that a player can have.
SlaveConfig limitsOf(const Player& player) { return jq_slave_config[player.buildModel.townHallLevel()]; }

// Fills what the master's panel and a vassal's row have in common. The name is a parameter because
// it comes from master_name in one case and from slave_name in the other.
void showRelation(const Bind& block, std::string_view name, const SlaveRelation& relation) {
    block.label("Label_Name").setText(name);
    block.label("Label_Level").setText(fmt::format("LV.{}", relation.level));
    block.label("Label_Power").setText(fmt::format("战力：{}", relation.fp));
    block.label("Label_TaxGold").setNumber(relation.taxes_gold);
    block.label("Label_TaxWater").setNumber(relation.taxes_water);
    block.label("Label_TaxOil").setNumber(relation.taxes_oil);
}

// Shows the player's master, or that he is free, and below it his vassals with their taxes and
// stationed troops. Everything is read anew from Conquest in refresh; the window itself remembers
// only whether help was called for since it was opened. The buttons send requests or lead to the
// pages for troops, events and search.
class ConquestWindow : public Window {
public:
    explicit ConquestWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/slave.json") {
        closeWith({"btn_close", "Panel_close"});
        follow({Topic::Conquest});
        bind.button("Button_Help").onTap = [this] { send_request_help(); };
        bind.button("Button_Revolt").onTap = [this] { revolt(); };
        bind.button("Button_Events").onTap = [this] { windows.openPage(slave_message_ui); };
        bind.button("Button_Conquer").onTap = [this] { conquerMore(); };
    }
    void opened() {
        hasCalled_ = false;
        vassals_.startAnew();
    }

private:
    void refresh() override {
        const Conquest& conquest = player().of<Conquest>();
        const auto& master = conquest.masterInfo;
        // One of the two panels is visible at a time, and masterInfo, empty while the player is
        // free, decides which.
        bind.widget("Panel_Free").setVisible(!master);
        bind.widget("Panel_Master").setVisible(master.has_value());
        if (master) showRelation(bind.below("Panel_Master"), master->master_name, *master);
        bind.label("Label_Called").setText(hopeOfFreedom());

        bind.label("Label_Count")
            .setText(fmt::format("奴隶：{}/{}", conquest.slaveList.size(), limitsOf(player()).vassals));
        showBadge(bind.below("Button_Events")("Panel_News"), conquest.showTishiCount);
        bind.widget("Panel_NoSlaves").setVisible(conquest.slaveList.empty());
        // The rows are keyed by slave_id, which tells the list which row belongs to which vassal
        // from one refresh to the next.
        vassals_.show(conquest.slaveList, &SlaveRelation::slave_id, [this](const SlaveRelation& vassal, Widget& row) {
            showVassal({ui(), row, vassalLayout}, vassal);
        });
    }

    // Until a call for help has been accepted this is a hint on how to get free. Afterwards it
    // depends on the friend list: if that is empty, nobody could have been reached, and the text
    // asks the player to add friends.
    const char* hopeOfFreedom() const {
        if (!hasCalled_) return "三星击败主人就能重获自由";
        return player().of<Friends>().friendList.empty() ? "还没有好友，先去添加几个吧" : "已向所有好友求救";
    }

    void showVassal(const Bind& row, const SlaveRelation& vassal) {
        showRelation(row, vassal.slave_name, vassal);
        const int used = stationedHousing(vassal.station_troops), room = limitsOf(player()).housing;
        row.label("Label_Troops").setText(fmt::format("{}/{}", used, room));
        ProgressBar& bar = row("ProgressBar_Troops");
        bar.setShare(used, room);

        // The handlers run long after this call has returned, so they hold a copy of the id, or of
        // the whole vassal for the levy, and not the reference.
        const std::int64_t id = vassal.slave_id;
        row.button("Button_Release").onTap = [this, id] { send_release_slave(player(), id); };
        row.button("Button_Station").onTap = [this, id] { windows.openPage(slave_troops_ui, {id}); };
        Button& levy = row("Button_Levy");
        levy.onTap = [this, vassal] { levyFrom(vassal); };
        levy.setGray(!hasTaxes(vassal));
        levy.setTitle(hasTaxes(vassal) ? "收税" : "暂无税收");
    }

    // The request for the taxes is only handed over here as a callback, for claimGoods to run. It
    // captures this window, hence the tie to its life.
    void levyFrom(const SlaveRelation& vassal) {
        claimGoods(game, taxesOf(vassal),
                   whileAlive(life, [this, id = vassal.slave_id] { send_get_resource(player(), id); }));
    }

    void send_request_help() {
        game.requests->request(c2s_slave_request_help{}).accepted(life, [this] {
            // Set only when the server has accepted. The flag belongs to the window and not to
            // Conquest, so no topic announces the change and markStale has to ask for the refresh.
            hasCalled_ = true;
            markStale();
        });
    }

    void revolt() {
        const auto& master = player().of<Conquest>().masterInfo;
        // The second id is the one to be freed, here the player himself; the friends window passes
        // the friend's id in its place. The master is looked up at the tap, as he may be gone
        // since the last refresh.
        if (master) game.Manager->entries.send_against_master(master->master_id, player().pId);
        leave();
    }

    void conquerMore() {
        if (!hasRoomForVassal(player()))
            return game.dialogs->showMBox(popupText::noVassalPlace, popupText::townHallLimitsVassals);
        // The search takes the place of this window instead of opening above it.
        windows.replaceTop(search_ui.with(SearchFor::Conquest));
    }

    SteadyList vassals_{ui(), bind("ListView_Slaves"), vassalLayout};
    bool hasCalled_ = false;
};

// The troops that are picked are sent when the window closes, and leave the camps when the server has agreed.
class StationPicker : public TroopPicker {
public:
    // Follows Conquest because the vassal, his troops and the right to station any can change
    // while the picker is open.
    explicit StationPicker(const WindowSetup& setup) : TroopPicker(setup) { follow({Topic::Conquest}); }
    void opened(const ShownVassal& vassal) {
        vassalId_ = vassal.id;
        picks_.clear();
    }
    // Supplies an argument for opening the page without a tap on a row: the first vassal, or id 0
    // when there is none, for which vassal() has to cope with finding nobody.
    static std::vector<ShownVassal> examples(Game& game) {
        const auto& vassals = game.MyPlayer->of<Conquest>().slaveList;
        return {{vassals.empty() ? 0 : vassals.front().slave_id}};
    }

private:
    // Looked up at each use and never stored, since the vassal can be lost while the window is
    // open. The result is then null, and each caller tests it.
    const SlaveRelation* vassal() const { return getSlaveData(player(), vassalId_); }
    // Housing of the troops already stationed plus that of the picks not yet sent. With 20
    // stationed and picks worth 5, this is 25.
    int used() const { return stationedHousing(picks_) + (vassal() ? stationedHousing(vassal()->station_troops) : 0); }
    int levelOf(int type) const { return getTechnologyLevelByType(player().labMgr, type); }

    Heading heading() const override {
        const int room = limitsOf(player()).housing;
        const char* hint = used() < room ? "点击士兵，每次派出一个；关闭窗口后他们就会出发" : "驻军已满";
        return {"增援奴隶:" + (vassal() ? vassal()->slave_name : ""), "已驻军", used(), room,
                vassal() ? hint : "他已经不是你的奴隶了"};
    }

    Choice choice(int type) const override {
        // The picks are still in the camps until the server agrees, so they are subtracted here:
        // 10 in the camps and 3 picked leave 7. If the camps shrink to 2 meanwhile, the result is
        // -1, which is shown as 0 and disables the choice.
        const int picked = numOf(picks_, type), left = numOf(player().armyCampMgr.troopList, type) - picked;
        // Tests the room with one more of this type: at 28 used of 30, a troop that takes 5 would
        // make 33 and can't be picked, while one that takes 2 just fits.
        const bool fits = used() + housingOf(player(), type) <= limitsOf(player()).housing;
        return {.level = levelOf(type),
                .left = std::max(left, 0),
                .given = picked + (vassal() ? numOf(vassal()->station_troops, type) : 0),
                .enabled = vassal() && left > 0 && fits};
    }

    void pick(int type) override { addTroops(picks_, type, 1, levelOf(type)); }

    // The exchange leaves picks_ empty, so the same picks can't be sent a second time.
    void closed() override { sendMasterTroops(std::exchange(picks_, {})); }

    void sendMasterTroops(Troops picks) {
        // Closing without a pick sends nothing, and neither does closing after the vassal was
        // lost.
        if (picks.empty() || !vassal()) return;
        // The busy sign goes to the layer of all windows, because this one is closing while the
        // request is under way.
        game.requests->request(c2s_slave_station_troops{vassalId_, std::move(picks)})
            .holds(game.dialogs->busy.during(windows.layer()));
    }

    std::int64_t vassalId_ = 0;
    Troops picks_;
};

// The log shows the events as they were when it was opened, the newest on top.
class ConquestLog : public Window {
public:
    explicit ConquestLog(const WindowSetup& setup) : Window(setup, "res/ui/newui/slave_message.json") {
        closeWith({"btn_close", "Panel_close"});
    }

    void opened() {
        // A copy, which the row filler below keeps as well. Events that arrive later therefore
        // can't shift the indices that the rows stand for.
        const std::vector<SlaveEvent> events = player().of<Conquest>().slaveEventList;
        std::vector<std::size_t> newestFirst(events.size());
        // Counting up from the back gives the indices in falling order, 2, 1, 0 for three events.
        // The list of events has to be oldest first for this to put the newest on top.
        std::iota(newestFirst.rbegin(), newestFirst.rend(), 0);
        bind.widget("Panel_NoEvents").setVisible(events.empty());
        rows_.show(newestFirst, std::identity{}, [this, events](std::size_t i, Widget& row) { fill(row, events[i]); });
        rows_.scrollTo(0);
        // Resets the count that the badge on Button_Events shows in the conquest window.
        setShowTishi(player(), 0);
    }

private:
    void fill(Widget& row, const SlaveEvent& event) {
        constexpr Color white{255, 255, 255};
        constexpr float margin = 8;
        std::vector<TextPiece> pieces{{getDateBySec(event.timestamp) + "  ", white}};
        for (const EventWord& word : wordsOf(event, player().pId))
            pieces.push_back({word.text, word.isName ? playerColor : white});
        Label& text = Bind(ui(), row, "a conquest event")("Label_Event");
        text.setPieces(std::move(pieces));
        // The text must have its pieces before its height is read. A text 40 high makes a row of
        // 56, with the margin above and below; the width stays.
        row.setSize({row.size().width, text.size().height + 2 * margin});
    }

    ListView& rows_ = bind("ListView_Events");
};

}  // namespace

// The way in for callers outside. Below the required town hall level it shows a message and opens
// nothing.
void openSlavePanel(Game& game) {
    if (game.MyPlayer->buildModel.townHallLevel() < townHallForConquest)
        return game.dialogs->showMBox(popupText::townHallTooLow, popupText::opensAtTownHall3);
    game.g_UIMgr->openPage(slave_ui);
}

void registerConquestWindows(WindowRegistry& windows) {
    windows.add<ConquestWindow>(slave_ui);
    windows.add<StationPicker>(slave_troops_ui);
    windows.add<ConquestLog>(slave_message_ui);
}
