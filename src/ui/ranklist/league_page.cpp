#include <fmt/format.h>

#include <vector>

#include "engine/widget/label.h"
#include "player/league.h"
#include "player/player.h"
#include "ui/clan/clan_page.h"
#include "ui/ranklist/rank_rows.h"

namespace {

// The player's league, the next one, and those that he has passed.
class VynRanklistUIPanel_Mine : public ClanPage {
public:
    explicit VynRanklistUIPanel_Mine(const ClanPageSetup& setup) : ClanPage(setup, leaguesLayout) {}

    void Refresh() {
        const CupIconRow* league = GetCupIconConfig(player().trophy);
        if (!league) return showNoLeague();
        SetMyRank(*league);
        std::vector<int> passed;
        for (int id = league->id; id >= 1; --id) passed.push_back(id);
        showPassedLeagues(ui(), bind, passed);
    }

private:
    void SetMyRank(const CupIconRow& league) {
        if (const CupIconRow* next = GetCupIconConfigEx(league.id + 1)) {
            showOwnLeague(bind, league, fmt::format("{} - {}", league.cup, next->cup));
            showNextLeague(bind, *next, fmt::format("还差 {}", next->cup - player().trophy));
            return;
        }
        showOwnLeague(bind, league, fmt::format("{}+", league.cup));
        showNextLeague(bind, league, "无人能及");
        bind.label("Label_NextLeagueName").setText("已最高段");
    }

    void showNoLeague() {
        showOwnLeague(bind, {}, "");
        showNextLeague(bind, {}, "");
        for (const char* name : {"Label_RewardGold", "Label_RewardWater", "Label_RewardOil"})
            bind.label(name).setText("");
        showPassedLeagues(ui(), bind, {});
    }
};

}  // namespace

void registerLeaguePage(ClanPages& pages) { pages.add<VynRanklistUIPanel_Mine>(pageRanklistMine); }
