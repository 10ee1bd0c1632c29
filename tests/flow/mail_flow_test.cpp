/*
 * Opens the windows for mail, search and rankings and feeds them with answers of the local server
 * as well as with messages made up by the tests. One fixture serves three suites under different
 * names. It counts the client's requests by key, and the tests use these counts to tell a new
 * request from data that the client already had. Game time moves only when a test plays steps or
 * advances the clock, so a test has to wait for an answer or a window before it looks.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

#include "engine/widget/list_view.h"
#include "guild/rank_lists.h"
#include "hero/items.h"
#include "net/net_mgr.h"
#include "player/building/storage_rules.h"
#include "player/player.h"
#include "server/social/mail.h"
#include "support/played_game.h"
#include "ui/common/window_registry.h"
#include "ui/mail/pages.h"
#include "ui/search/pages.h"

namespace {

// The windows of a player, with what the real server says and with what another one might.
class SocialWindows : public testing::Test, protected PlayedGame {
protected:
    // A single gem is not enough for the two that the search test is asked to pay.
    SocialWindows() : PlayedGame({.account = PreparedAccount{.townHall = 1, .army = true, .gems = 1}}) {
        play("log in\nwait 1");
        // Connected after the login, whose requests are therefore not counted. A key that was
        // never sent reads as 0, because the map adds it on first access.
        listening = tour.game().net->sent.connect([this](std::string_view key) { ++sent[std::string(key)]; });
    }
    template <class M>
    void receive(const M& message) {
        // The message takes the way of a real push, from the server to the player's client, and
        // the 0.3 seconds give it time to arrive.
        tour.play.server.work([&] { tour.play.server.push(player().pId, message); });
        tour.play.pass(0.3);
    }
    void open(Opening page) {
        tour.game().g_UIMgr->openPage(std::move(page));
        tour.play.pass(0.5);
    }
    // The cast to a reference throws when the named widget is not a list, so a wrong name can't go
    // unnoticed.
    ListView& list(const char* name) { return dynamic_cast<ListView&>(*shownWidget(tour.client->stage, name)); }

    std::map<std::string, int> sent;
    // Declared after sent and so destroyed before it, while the map that the callback writes to
    // still exists.
    Connection listening;
};
using MailFlow = SocialWindows;
using SearchFlow = SocialWindows;
using RanksFlow = SocialWindows;

}  // namespace

TEST_F(MailFlow, OpensWhereTheNewsAreAndKeepsOnlyMailInTheBadge) {
    receive(s2c_role_battle_log{{{.log_id = 1, .is_read = true}}, {{.log_id = 2}, {.log_id = 3}, {.log_id = 4}}});
    play("expect Label_msgwarnnum 3");
    // Mails 2 and 4 are unread, which takes the badge from 3 to 3 + 2 = 5. In the open window the
    // three logs are counted on the defences tab and the badge keeps the 2. The mails are listed
    // newest first, by timestamps 300, 200 and 100, and a %s in a text must appear as it is.
    receive(s2c_fetch_mailbox{{{.id = 1, .type = SYSTEM_MAIL, .timestamp = 100, .is_read = true, .title = "一"},
                               {.id = 2, .type = SYSTEM_MAIL, .timestamp = 300, .title = "三"},
                               {.id = 3, .type = PLAYER_MAIL, .timestamp = 200, .is_read = true, .content = "%s二"},
                               {.id = 4, .type = 7}}});
    play(R"(expect Label_msgwarnnum 5
        tap Btn_Message
        wait 0.5
        expect ListView_Mails[1]/Label_MailTitle 三
        expect ListView_Mails[2]/Label_Content %s二
        expect ListView_Mails[3]/Label_MailTitle 一
        expect btn_defences/news 3
        expect Label_msgwarnnum 2)");
    EXPECT_EQ(sent["read_mail"], 1);
}

TEST_F(MailFlow, ALogTellsWhoWonFromThePlayersSide) {
    struct Case {
        MailPage page;
        int stars;
        const char *result, *trophies, *revenge;
    };
    // The stars are the attacker's: none means a lost attack but a successful defence. The
    // trophies come without a sign, so the same 12 is shown as -12 or +12 depending on the page
    // and the outcome.
    for (const Case& each : {Case{MailPage::Attacks, 0, "您失败了", "-12", "hidden"},
                             Case{MailPage::Attacks, 2, "您获胜了", "+12", "hidden"},
                             Case{MailPage::Defences, 0, "您的防守成功了", "+12", "shown"},
                             Case{MailPage::Defences, 3, "您的防守失败了", "-12", "shown"}}) {
        // The raid lies 500 seconds ahead of the player's clock. Its age would be negative and has
        // to be shown as 刚刚, just now.
        const p_battle_log log{.log_id = 1,
                               .raid_time = player().serverTick + 500,
                               .star = each.stars,
                               .trophy = 12,
                               .can_revenge = true,
                               .attacker_troops = {{1, 5, 1}, {59, 1, 1}, {1, 1, 99}, {50, 1, 12}, {9999, 3, 0}}};
        // The log goes into both lists, attacks and defences, so one message serves whichever page
        // the case opens.
        receive(s2c_role_battle_log{{log}, {log}});
        open(message_ui.with(each.page));
        play(fmt::format(R"(expect Label_Result {}
            expect Label_TrophyChange {}
            expect Button_Revenge {}
            expect Label_Time 刚刚
            expect Button_Replay hidden
            expect Button_Share disabled)",
                         each.result, each.trophies, each.revenge));
        EXPECT_EQ(list("ListView_Army").count(), 3u) << "two have no design row";
    }
}

TEST_F(MailFlow, AGiftThatOverflowsAsksFirstAndIsCountedOnce) {
    constexpr int starStone = 10050;
    // The first gold entry would fill the store exactly and the second is one piece too many, so
    // the warning appears only if both are added up.
    const int room = getAllRam(player().buildModel.buildList)[0] - player().gold;
    tour.play.server.work(
        [&] { sendSystemMail(tour.play.server, player().pId, "礼", "", {{GOLD, room}, {GOLD, 1}, {starStone, 3}}); });
    // Cancelling the question must send nothing and leave the mail there to be claimed later.
    play("wait 0.3 \n tap Btn_Message \n wait 0.5 \n tap Button_Get \n wait 0.4 \n tap Button_Cancel");
    EXPECT_EQ(sent["get_attach"], 0);
    play(
        "wait 0.4 \n tap Button_Get \n wait 0.4 \n tap Button_Confirm \n wait for Panel_Gained \n"
        "wait 0.3 \n expect Panel_NoMail shown");
    EXPECT_EQ(GetItemNum(player().items, starStone), 3);
    // The two would differ if the client added the gain once more to what the server has already
    // booked.
    EXPECT_EQ(player().gold, tour.play.accountOf(*tour.client).village.gold);

    // The store should be full after the first gift. Spending 100 on the server makes room for
    // exactly the 100 that the next mail brings.
    tour.play.server.work([&] {
        costResourse(tour.play.accountOf(*tour.client).village, {GOLD, 100});
        sendSystemMail(tour.play.server, player().pId, "礼", "", {{GOLD, 100}});
    });
    play("wait until Panel_Gained is gone \n tap Button_Get \n wait 0.4");
    EXPECT_EQ(sent["get_attach"], 2) << "what fits exactly needs no question";
}

TEST_F(MailFlow, ARefusedClaimShowsNoGainAndCanBeTriedAgain) {
    // Mail 9 is only pushed to the client and the server has no record of it, so the claim is
    // refused.
    receive(s2c_notify_new_mail{{.id = 9, .type = SYSTEM_MAIL, .attach_lst = {{ATTACHED_HERO, 51, 1}}}});
    open(message_ui.with(MailPage::Unread));
    play("tap Button_Get \n wait 0.5 \n expect Panel_Gained hidden \n expect Button_Get enabled");

    // This reply is made up by the test. It shows that the window still accepts a success after
    // the refusal.
    receive(s2c_get_attach{.id = 9, .hero_lst = {{.id = 70, .type_id = 51, .color = 1, .level = 1}}});
    EXPECT_TRUE(player().heroes.contains(70));
    play("expect Panel_Gained/Label_text 恭喜你获得燕飞羽");
}

TEST_F(SearchFlow, DuringTheWaitOnlyASearchByIdCostsGems) {
    player().normalSearchTime = 100;
    open(search_ui.with(SearchFor::Loot));
    // The search by id has two questions to confirm, but the gems don't suffice, so no request may
    // leave. The random search afterwards has to find an army without them.
    play(
        "tap TextField_TargetId \n type 2001 \n tap Button_ById \n wait 0.4 \n tap Button_Confirm \n"
        "wait 0.4 \n tap Button_Confirm \n wait 0.4");
    EXPECT_EQ(sent["role_find_match"], 0) << "two gems are one too many";
    play("tap Button_Random \n wait for Army_1");
    EXPECT_EQ(tour.game().g_UIMgr->topPage(), "");
}

TEST_F(RanksFlow, ScrollingBringsTenRowsAtATimeAndThenTheNextPage) {
    // Without trophies the player comes last, at rank 61 of 61.
    tour.play.accountOf(*tour.client).trophy = 0;
    play("tap Btn_League \n wait 0.5 \n tap btn_menu_3 \n wait 0.5 \n expect Label_PlayerTips contains 61");
    ListView& ranking = list("ListView_PlayerRanking");
    // The window starts with ten rows and each scroll to the end adds up to ten more. The last
    // full step gives 60, the next one the single row 61, and another scroll changes nothing. Two
    // requests cover all of it, so most scrolls only show rows that have already been fetched.
    for (const std::size_t rows : {20, 30, 40, 50, 60, 61, 61}) {
        ranking.scrollToShare(1);
        tour.play.pass(2.4);
        EXPECT_EQ(ranking.count(), rows);
    }
    EXPECT_EQ(sent["rank_list"], 2);
    play("expect Panel_MyPlayerRank/Label_Ranking 61");

    play("tap Button_Gem \n wait 0.4 \n tap Button_Cup \n wait 0.4");
    EXPECT_EQ(ranking.count(), 10u);
    EXPECT_EQ(sent["rank_list"], 3) << "the trophies are still fresh";
    tour.play.clock.advance(vynRankListData::largestAge);
    play("wait 0.1 \n tap Button_Gem \n wait 0.4");
    EXPECT_EQ(sent["rank_list"], 4);
    // The trophy list has become too old and accounts for request 5. The gem list was fetched a
    // moment ago, so request 6 shows that a change in the player's trophies makes that list
    // outdated as well.
    player().trophy += 30;
    play("tap Button_Cup \n wait 2 \n tap Button_Gem \n wait 0.4");
    EXPECT_EQ(sent["rank_list"], 6) << "he has moved up since";
    player().clanData = p_clan_brief{.clan_id = 7};
    play("tap Button_Cup \n wait 0.4");
    EXPECT_EQ(sent["rank_list"], 7) << "he has joined a clan";
    // Opens both lists first so that they are fresh. The one request after the count is then due
    // to the new hero alone.
    play("tap Button_Hero \n wait 2.4 \n tap Button_Cup \n wait 0.4");
    const int before = sent["rank_list"];
    player().heroes[9999] = {.id = 9999, .type_id = 51, .color = 1, .level = 1};
    play("tap Button_Hero \n wait 0.4");
    EXPECT_EQ(sent["rank_list"], before + 1) << "he has a new hero";
}

TEST_F(RanksFlow, ThePlayersOfTheWorldMayHaveBecomeFewer) {
    s2c_rank_list ranking{.rank_type = std::string(nameOf(typeRoleTrophy)), .page = 1, .max_page = 1};
    for (int rank = 1; rank <= 20; ++rank) ranking.role_rank.push_back({.rank = rank});
    receive(ranking);
    play("tap Button_world \n wait 0.6");
    // The window is closed while scrolled to the end of 20 rows. When it opens again there are
    // none, so the old position no longer has a row to show.
    list("ListView_World").scrollToShare(1);
    play("back \n wait 0.6");
    ranking.role_rank.clear();
    receive(ranking);
    play("tap Button_world \n wait 0.6 \n expect Label_Empty shown");
}

TEST_F(RanksFlow, AnHourLaterEverybodyStandsThereOnce) {
    server::Account& account = tour.play.accountOf(*tour.client);
    account.trophy = 0;
    play("tap Btn_League \n wait 0.5 \n tap btn_menu_3 \n wait 0.5");
    ListView& ranking = list("ListView_PlayerRanking");
    const auto scrollDown = [&] {
        // Seven scrolls lead from 10 rows over 20, 30, 40, 50 and 60 to 61, with one to spare.
        for (int page = 0; page < 7; ++page) {
            ranking.scrollToShare(1);
            tour.play.pass(2.4);
        }
        // The entries are kept by rank, so a player whose rank has changed could stand there
        // twice. Counting different ids reveals that, because someone else would then be missing
        // from the 61.
        std::set<std::int64_t> listed;
        for (const auto& [rank, entry] : GetRankList(player(), typeRoleTrophy)->tblRankItem)
            listed.insert(std::get<p_role_rank>(entry).role_id);
        EXPECT_EQ(listed.size(), 61u);
        EXPECT_EQ(ranking.count(), 61u);
    };
    const auto comeBackLater = [&] {
        // Makes the held lists too old, so that opening the window fetches them again and starts
        // with ten rows.
        tour.play.clock.advance(vynRankListData::largestAge);
        play("wait 1 \n back \n wait 1 \n tap Btn_League \n wait 0.5 \n tap btn_menu_3 \n wait 0.5");
        EXPECT_EQ(ranking.count(), 10u);
    };
    scrollDown();
    account.trophy = 1;
    comeBackLater();
    play("expect Label_PlayerTips contains 61");
    scrollDown();
    // The player jumps from the end of the ranking to its top, which shifts the rank of everybody
    // he passes.
    account.trophy = 99999;
    comeBackLater();
    play("expect Panel_MyPlayerRank/Label_PlayerCup 99999");
    scrollDown();
}

TEST_F(RanksFlow, TheTopLeagueHasNoNextOne) {
    // 3399 trophies reach the last league, whose interval has only a lower end.
    player().trophy = 3399;
    play(R"(tap Btn_League
        wait 0.5
        expect Label_MyCupLevelInterval 3399+
        expect Label_NextLeagueName 已最高段
        expect Label_NextRewardOil 1200)");
    EXPECT_EQ(list("ListView_OverGrade").count(), 21u);
}
