#include <fmt/format.h>
#include <gmock/gmock.h>

#include <ranges>

#include "common/constants_rules.h"
#include "core/log.h"
#include "engine/widget/button.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "guild/clan_records.h"
#include "guild/clan_requests.h"
#include "guild/donations.h"
#include "player/player.h"
#include "server/clan/clan.h"
#include "server/neighbour/neighbours.h"
#include "support/played_game.h"
#include "ui/clan/achievement_row.h"
#include "ui/clan/pages.h"
#include "ui/common/dialogs.h"
#include "ui/common/window_registry.h"

namespace {

class ClanPagesTest : public testing::Test, protected PlayedGame {
protected:
    ClanPagesTest() { play("log in town hall 6 with gems 900 name 阿青\nwait 3"); }

    void open(const Opening& opening) {
        tour.game().g_UIMgr->closeAll();
        tour.game().g_UIMgr->openPage(opening);
        tour.play.pass(0.5);
    }
    void join(std::int64_t clan) {
        request_guild_join(player(), clan);
        play("wait for Button_Quit\nwait 0.5");
    }
    Widget* shown(const std::string& name) { return shownWidget(tour.client->stage, name); }
    std::string menu() {
        std::string items;
        for (int item = 1; auto* button = dynamic_cast<Button*>(shown(numbered("Button_Menu", item))); ++item)
            items += (item > 1 ? " " : "") + button->title();
        return items;
    }
    auto clans() { return tour.play.server.records<server::Clan>(); }

    LogCapture log;
};

TEST_F(ClanPagesTest, TheMemberMenuOffersWhatTheJobAllows) {
    open(lookAtClan(1));
    play("tap ListView_Members[3]");
    EXPECT_EQ(menu(), "更多信息 参观 私聊") << "a stranger";
    join(1);

    struct Case {
        int own, other;
        const char* items;
    };
    for (const Case& each : {Case{ELDER, MEMBER, "更多信息 参观 晋升为长老 踢出 私聊"},
                             Case{LEADER, CO_LEADER, "更多信息 参观 晋升为首领 降职为长老 踢出 私聊"},
                             Case{ELDER, ELDER, "更多信息 参观 私聊"}, Case{MEMBER, LEADER, "更多信息 参观 私聊"}}) {
        clans().change(1)->members[player().pId].job = each.own;
        clans().change(1)->members[server::neighbourOf(10, 0)].job = each.other;
        request_guild_baseinfo(player(), 1);
        play("wait 0.2\ntap ListView_Members[1]/Label_GuildRank\nwait 0.3");
        EXPECT_EQ(menu(), each.items);
        EXPECT_EQ(shown("Button_SendMail")->gray(), each.own == MEMBER);
        EXPECT_EQ(shown("Button_EditInfo")->gray(), each.own >= ELDER);
    }
    open(lookAtClan(2));
    play("expect Button_Join disabled\nexpect Button_Quit hidden");
}

TEST_F(ClanPagesTest, AKickClosesTheOtherPlayersWindow) {
    join(1);
    clans().change(1)->members[player().pId].job = LEADER;
    tour.play.accountOf(*tour.client).trophy = 9000;
    play("device 2\nlog in town hall 10 with name 小白\nwait 3");
    tour.play.accountOf(*tour.client).trophy = 8000;
    join(1);
    play(
        "device 1\nexpect ListView_Members[2]/Label_PlayerName 小白\ntap ListView_Members[2]\nwait 0.3\n"
        "tap Button_Menu4\nwait 0.5\ntap Button_Confirm\nwait 1\nexpect Label_MemberNum 11\n"
        "device 2\nexpect Button_Quit hidden");
    EXPECT_FALSE(player().clanData);
}

TEST_F(ClanPagesTest, FoundingChecksPriceAndNameFirst) {
    for (Village* village : {static_cast<Village*>(&player()), &tour.play.accountOf(*tour.client).village})
        costResourse(*village, {GOLD, village->gold - 39999});
    open(ownClanPages(player()));
    play(
        "tap btn_menu_3\ntap TextField_GuildName\ntype 六个汉字太长\ntap Button_Create\nwait 0.5\n"
        "tap Button_Confirm\nwait 1");
    EXPECT_EQ(player().gold, 40000);
    play("tap Button_Create\nwait 0.5\nexpect Button_Create enabled");
    EXPECT_FALSE(player().clanData) << "neither the purchase nor a name that is too long founds a clan";
    play("tap TextField_GuildName\ntype 五个字正好\ntap Button_Create\nwait for Button_Quit");
    EXPECT_EQ(player().gold, 0);
}

TEST_F(ClanPagesTest, ALongResultEndsWithARowThatLeadsNowhere) {
    for (int i = 0; i < 60; ++i) clans().add({.name = "盟" + std::to_string(i), .flag = 999, .joinType = 9});
    open(ownClanPages(player()));
    auto& list = dynamic_cast<ListView&>(*shown("ListView_SearchResult"));
    ASSERT_EQ(list.count(), 51u);
    list.pressRow(50);
    play("expect Label_TooMany shown\nexpect ListView_SearchResult[50]/Label_JoinType 任何人都可加入");

    clans().erase(50);  // while the list still names it
    list.pressRow(49);
    play("wait 0.5\nexpect Label_Waiting 这个联盟已经不在了\nback\nexpect Label_TooMany shown");
}

TEST_F(ClanPagesTest, AskingAgainSoonCostsGemsOnlyOnceAgreed) {
    join(1);
    tour.game().g_UIMgr->closeAll();
    const std::string askAtTheCastle =
        "wait 0.5\ntap building:clan_castle\nwait 0.5\ntap action:request_troops\nwait 0.5\n";
    clans().change(1)->members = {{player().pId, {}}};  // nobody fills the castle
    play(askAtTheCastle + "tap Button_Send\nwait 5");
    EXPECT_EQ(clans().find(1)->troopRequests.at(player().pId).msg, "我需要支援,请求增援!");
    EXPECT_EQ(player().gem, 900);
    play(askAtTheCastle + "tap Button_Confirm\nwait 0.5\ntap Button_Send\nwait 0.5");
    EXPECT_EQ(player().gem, 890);
    EXPECT_NEAR(player().requestCDTime, jq_request_cd, 1);
}

TEST_F(ClanPagesTest, DonationsCountWhileThePageIsOpen) {
    tour.play.accountOf(*tour.client).trophy = 9000;  // the first row is his
    join(1);
    requestTroops(player(), "来人", false);
    tour.play.pass(11);
    const auto& members = clans().find(1)->members;
    ASSERT_GT(members.at(player().pId).received, 0);
    play(fmt::format("expect ListView_Members[0]/Label_NumReceiveSoldiers {}", members.at(player().pId).received));
    for (const p_clan_member& mate : std::views::values(GetGuildData(player(), 1)->GetSortedMemberList()))
        EXPECT_EQ(mate.donate_num, members.at(mate.role_id).donated) << mate.role_name;
}

TEST_F(ClanPagesTest, AnAchievementShowsItsProgressUntilItIsDone) {
    const AchieveRow& design = g_CSVConfig.achieve.front();
    VynClanUiItem_RoleAchieveInfo pair(tour.game().host.ui, 976);
    const p_achieve begun{design.type, design.id % 10, design.actioncount - 1};
    pair.Update(begun, std::nullopt);
    EXPECT_TRUE(pair.row->find("Image_Progress2")->visible());
    EXPECT_FALSE(pair.row->children().back()->visible());
    pair.Update(p_achieve{begun.type, begun.level, design.actioncount}, begun);
    EXPECT_FALSE(pair.row->find("Image_Progress2")->visible());
}

}  // namespace
