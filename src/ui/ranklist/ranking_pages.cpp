// The rankings of clans and of players, as pages of the clan window.
#include <fmt/format.h>

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "player/player.h"
#include "ui/clan/clan_frame.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/row_layout.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/ranklist/rank_rows.h"

namespace {

// Most rows that one call of showNextRows adds; ranks without an entry are left out, so a call may
// add fewer.
constexpr int rowsAtOnce = 10;
// Lock that each step of scrolling takes, even when its rows come from the store: at most ten more
// rows every two seconds.
constexpr double pagingSeconds = 2;
constexpr int tournamentRank = 0;  // of the row above the clans

// A list that grows as the player scrolls down, and below it his own entry.
class RankingPage : public ClanPage {
protected:
    // Names under which the constructor finds these parts, since each page has its own layout.
    struct Widgets {
        const char *list, *ownRow, *hint;
    };
    RankingPage(const ClanPageSetup& setup, std::string_view layout, Widgets names, EnumRankType firstKind)
        : ClanPage(setup, layout),
          kind(firstKind),
          list_(bind(names.list)),
          ownRow_(bind(names.ownRow)),
          hint_(bind(names.hint)),
          unranked_(hint_.text()) {
        // A row's index is no rank: the clans have the tournament at index 0, and ranks without an
        // entry are left out. So ranks_ translates it.
        list_.onRow = [this](std::size_t index) { open(ranks_.at(index)); };
        // A list that has reached its end while it was locked goes on as soon as it may.
        list_.onEnd = [this] { wantsMore_ = true; };
        // Reaching the end only sets wantsMore_; the rows are added here, in the first frame in
        // which the lock has run out.
        root().eachFrame([this](double) {
            if (wantsMore_ && !isLocked()) scrollRanklist();
        });
    }

    const vynRankListData* stored() const { return GetRankList(player(), kind); }
    bool isEmpty() const { return !stored() || stored()->tblRankItem.empty(); }

    // The rows go on where they have ended, or begin anew when some of them have become too old.
    void goOn(double lockSeconds = pagingSeconds) {
        // The first check covers the pages of all rows shown. After clearList() only the page of
        // rank 1 counts, so the second check can succeed where the first one failed, and then
        // nothing is asked for.
        if (!isFresh()) clearList();
        if (isFresh()) return showNextRows();
        askForFirstPage(lockSeconds);
    }

    void askForFirstPage(double lockSeconds) {
        // While locked, the wish is only kept: the frame handler comes back through
        // scrollRanklist() and goOn(), then with the usual lock instead of lockSeconds.
        wantsMore_ = isLocked();
        if (wantsMore_) return;
        lock(lockSeconds);
        // Nothing is shown here; the rows follow when the page hears RanklistUpdateEvent and calls
        // goOn().
        request_rank_list(player(), kind, 1);
    }
    void unlock() { lockedUntil_ = 0; }

    void clearList() {
        list_.clear();  // first: the old rows may be of another kind, and scrolling would fill them again
        ranks_.clear();
        // As this rank is 0, lastRank() stays 0 with only this row, and the clans still begin at
        // rank 1.
        if (kind == typeClanTrophy) ranks_.push_back(tournamentRank);
        list_.scrollTo(0);
        wantsMore_ = false;
        showRows();
    }

    // The ranking that is shown and asked for. The ranks in ranks_ are looked up in its list, so a
    // change of kind must be followed by clearList().
    EnumRankType kind;

private:
    bool holdsPageOf(int rank) const { return stored() && stored()->holdsPageOf(rank, player()); }
    bool isFresh() const {
        // Looks at one rank of each page up to the last row. If NUM_OF_PAGE were 10 and the last
        // rank 25, these would be 1, 11 and 21. Without rows, rank 1 is still looked at, so true
        // also means that stored() isn't null.
        for (int rank = 1; rank <= std::max(lastRank(), 1); rank += NUM_OF_PAGE)
            if (!holdsPageOf(rank)) return false;
        return true;
    }
    int lastRank() const { return ranks_.empty() ? 0 : ranks_.back(); }
    bool isLocked() const { return player().clock.steady() < lockedUntil_; }
    void lock(double seconds) { lockedUntil_ = player().clock.steady() + seconds; }

    void scrollRanklist() {
        wantsMore_ = false;
        // Rows that are too old aren't continued: goOn() clears them and starts from the top. Past
        // this line there is a stored list.
        if (!isFresh()) return goOn();
        lock(pagingSeconds);
        const int next = lastRank() + 1, page = vynRankListData::pageOf(next);
        // Past the last page nothing is asked for; showNextRows() then adds whatever entries the
        // store still has, perhaps none.
        if (holdsPageOf(next) || page > stored()->max_page) return showNextRows();
        request_rank_list(player(), kind, page);
    }

    void showNextRows() {
        // Fixed before the loop, because lastRank() moves with every rank that is added. After
        // rank 10 the loop tries 11 to 20.
        const int last = lastRank();
        for (int rank = last + 1; rank <= last + rowsAtOnce; ++rank)
            if (stored()->getRankData(rank)) ranks_.push_back(rank);
        showRows();
    }

    void showRows() {
        // A page that has come again may have fewer entries.
        std::erase_if(ranks_, [this](int rank) { return rank != tournamentRank && !stored()->getRankData(rank); });
        list_.show(ranks_, std::identity{}, [this](int rank, Widget& row) { fill(rank, row); });
        // The tournament's row alone doesn't count as an entry, so the waiting text shows beside
        // it.
        const bool hasEntries = lastRank() > 0;
        Label& waiting = bind("Label_Empty");
        waiting.setVisible(!hasEntries);
        waiting.setText(stored() && stored()->tblRankItem.empty() ? "榜上还没有名字，虚位以待！" : "正在抄写榜单…");
        showOwnEntry();
    }

    void fill(int rank, Widget& row) {
        if (rank == tournamentRank) {
            holdLayout(ui(), row, tournamentLayout);
            return showTournament(row, stored() ? stored()->reward_time - player().serverTick : 0);
        }
        holdLayout(ui(), row, rowLayoutOf(kind));
        // The entry is a variant, and its type picks the overload of showRank for a clan or a
        // player.
        std::visit([&](const auto& entry) { showRank(row, entry, player()); }, *stored()->getRankData(rank));
    }

    void showOwnEntry() {
        // Rank 0 stands for "not on the list". There are three outcomes: the own row when the
        // entry is held and is his; a hint with the number when only the rank is known, say 37
        // with that page not loaded; otherwise the layout's own hint.
        const int rank = stored() && stored()->is_rank_list ? stored()->my_rank : 0;
        const RankEntry* entry = rank > 0 ? stored()->getRankData(rank) : nullptr;
        const bool isKnown = entry && isOwn(*entry, player());  // an older list may have somebody else at that rank
        ownRow_.setVisible(isKnown);
        hint_.setVisible(!isKnown);
        hint_.setText(rank > 0 ? fmt::format("目前排在第{}名，向下翻就能找到", rank) : unranked_);
        if (!isKnown) return;
        fill(rank, ownRow_);
        inner::show(ownRow_, "Label_CheckWord", false);
    }

    void open(int rank) {
        // For the tournament the entry stays null, and std::get_if gives null for a null variant,
        // so a tap on that row opens nothing.
        const RankEntry* entry = rank != tournamentRank ? stored()->getRankData(rank) : nullptr;
        if (const auto* clan = std::get_if<p_clan_rank>(entry)) frame.ShowPage(pageLookClan, {clan->clan_id});
        if (const auto* role = std::get_if<p_role_rank>(entry))
            frame.ShowPage(pageOtherRoleInfo, {role->role_id, role->name});
    }

    ListView& list_;
    Widget& ownRow_;
    Label& hint_;
    // The hint as the layout has it, read before showOwnEntry() first overwrites it. It must stay
    // declared after hint_, since members are initialised in that order.
    const std::string unranked_;
    std::vector<int> ranks_;  // of the rows; the store has an entry for each
    double lockedUntil_ = 0;  // until then nothing is asked for, and scrolling adds nothing
    // Set at the end of the list or when a first page was refused by the lock; the frame handler
    // uses it up.
    bool wantsMore_ = false;
};

class VynRanklistUIPanel_BestGuild : public RankingPage {
public:
    explicit VynRanklistUIPanel_BestGuild(const ClanPageSetup& setup)
        : RankingPage(setup, "res/ui/newui/ranklist_bestguild.json",
                      {"ListView_GuildRanking", "Panel_MyGuildRank", "Label_GuildTips"}, typeClanTrophy) {
        hear<RanklistUpdateEvent>([this](const RanklistUpdateEvent& event) {
            // A name that rankTypeNamed doesn't know gives an empty optional, which is unequal to
            // any kind and so is ignored too.
            if (rankTypeNamed(event.rank_type) != kind) return;
            clearList();
            goOn();
        });
    }

    void Refresh() {
        clearList();
        // An empty list is asked for again without a look at how fresh it is.
        if (isEmpty()) return askForFirstPage(1);
        goOn(1);
    }
};

class VynRanklistUIPanel_BestPlayer : public RankingPage {
public:
    explicit VynRanklistUIPanel_BestPlayer(const ClanPageSetup& setup)
        : RankingPage(setup, "res/ui/newui/ranklist_bestplayer.json",
                      {"ListView_PlayerRanking", "Panel_MyPlayerRank", "Label_PlayerTips"}, typeRoleTrophy) {
        kinds_.onChoose = [this](std::size_t tab) {
            // Relies on the kinds of player rankings following typeRoleTrophy in the enum in the
            // same order as the buttons in kinds_.
            turnTo(static_cast<EnumRankType>(typeRoleTrophy + tab));
            Refresh();
        };
        hear<RanklistUpdateEvent>([this](const RanklistUpdateEvent& event) {
            const auto arrived = rankTypeNamed(event.rank_type);
            if (!arrived || *arrived == typeClanTrophy) return;
            // The list that arrives decides the tab: one of another kind turns the page to it, one
            // of the shown kind keeps the rows and goOn() adds to them.
            turnTo(*arrived);
            goOn();
        });
    }

    void Refresh() {
        if (isEmpty()) return askForFirstPage(pagingSeconds);
        goOn();
    }

private:
    void turnTo(EnumRankType other) {
        // The kind is already the new one when clearList() runs, which needs it. With the same
        // kind, rows and lock stay as they are.
        if (std::exchange(kind, other) == other) return;
        kinds_.choose(other - typeRoleTrophy);
        clearList();
        // The lock was taken for the former kind and would hold back the first request for this
        // one.
        unlock();
    }

    TabGroup kinds_{{{bind("Button_Cup")}, {bind("Button_Level")}, {bind("Button_Gem")}, {bind("Button_Hero")}}};
};

}  // namespace

void registerRankingPages(ClanPages& pages) {
    pages.add<VynRanklistUIPanel_BestGuild>(pageRanklistGuild);
    pages.add<VynRanklistUIPanel_BestPlayer>(pageRanklistPlayer);
}
