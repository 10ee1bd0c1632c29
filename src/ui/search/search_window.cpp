/*
 * Holds two windows: one that starts the search for an opponent, and one that lists the best
 * players by trophies. In the first, opened() sets the mode, and the mode decides which waiting
 * time counts, which panel is seen and which request search() sends. A search by id may first have
 * to pass an offer for gems; a random one goes straight to search(). The second window draws
 * whatever part of the ranking is already held and redraws when an update arrives.
 */
#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "common/constants_rules.h"
#include "common/direct_search.h"
#include "core/time_text.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/text_field.h"
#include "game.h"
#include "game_manager.h"
#include "guild/rank_lists.h"
#include "player/player.h"
#include "player/social/conquest.h"
#include "ui/common/dialogs.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/row_layout.h"
#include "ui/common/window_registry.h"
#include "ui/search/pages.h"

namespace {

// How the opponent of a raid or a conquest is found: by chance, or by his id.
class SearchWindow : public Window {
public:
    explicit SearchWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/attack_specify.json") {
        closeWith({"Button_Close", "Panel_close"});
        follow({Topic::Account});
        // The waiting time in the label runs down, so the window has to be refreshed without any
        // other change.
        followSeconds();
        bind.button("Button_Random").onTap = [this] { search(""); };
        bind.button("Button_ById").onTap = [this] { searchById(); };
    }

    void opened(SearchFor mode) {
        forLoot_ = mode == SearchFor::Loot;
        // Must follow the line that sets forLoot_, because wait() picks its timer by it.
        openedFree_ = wait() == 0;
        targetId_.setText("");
        bind.label("Label_Title").setText(forLoot_ ? "掠夺战" : "奴隶战");
        bind.widget("Panel_Loot").setVisible(forLoot_);
        bind.widget("Panel_Conquest").setVisible(!forLoot_);
    }
    static std::vector<SearchFor> examples(Game&) { return {SearchFor::Loot, SearchFor::Conquest}; }

private:
    void closed() override { targetId_.stopWriting(); }

    void refresh() override {
        // The town hall level is the index into the table, which therefore needs an entry for
        // every level a player can reach.
        const Cost price{GOLD, jq_config_search_cast[player().buildModel.townHallLevel()]};
        for (const char* button : {"Button_Random", "Button_ById"}) showPrice(bind(button), price, player());
        // Needs both: no wait when the window was opened, and none now. A window opened with 5
        // seconds left goes on showing the remaining time, down to 0.
        const bool isFree = openedFree_ && wait() == 0;
        bind.label("Label_Wait")
            .setText(isFree ? "本次搜索不消耗宝石" : "剩余等待时间：" + getFormatTimeStrBySec(wait()));
    }

    // Seconds until a search by id costs no gems.
    int wait() const { return std::max(0, forLoot_ ? player().normalSearchTime : player().slaveSearchTime); }

    // The request is the same with and without gems: the server takes them.
    void searchById() {
        const std::string typed = targetId_.text();
        // Tested before the price, so that no gems are offered for an id that can't be one.
        if (!playerIdOf(typed)) return game.dialogs->showMBox(popupText::hint, popupText::noSuchPlayerId);
        const int gems = directSearchPrice(wait());
        if (gems == 0) return search(typed);
        const Offer offer{.title = "立即搜索",
                          .text = fmt::format("是否花费{}宝石立即搜索该玩家?", gems),
                          .kind = GEM,
                          .amount = gems,
                          .picture = "search"};
        // The id and the price are copied, so what is confirmed is what was offered even if the
        // field or the timer changes meanwhile. The gems are counted again on confirmation, as
        // they may have been spent while the dialogue was open. whileAlive() guards the use of
        // this.
        game.dialogs->showShoppingDialogue(offer, whileAlive(life, [this, typed, gems] {
                                               if (player().gem >= gems) return search(typed);
                                               game.dialogs->showMBox(popupText::hint, popupText::noGems);
                                           }));
    }

    void search(const std::string& typedId) {
        if (forLoot_) return game.Manager->entries.findMatch(typedId);
        // Set before the request goes out, and only for a conquest.
        player().of<Conquest>().slaveFindTimes = 1;
        game.Manager->entries.findSlave(typedId);
    }

    TextField& targetId_ = bind("TextField_TargetId");
    bool forLoot_ = true, openedFree_ = true;
};

// The first of the ranking by trophies; the clan window has all of it.
class WorldRankWindow : public Window {
public:
    explicit WorldRankWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/world.json") {
        closeWith({"Button_Close", "Panel_close"});
        // The event isn't looked at, so an update of another ranking causes a redraw too, which
        // does no harm.
        hear<RanklistUpdateEvent>([this](const auto&) { markStale(); });
    }

    void opened() {
        list_.scrollTo(0);
        const vynRankListData* ranking = GetRankList(player(), kind);
        // Asks only if the first page isn't held yet; the answer reaches the list through the
        // event heard above.
        if (!ranking || !ranking->holdsPageOf(1, player())) request_rank_list(player(), kind, 1);
    }

private:
    static constexpr EnumRankType kind = typeRoleTrophy;

    void refresh() override {
        constexpr int rows = 20;
        const vynRankListData* ranking = GetRankList(player(), kind);
        std::vector<p_role_rank> roles;
        // Ranks that aren't held are skipped, and without a ranking the list stays empty and
        // Label_Empty is shown. std::get takes it for granted that entries of this kind are
        // p_role_rank, so kind and that type have to change together.
        for (int rank = 1; rank <= rows; ++rank)
            if (const RankEntry* entry = ranking ? ranking->getRankData(rank) : nullptr)
                roles.push_back(std::get<p_role_rank>(*entry));
        bind.label("Label_Empty").setVisible(roles.empty());
        list_.show(roles, &p_role_rank::rank, [this](const p_role_rank& role, Widget& row) {
            const Bind parts = holdLayout(ui(), row, "res/ui/newui/world_pmitem.json");
            parts.label("Label_Place").setNumber(role.rank);
            parts.label("Label_Name").setText(role.name);
            parts.label("Label_Score").setNumber(role.trophy);
        });
    }

    ListView& list_ = bind("ListView_World");
};

}  // namespace

void registerSearchWindows(WindowRegistry& windows) {
    windows.add<SearchWindow>(search_ui);
    windows.add<WorldRankWindow>(world_rank_ui);
}
