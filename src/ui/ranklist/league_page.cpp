#include <fmt/format.h>

#include <vector>

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "player/league.h"
#include "player/player.h"
#include "ui/clan/clan_page.h"
#include "ui/common/pieces/row_layout.h"
#include "ui/ranklist/rank_rows.h"

namespace {

// The names of what a league's card shows.
struct Card {
    const char *emblem, *grade, *gold, *water, *oil;
};
constexpr Card ownCard{"Image_MyCup", "Image_MyCupLvl", "Label_RewardGold", "Label_RewardWater", "Label_RewardOil"};
constexpr Card nextCard{"Image_NextCup", "Image_NextCupLvl", "Label_NextRewardGold", "Label_NextRewardWater",
                        "Label_NextRewardOil"};

const CupIconRow* leagueAfter(const CupIconRow& league) { return g_CSVHashConfig.cupicon.find(league.id + 1); }

// The player's league, the next one, and those that he has passed.
class VynRanklistUIPanel_Mine : public ClanPage {
public:
    explicit VynRanklistUIPanel_Mine(const ClanPageSetup& setup) : ClanPage(setup, "res/ui/newui/ranklist_mine.json") {}

    void Refresh() {
        const CupIconRow* league = GetCupIconConfig(player().trophy);
        if (!league) return showNoLeague();
        SetMyRank(*league);
        showNext(*league);
        showPassed(league->id);
    }

private:
    void showCard(const Card& card, const CupIconRow& league) {
        bind.image(card.emblem).setPicture(league.logo1);
        bind.image(card.grade).setPicture(league.logo2);
        bind.label(card.gold).setNumber(league.reward_gold);
        bind.label(card.water).setNumber(league.reward_water);
        bind.label(card.oil).setNumber(league.reward_oil);
    }

    void SetMyRank(const CupIconRow& league) {
        const CupIconRow* next = leagueAfter(league);
        showCard(ownCard, league);
        bind.label("Label_MyCupLevelWord").setText(league.name);
        bind.label("Label_MyCupLevelInterval")
            .setText(next ? fmt::format("{} - {}", league.cup, next->cup) : fmt::format("{}+", league.cup));
    }

    void showNext(const CupIconRow& league) {
        const CupIconRow* next = leagueAfter(league);
        showCard(nextCard, next ? *next : league);
        bind.label("Label_NextLeagueName").setText(next ? next->name : "已最高段");
        bind.label("Label_CupsToGo").setText(next ? fmt::format("还差 {}", next->cup - player().trophy) : "无人能及");
    }

    void showPassed(int ownId) {
        std::vector<const CupIconRow*> leagues;
        for (int id = ownId; id >= 1; --id)
            if (const CupIconRow* league = g_CSVHashConfig.cupicon.find(id)) leagues.push_back(league);
        passed_.show(leagues, &CupIconRow::id, [this](const CupIconRow* league, Widget& cell) {
            holdLayout(ui(), cell, leagueCellLayout);
            showLeagueCell(cell, *league);
        });
        passed_.scrollTo(0);
    }

    void showNoLeague() {
        showCard(ownCard, {});
        showCard(nextCard, {});
        for (const char* name : {"Label_MyCupLevelWord", "Label_MyCupLevelInterval", "Label_NextLeagueName",
                                 "Label_CupsToGo", ownCard.gold, ownCard.water, ownCard.oil})
            bind.label(name).setText("");
        showPassed(0);
    }

    ListView& passed_ = bind("ListView_OverGrade");
};

}  // namespace

void registerLeaguePage(ClanPages& pages) { pages.add<VynRanklistUIPanel_Mine>(pageRanklistMine); }
