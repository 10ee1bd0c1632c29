#include <gmock/gmock.h>

#include "common/game_types.h"
#include "engine/widget/button.h"
#include "player/player.h"
#include "support/design_tables.h"
#include "support/game_screen.h"
#include "ui/clan/clan_frame.h"
#include "ui/clan/pages.h"
#include "ui/common/window_registry.h"

using testing::ElementsAre;

namespace {

std::vector<std::int64_t> refreshed;  // the ids of what the refreshed pages show

template <class Shown>
struct NotingPage : ClanPage {
    explicit NotingPage(const ClanPageSetup& setup) : ClanPage(setup, "res/ui/newui/guild_role_info.json") {}
    void Refresh(const Shown& shown) { refreshed.push_back(shown.id); }
    static std::vector<Shown> examples(Game&) { return {}; }
};

class ClanWindowTest : public testing::Test, public GameScreen {
protected:
    ClanWindowTest() {
        loadDesignTables();
        game.MyPlayer = std::make_shared<Player>(clock, *game.requests);
        windows.emplace(game, stage.scene()->shared_from_this());
        registerClanFramework(*windows);
        refreshed.clear();
    }
    std::string tabsOf(const Opening& opening) {
        windows->openPage(opening);
        std::string tabs;
        for (int tab = 1; shown(numbered("btn_menu_", tab)); ++tab) {
            const Button& button = find<Button>(numbered("btn_menu_", tab));
            tabs += (button.selected() ? "*" : " ") + button.title();
        }
        return tabs;
    }

    std::optional<WindowRegistry> windows;
};

}  // namespace

TEST_F(ClanWindowTest, BackRestoresEachPageAndRefreshesOnlyThoseThatShowedSomethingElse) {
    ClanPages pages;
    pages.add<NotingPage<ShownRole>>(pageOtherRoleInfo);
    pages.add<NotingPage<ShownClan>>(pageLookClan);
    ClanFrame frame({game, *windows, "host"}, stage.scene()->make<Widget>(), pages);
    int leaves = 0;
    frame.onLeave = [&] { ++leaves; };

    frame.startWith(pageOtherRoleInfo.with({1}));
    ClanPage* profile = frame.currentPage();
    frame.ShowPage(pageLookClan, {70});
    EXPECT_FALSE(profile->root().visible());
    frame.ShowPage(pageOtherRoleInfo, {2});
    frame.ShowPage(pageWarLog);
    EXPECT_FALSE(frame.currentPage()) << "nobody has registered it";
    for (int i = 0; i < 3; ++i) frame.BackPage();
    EXPECT_THAT(refreshed, ElementsAre(1, 70, 2, 1));
    EXPECT_EQ(frame.currentPage(), profile);
    EXPECT_TRUE(profile->root().visible());
    EXPECT_EQ(leaves, 0);
    frame.BackPage();
    EXPECT_EQ(leaves, 1);

    frame.ShowPage(pageLookClan, {71});
    frame.startWith(pageLookClan.with({72}));
    EXPECT_FALSE(frame.canGoBack());
}

TEST_F(ClanWindowTest, EachWayInHasItsTabs) {
    Player& player = *game.MyPlayer;
    BuildRecord& castle = player.buildModel.buildList[1] = {.serverId = 1, .bId = CLAN_CASTLE, .lev = 1};
    castle.state = brokenBit;
    EXPECT_EQ(tabsOf(ownProfilePages(player)), "*我的简介");
    castle.state = 0;
    EXPECT_EQ(tabsOf(ownProfilePages(player)), "*我的简介 搜索联盟");
    EXPECT_EQ(tabsOf(ownClanPages(player)), " 我的简介*搜索联盟 创建联盟");
    player.clanData = p_clan_brief{7, "北风", 1};
    EXPECT_EQ(tabsOf(ownProfilePages(player)), "*我的简介 我的联盟 搜索联盟");
    EXPECT_EQ(tabsOf(ownClanPages(player)), " 我的简介*我的联盟 搜索联盟");
    EXPECT_EQ(tabsOf(warPages(3, true)), "*联盟对战统计数据 战争事件 我的联盟 敌军联盟");
    EXPECT_EQ(tabsOf(warPages(3, false)), "*我的联盟 敌军联盟");
    EXPECT_EQ(tabsOf(leaguePages()), "*我的联赛 联盟排名 世界排名");
}

TEST_F(ClanWindowTest, APageLeadsOnInTheWindowThatShowsItAndTheBackKeyLeadsOut) {
    const auto lookAtItsClan = [this] {
        step(0.5);
        dynamic_cast<Widget&>(*stage.scene()->find("Button_CheckClan")).onTap();
        EXPECT_TRUE(shown("btn_back"));
        EXPECT_FALSE(shown("Panel_RoleInfo"));
    };
    windows->openPage(lookAtPlayer(5, "阿银"));
    lookAtItsClan();
    tap("btn_close");
    windows->openPage(lookAtPlayer(5, "阿银"));
    EXPECT_FALSE(shown("btn_back")) << "closing forgets the way back";
    lookAtItsClan();
    stage.pressBack();
    step(0.5);
    EXPECT_TRUE(shown("Panel_RoleInfo"));
    EXPECT_FALSE(shown("btn_back"));
    stage.pressBack();
    EXPECT_EQ(windows->topPage(), "");
}
