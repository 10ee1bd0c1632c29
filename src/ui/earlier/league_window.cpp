/*
 * Shows the player's own league beside rankings of clans, of players and of honour, and opens a
 * clan or a profile from a tapped row. Opening the window asks for all three rankings at once, and
 * one handler sorts the replies by their type. Clans and players are kept as lists that grow by a
 * batch when scrolled to the end, with the own entry pinned outside the list. A tapped row hands
 * the window over to the clan frame, which covers the tabs until it is left or a tab is turned to.
 */
#include <fmt/format.h>

#include <algorithm>
#include <numeric>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "net/requests.h"
#include "player/league.h"
#include "player/player.h"
#include "ui/clan/clan_frame.h"
#include "ui/clan/pages.h"
#include "ui/clan/profile_page.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/row_layout.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/common/window_registry.h"
#include "ui/earlier/pages.h"
#include "ui/ranklist/rank_rows.h"

namespace {

constexpr std::string_view honourRanking = "type_rank_role_pvplvl";
constexpr std::string_view playerLayout = "res/ui/newui/league_playeritem.json";
constexpr int batch = 11;  // rows, a pinned one among them
// Stands among indexes into the entries, so it must be a number that no entry can have.
constexpr int rewardRow = -1;

// A ranking whose rows are added as it is scrolled. The own entry, if it is listed, comes first and is pinned below.
template <class Entry>
struct Ranking {
    std::vector<Entry> entries;
    bool listsOwn = false;
    int cursor = 0;  // so many entries are shown

    bool pinsOwn() const { return listsOwn && !entries.empty(); }
    // With 25 entries the cursor goes 11, 22, 25 and then stays, so reaching the end again does no
    // harm.
    void addBatch() { cursor = std::min<int>(cursor + batch, entries.size()); }
    // Gives indexes into entries and leaves out 0 when the own entry is pinned. At a cursor of 11
    // that makes 1 to 10 when pinned and 0 to 10 otherwise. A pinned ranking needs addBatch first:
    // with the cursor still at 0 the size would be negative.
    std::vector<int> rows() const {
        std::vector<int> indexes(cursor - pinsOwn());
        std::iota(indexes.begin(), indexes.end(), int{pinsOwn()});
        return indexes;
    }
};

// A profile whose clan is looked at in the clan window.
class LeagueProfilePage : public ClanPage {
public:
    explicit LeagueProfilePage(const ClanPageSetup& setup) : ClanPage(setup, "res/ui/newui/guild_role_info.json") {
        // The clan is asked of the profile at the tap, since the profile is filled only after the
        // page is built.
        profile_._btnCheckClan.onTap = [this] { windows.replaceTop(lookAtClan(profile_.clanId())); };
    }
    void Refresh(const ShownRole& role) { profile_.Refresh(role.id, role.name); }
    static std::vector<ShownRole> examples(Game&) { return {}; }

private:
    ProfilePage profile_{game, windows, root()};
};

// The clan window's own pages, with this file's profile under the name that a tapped player row
// opens.
ClanPages leaguePageRecipes() {
    ClanPages pages = allClanPages();
    pages.add<LeagueProfilePage>(pageOtherRoleInfo);
    return pages;
}

// The own league and three rankings in one window.
class QoRUILeague : public Window {
public:
    explicit QoRUILeague(const WindowSetup& setup);
    static std::vector<LeagueTab> examples(Game&) {
        return {LeagueTab::MyLeague, LeagueTab::GuildRank, LeagueTab::PlayerRank, LeagueTab::HonorRank};
    }
    void opened(LeagueTab tab);
    bool back() override;

private:
    void refresh() override;
    void closed() override { frame_.suspend(); }

    void turnTo(LeagueTab tab);
    void ShowMyLeague();
    void openRow(ClanView page);
    void showPage(bool shown);

    void require_Rank_list(std::string_view rankType);
    void receive_rank_list_deprecated(const s2c_rank_list& reply);
    void addGuildRankItem();
    void addPlayerRankItem();
    void setGuildItem(Widget& row, const p_clan_rank& clan);
    void setPlayerItem(Widget& row, const p_role_rank& role);
    void setHonourItem(Widget& row, p_role_rank role);

    // The index of a pair is cast to LeagueTab and back, so the order must follow the enum.
    // HonorRank has no pair here, and turnTo switches its panel by hand.
    TabGroup tabs_{{{bind("CheckBox_MyLeague"), bind("Panel_MyLeague")},
                    {bind("CheckBox_BestGuild"), bind("Panel_BestGuild")},
                    {bind("CheckBox_BestPlayer"), bind("Panel_BestPlayer")}}};
    ListView &clanList_ = bind("ListView_GuildRanking"), &playerList_ = bind("ListView_PlayerRanking");
    ClanFrame frame_;
    Ranking<p_clan_rank> clans_;
    Ranking<p_role_rank> players_;
    std::int64_t rank_time = 0;  // seconds until the clans are rewarded, as of the last reply
};

QoRUILeague::QoRUILeague(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/league.json"), frame_(setup, bind("Panel_Page"), leaguePageRecipes()) {
    closeWith({"Button_Close", "Panel_close"});
    nameForGuide("LeagueCloseButton", bind("Button_Close"));
    tabs_.onChoose = [this](std::size_t tab) { turnTo(static_cast<LeagueTab>(tab)); };
    bind.button("btn_back").onTap = [this] { frame_.BackPage(); };
    frame_.onLeave = [this] { showPage(false); };
    clanList_.onEnd = [this] { addGuildRankItem(); };
    playerList_.onEnd = [this] { addPlayerRankItem(); };
    clanList_.onRow = [this](std::size_t row) {
        // Row 0 is the tournament and opens nothing, so the clans begin at row 1. Row 3 asks for
        // rows()[2], which is entry 3 when the own clan is pinned and entry 2 when it is not.
        if (row > 0) openRow(pageLookClan.with({clans_.entries[clans_.rows().at(row - 1)].clan_id}));
    };
    playerList_.onRow = [this](std::size_t row) {
        // This list has no extra row on top, so the row number goes straight into rows().
        const p_role_rank& role = players_.entries[players_.rows().at(row)];
        openRow(pageOtherRoleInfo.with({role.role_id, role.name}));
    };
}

void QoRUILeague::opened(LeagueTab tab) {
    turnTo(tab);
    // All rankings are fetched whichever tab comes first, as turning to another tab sends no
    // request.
    for (const std::string_view type : {nameOf(typeClanTrophy), nameOf(typeRoleTrophy), honourRanking})
        require_Rank_list(type);
}

bool QoRUILeague::back() {
    // With only the tabs showing there is no page to go back from, and the answer is false.
    if (!frame_.area().visible()) return false;
    frame_.BackPage();
    return true;
}

void QoRUILeague::refresh() {
    if (frame_.area().visible()) frame_.resume();
}

void QoRUILeague::turnTo(LeagueTab tab) {
    // Closes a clan or profile page that is still open, which would otherwise keep the tabs
    // hidden.
    showPage(false);
    tabs_.choose(static_cast<std::size_t>(tab));
    bind.widget("Panel_Honour").setVisible(tab == LeagueTab::HonorRank);
    if (tab == LeagueTab::MyLeague) ShowMyLeague();
}

void QoRUILeague::ShowMyLeague() {
    const Bind page = holdLayout(ui(), bind("Panel_MyLeague"), leaguesLayout);
    const int trophies = player().trophy;
    const CupIconRow* reached = GetCupIconConfig(trophies);
    // A player below the first league is shown the lowest one, but with its rewards set to zero.
    // It is a copy, so the configuration stays as it is.
    CupIconRow league = reached ? *reached : std::ranges::min(g_CSVConfig.cupicon, {}, &CupIconRow::cup);
    if (!reached) league.reward_gold = league.reward_water = league.reward_oil = 0;
    // Leagues are followed by id, so the ids must rise without gaps along with the cups. In the
    // highest league there is no next one and this is null.
    const CupIconRow* next = GetCupIconConfigEx(league.id + 1);

    showOwnLeague(page, league,
                  next ? fmt::format("{} - {}", league.cup, next->cup) : fmt::format("{} 以上", league.cup));
    // At the top an otherwise blank row with the present league's logos fills the place of the
    // next one.
    CupIconRow noNext;
    noNext.logo1 = league.logo1;
    noNext.logo2 = league.logo2;
    // With 650 trophies and the next league at 800 the text says that 150 are missing.
    showNextLeague(page, next ? *next : noNext, next ? fmt::format("还差 {}", next->cup - trophies) : "");
    // The ids run from 2 up to the present league: league 4 gives 2, 3 and 4, and league 1 gives
    // none. The lower bound of 0 keeps the size from turning negative.
    std::vector<int> passed(std::max(league.id - 1, 0));
    std::iota(passed.begin(), passed.end(), 2);
    showPassedLeagues(ui(), page, passed);
}

void QoRUILeague::openRow(ClanView page) {
    showPage(true);
    frame_.startWith(std::move(page));
}

// Page and tabs are never visible together. The frame is suspended before it is hidden.
void QoRUILeague::showPage(bool shown) {
    if (!shown) frame_.suspend();
    frame_.area().setVisible(shown);
    bind.widget("btn_back").setVisible(shown);
    bind.widget("Panel_Tabs").setVisible(!shown);
}

void QoRUILeague::require_Rank_list(std::string_view rankType) {
    // The type is copied into the request, which owns its text rather than pointing at the
    // caller's.
    player().requests.request(c2s_rank_list{std::string(rankType)}).then(life, [this](const s2c_rank_list& reply) {
        receive_rank_list_deprecated(reply);
    });
}

void QoRUILeague::receive_rank_list_deprecated(const s2c_rank_list& reply) {
    // Set before the branches, because the clan list draws its countdown from it. A reward at 5000
    // with the server at 4400 leaves 600.
    rank_time = reply.reward_time - player().serverTick;
    if (reply.rank_type == nameOf(typeRoleTrophy)) {
        playerList_.clear();
        // Replacing the whole ranking also sets its cursor back to 0, so the call below shows the
        // first batch again. The rows are keyed by index, and the same index now means another
        // entry, so the list is cleared beforehand.
        players_ = {reply.role_rank, reply.is_rank_list};
        addPlayerRankItem();
    } else if (reply.rank_type == nameOf(typeClanTrophy)) {
        clanList_.clear();
        clans_ = {reply.clan_rank, reply.is_rank_list};
        addGuildRankItem();
    } else if (reply.rank_type == honourRanking) {
        std::vector<int> rows(reply.pvplvl_rank.size());  // not by rank: the own entry comes twice
        std::iota(rows.begin(), rows.end(), 0);
        ListView& list = bind("ListView_HonourRanking");
        // The honour ranking is shown whole, without batches. The entries are copied into the
        // callback, which therefore does not depend on the reply.
        list.show(rows, std::identity{},
                  [this, entries = reply.pvplvl_rank](int index, Widget& row) { setHonourItem(row, entries[index]); });
    }
}

// Serves the first batch and each later one. The list gets all its rows anew each time: with the
// own clan pinned and enough entries, first the tournament and 1 to 10, then the tournament and 1
// to 21.
void QoRUILeague::addGuildRankItem() {
    clans_.addBatch();
    std::vector<int> rows = clans_.rows();
    rows.insert(rows.begin(), rewardRow);
    clanList_.show(rows, std::identity{}, [this](int index, Widget& row) {
        if (index != rewardRow) return setGuildItem(row, clans_.entries[index]);
        holdLayout(ui(), row, tournamentLayout);
        showTournament(row, rank_time);
    });
    Widget& slot = bind("Panel_MyGuildRank");
    slot.setVisible(clans_.pinsOwn());
    bind.widget("Label_GuildTips").setVisible(!clans_.pinsOwn());
    // Past this point there is at least one entry, so taking the front is allowed.
    if (!clans_.pinsOwn()) return;
    setGuildItem(slot, clans_.entries.front());
    // The pinned slot is not a row of the list and onRow does not answer for it, so it goes
    // without this word.
    inner::show(slot, "Label_CheckWord", false);
}

void QoRUILeague::addPlayerRankItem() {
    players_.addBatch();
    playerList_.show(players_.rows(), std::identity{},
                     [this](int index, Widget& row) { setPlayerItem(row, players_.entries[index]); });
    Widget& slot = bind("Panel_MyPlayerRank");
    slot.setVisible(players_.pinsOwn());
    if (players_.pinsOwn()) setPlayerItem(slot, players_.entries.front());
}

void QoRUILeague::setGuildItem(Widget& row, const p_clan_rank& clan) {
    const Bind parts = holdLayout(ui(), row, rowLayoutOf(typeClanTrophy));
    showRank(row, clan, player());
    // Only the size of the change is written here: a change of -3 reads 3.
    parts.label("Label_Change").setNumber(std::abs(clan.rank_change));
}

void QoRUILeague::setPlayerItem(Widget& row, const p_role_rank& role) {
    const Bind parts = holdLayout(ui(), row, playerLayout);
    showRank(row, role, player());
    parts.label("Label_Change").setNumber(std::abs(role.rank_change));
}

// The role is taken by value because its trophies are overwritten with the honour level, which the
// common player row then shows in their place. The entry it came from keeps its own trophies.
void QoRUILeague::setHonourItem(Widget& row, p_role_rank role) {
    role.trophy = role.pvplvl;
    setPlayerItem(row, role);
    // Swaps the victories for the score only after the common row has been filled, so these
    // settings have the last word.
    inner::show(row, "Panel_Victories", false);
    inner::show(row, "Panel_Score", true);
    inner::setText(row, "Label_AtkScoreValue", std::to_string(role.attack_won));
}

}  // namespace

void registerLeagueWindow(WindowRegistry& windows) { windows.add<QoRUILeague>(league_ui); }
