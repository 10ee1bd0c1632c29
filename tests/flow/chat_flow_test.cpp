/*
 * Plays chat between several players on one server: a line leaves one client, settle() lets it
 * travel, and the lists in the other clients are compared. Some tests change the server's records
 * directly or hand messages straight to a client, to reach limits and states that talking would
 * not bring about. The tests without the fixture drive a whole game instead, for the list on the
 * screen, the script line, the profiler and the way into a private chat.
 */
#include <gmock/gmock.h>

#include "common/user_config.h"
#include "config/design_config.h"
#include "devtools/profiler.h"
#include "engine/node/stage.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "guild/clan_requests.h"
#include "guild/donations.h"
#include "platform/native.h"
#include "server/clan/clan.h"
#include "server/fight/recordings.h"
#include "support/played_game.h"
#include "support/social_players.h"
#include "ui/chat/chat_side.h"
#include "ui/common/window_registry.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

// A clan's list mixes spoken lines with applications and troop requests, which differ by op. The
// default 0 picks the spoken ones, so that notices do not disturb a comparison.
std::vector<std::string> textsOf(const ChatItems& items, int op = 0) {
    std::vector<std::string> texts;
    for (const ChatItem& item : items)
        if (item.record.op == op) texts.push_back(item.record.msg);
    return texts;
}

class ChatFlowTest : public SocialPlayers {
protected:
    // Settles before it returns, so the next check can read the lists at once.
    void say(Device& speaker, ChatChannel channel, const std::string& text) {
        sendChat(speaker.player(), channel, text);
        settle();
    }
    // Ann is the founder whoever calls. The id comes from her client's copy, so value() throws if
    // the founding was refused, since EXPECT_EQ alone does not stop the test.
    std::int64_t found(int joinType = ANYONE) {
        EXPECT_EQ(
            ask(ann, c2s_clan_create{.name = "两个人", .flag = 2, .join_type = joinType, .war_freq = 1, .location = 3}),
            0);
        return ann.player().clanData.value().clan_id;
    }

    Device &ann = newPlayer("ann"), &ben = newPlayer("ben"), &cid = newPlayer("cid");
};

TEST_F(ChatFlowTest, EachChannelReachesItsReadersOnly) {
    ASSERT_EQ(ask(ben, c2s_clan_join_request{found()}), 0);
    say(ann, WORLD_CHANNEL, "%s$#\n😀外挂");
    say(ann, CLAN_CHANNEL, std::string(5000, 'a'));
    setChatTarget(ann.player(), cid.id, "cid");
    say(ann, PRIVATE_CHANNEL, "psst");

    // The line break has become a space and the banned word one star, while the format signs come
    // through untouched.
    EXPECT_THAT(textsOf(cid.of<Chat>().world), ElementsAre("%s$# 😀*"));
    EXPECT_THAT(textsOf(ben.of<Chat>().clan), ElementsAre(std::string(server::longestChatLine, 'a')));
    EXPECT_THAT(cid.of<Chat>().clan, IsEmpty());
    EXPECT_THAT(textsOf(cid.of<Chat>().secret), ElementsAre("psst"));
    EXPECT_THAT(textsOf(ann.of<Chat>().secret), ElementsAre("psst"));
    EXPECT_THAT(ben.of<Chat>().secret, IsEmpty());
    EXPECT_EQ(ask(cid, c2s_chat_msg{CLAN_CHANNEL, "hi"}), ERROR_NO_CLAN);
    // Blanks, an ideographic space, zero-width characters and a lone combining accent: none of
    // them leaves anything to read, so the server must refuse each.
    for (const char* unseen : {" \n", "\u3000", "\u200B\uFEFF", "\u0301"})
        EXPECT_NE(ask(cid, c2s_chat_msg{WORLD_CHANNEL, unseen}), 0) << unseen;

    // Opening the chat does not mark private lines as read; showing their page does. The count
    // goes from 1 to 2 while another page is open, then to 0, and a line heard on the page itself
    // adds nothing.
    showChatSide(cid.player(), true);
    EXPECT_EQ(cid.of<Chat>().privateUnread, 1) << "another page is shown";
    say(ann, PRIVATE_CHANNEL, "psst");
    EXPECT_EQ(cid.of<Chat>().privateUnread, 2);
    selectChatChannel(cid.player(), PRIVATE_CHANNEL);
    say(ann, PRIVATE_CHANNEL, "psst");
    EXPECT_EQ(cid.of<Chat>().privateUnread, 0);

    std::string away;
    const Connection hearing = ann.player().events.connect(
        [&](const Event& event) { on<AddresseeIsAway>(event, [&](const auto& who) { away = who.name; }); });
    logOut(cid);
    say(ann, PRIVATE_CHANNEL, "still there?");
    EXPECT_EQ(away, "cid");
    // The three lines are the earlier "psst" ones; what was said to an absent player is not
    // listed.
    EXPECT_EQ(ann.of<Chat>().secret.size(), 3);

    setChatTarget(ann.player(), server::firstNeighbour, "");
    say(ann, PRIVATE_CHANNEL, "hello");
    // A neighbour is played by the server and needs this time to reply. The last line must then be
    // his and not ann's "hello".
    settle(neighboursPace);
    EXPECT_EQ(ann.of<Chat>().secret.back().record.role_id, server::firstNeighbour);
}

TEST_F(ChatFlowTest, NobodyFloodsTheOthers) {
    // World and private lines share one limit: of the 100 lines sent here, ben may get
    // mostLinesInAWhile in both lists together.
    for (int i = 0; i < 50; ++i) {
        sendChat(ann.player(), WORLD_CHANNEL, "buy!");
        send_to_friend_msg(ann.player(), ben.id, "buy!");
    }
    settle();
    EXPECT_EQ(ben.of<Chat>().world.size() + ben.of<Friends>().friendMsgList[ann.id].msgList.size(),
              server::mostLinesInAWhile);
    logIn(ann);
    say(ann, WORLD_CHANNEL, "buy more!");
    EXPECT_THAT(textsOf(ben.of<Chat>().world), Not(Contains("buy more!"))) << "a new login changes nothing";
    settle(server::secondsOfAWhile);
    say(ann, WORLD_CHANNEL, "sorry");
    EXPECT_THAT(textsOf(ben.of<Chat>().world), Contains("sorry"));

    // Handed straight to the client, since the server's limit would stop so many. The loop runs
    // mostChatItems + 1 times, so "0" drops out and "1" becomes the oldest.
    for (std::size_t i = 0; i <= mostChatItems; ++i)
        receive_chat_msg(ben.player(), {.channel = WORLD_CHANNEL, .msg = std::to_string(i)});
    EXPECT_EQ(ben.of<Chat>().world.size(), mostChatItems);
    EXPECT_EQ(ben.of<Chat>().world.front().record.msg, "1");

    found();
    s2c_clan_chat_log news;
    for (int i = 1; i <= 1000; ++i) news.chat_logs.push_back({.channel = CLAN_CHANNEL, .op_time = i});
    receive_clan_chat_log(ann.player(), news);
    EXPECT_EQ(ann.of<Chat>().log.getLog().msg.chat_logs.size(), mostChatItems) << "the device keeps no more, either";
    // Cutting the log must not lose the time of the newest line, here 1000.
    EXPECT_EQ(ann.of<Chat>().log.getLatestTime(), 1000);
}

TEST_F(ChatFlowTest, ComingAndGoingDoesntWipeTheClansChat) {
    constexpr std::int64_t neighbours = 1;
    const std::int64_t clan = found();
    say(ann, CLAN_CHANNEL, "plans");
    // One body serves both join types. On approval, the first request is an application, the
    // second joins the neighbours' clan and the resignation leaves that one. With an open clan the
    // first request already joins, and ben resigns from ann's clan. The answers to the two
    // requests differ for that reason and are not checked.
    for (const int joinType : {ON_APPROVAL, ANYONE}) {
        server.records<server::Clan>().change(clan)->joinType = joinType;
        // This makes mostChatItems / 2 + 1 rounds. Were a line kept for each coming and each
        // going, there would be more than mostChatItems of them, enough to push "plans" out.
        for (std::size_t i = 0; i <= mostChatItems / 2; ++i) {
            ask(ben, c2s_clan_join_request{clan});
            ask(ben, c2s_clan_join_request{neighbours});  // withdraws an application
            ASSERT_EQ(ask(ben, c2s_clan_resign{}), 0);
        }
    }
    EXPECT_THAT(textsOf(ann.of<Chat>().clan), ElementsAre("plans"));
    logIn(cid);
    ask(cid, c2s_clan_join_request{clan});
    EXPECT_THAT(textsOf(cid.of<Chat>().clan), ElementsAre("plans"));
}

TEST_F(ChatFlowTest, TheClansLinesAreListedOnceAfterEveryRebuild) {
    const std::int64_t clan = found();
    say(ann, CLAN_CHANNEL, "one");
    logIn(ann);
    // The two lines share a second of the clock, so comparing times alone could drop the second
    // one or list the first twice.
    say(ann, CLAN_CHANNEL, "two, in the same second");
    for (int twice = 0; twice < 2; ++twice) request_guild_baseinfo(ann.player(), clan);
    settle();
    EXPECT_THAT(textsOf(ann.of<Chat>().clan), ElementsAre("one", "two, in the same second"));

    // Bytes that are no valid log stand for a broken file. The login must report it once and get
    // the lines from the server again.
    ann.files.writeWhole(g_DesignConfig.chat_log_filename, "\xff\xff damaged");
    logIn(ann);
    EXPECT_THAT(textsOf(ann.of<Chat>().clan), ElementsAre("one", "two, in the same second"));
    EXPECT_EQ(log.count("Error loading chat log"), 1);

    // Leaving the clan clears the list in memory and also the file, from which a later login would
    // read it back.
    ASSERT_EQ(ask(ann, c2s_clan_resign{}), 0);
    EXPECT_THAT(ann.of<Chat>().clan, IsEmpty());
    EXPECT_FALSE(ann.files.exists(g_DesignConfig.chat_log_filename));
}

TEST_F(ChatFlowTest, AnotherAccountOnTheDeviceFindsNothingOfTheOldClan) {
    found();
    say(ann, CLAN_CHANNEL, "secret plans");
    logIn(ann);
    ClanwarConfig(ann.settings).setClanWarStartTime(5);
    // Ben needs a clan of his own, so that the old lines are not missing merely because the
    // account has none.
    ASSERT_EQ(ask(ben, c2s_clan_join_request{1}), 0);
    logOut(ben);
    // From here ann's device logs in with ben's account, while its files and settings are still
    // those that ann left.
    ann.name = "ben";
    logIn(ann);
    EXPECT_THAT(textsOf(ann.of<Chat>().clan), IsEmpty());
    EXPECT_EQ(ClanwarConfig(ann.settings).getClanWarStartTime(), 0);
}

TEST_F(ChatFlowTest, ApplicationsAndRequestsStandUntilTheyAreSettled) {
    const int application = g_DesignConfig.chat_type_guildapply, request = g_DesignConfig.chat_type_troops_request;
    const std::int64_t clan = found(ON_APPROVAL);
    ask(ben, c2s_clan_join_request{clan, "ben"});
    ask(cid, c2s_clan_join_request{clan, "cid"});
    answerApplication(ann.player(), ben.id, true);
    settle(1);
    // Ben is a plain member. His client takes the application off the list at once, and it returns
    // after a second because the server has not accepted his answer.
    answerApplication(ben.player(), cid.id, true);
    EXPECT_THAT(textsOf(ben.of<Chat>().clan, application), Not(Contains("cid")));
    settle(1);
    EXPECT_THAT(textsOf(ben.of<Chat>().clan, application), Contains("cid")) << "a member may not answer";
    answerApplication(ann.player(), cid.id, false);
    settle(1);
    // The new login shows that the application is settled on the server and not just hidden in the
    // client.
    logIn(ben);
    EXPECT_THAT(textsOf(ben.of<Chat>().clan, application), Not(Contains("cid")));

    server.accounts.change(ben.id)->clan_troop.clear();
    requestTroops(ben.player(), "archers", false);
    settle(1);
    ASSERT_EQ(ask(ann, c2s_clan_deal{DEAL_PROMOTE, ben.id, ELDER}), 0);
    EXPECT_THAT(textsOf(ann.of<Chat>().clan, request), ElementsAre("archers")) << "a new rank leaves it open";
    logIn(ann);
    EXPECT_THAT(textsOf(ann.of<Chat>().clan, request), ElementsAre("archers"));
    // Changed directly on the server so that a single donated warrior fills the request. Ann's
    // client learns the new number with the login that follows.
    server.records<server::Clan>().change(clan)->troopRequests.at(ben.id).require_num = 1;
    logIn(ann);
    donateTroop(ann.player(), ben.id, 1);
    settle();
    EXPECT_THAT(textsOf(ann.of<Chat>().clan, request), IsEmpty()) << "it is filled";
}

TEST_F(ChatFlowTest, AnApplicantWhoHasJoinedAnotherClanIsAnsweredOnlyOnce) {
    const int application = g_DesignConfig.chat_type_guildapply;
    ask(ben, c2s_clan_join_request{found(ON_APPROVAL), "ben"});
    logIn(ann);
    ASSERT_THAT(textsOf(ann.of<Chat>().clan, application), Contains("ben"));
    // The open clan takes ben at once, so ann's consent comes too late. It must still remove his
    // application for good, which the second login proves.
    ASSERT_EQ(ask(ben, c2s_clan_join_request{1}), 0);
    answerApplication(ann.player(), ben.id, true);
    settle();
    logIn(ann);
    EXPECT_THAT(textsOf(ann.of<Chat>().clan, application), Not(Contains("ben")));
}

TEST_F(ChatFlowTest, OnlyOwnBattlesAreSharedAndTheirLineKeepsTheRecording) {
    ask(ben, c2s_clan_join_request{found()});
    ASSERT_EQ(ask(ann, c2s_role_find_match{.is_start = true, .search_id = server::firstNeighbour}), 0);
    const int stars = fight(ann);
    const c2s_chat_msg share{.channel = CLAN_CHANNEL, .log_type = 1, .battle_log_id = ann.fight->key};
    // Looks the recording up anew at each call, so that the count is the current one. The
    // recording must still exist, because the result is dereferenced unchecked.
    const auto keepers = [&] { return server.records<server::Recording>().find(share.battle_log_id)->keepers; };
    const int before = keepers();
    EXPECT_EQ(ask(ben, share), ERROR_NOT_FOUND);
    ASSERT_EQ(ask(ann, share), 0);
    EXPECT_EQ(ben.of<Chat>().clan.back().record.vedio.value().star, stars);
    EXPECT_EQ(keepers(), before + 1);
    // After this many newer lines the shared one is no longer kept, and its hold on the recording
    // must end with it: the count goes from before + 1 back to before.
    for (std::size_t i = 0; i < server::keptClanChatLines; ++i) {
        say(ann, CLAN_CHANNEL, "more");
        settle(1);
    }
    EXPECT_EQ(keepers(), before);
}

TEST(ChatSideTest, NewLinesMoveNoRowUnderAFingerOrAReader) {
    GameTour tour;
    ASSERT_TRUE(tour.play.logIn());
    Stage& stage = tour.client->stage;
    int said = 0;
    const auto hear = [&](int lines) {
        for (; lines > 0; --lines, ++said)
            receive_chat_msg(*tour.game().MyPlayer,
                             {.channel = WORLD_CHANNEL, .msg = std::to_string(said) + std::string(said % 7 * 20, 'w')});
        tour.play.pass(0.2);
    };
    showChatSide(*tour.game().MyPlayer, true);
    hear(40);
    tour.play.pass(0.5);
    auto& list = dynamic_cast<ListView&>(*shownWidget(stage, "ListView_MsgList_O"));
    const auto heightOf = [&](std::size_t row) { return list.rowIfShown(row)->worldBox().centre().y; };

    // A finger rests on row 1 while a line arrives. The list holds the line back at 40 rows and
    // takes it in once the touch ends.
    const float touched = heightOf(1);
    stage.touchDown(0, {200, touched});
    hear(1);
    EXPECT_EQ(list.count(), 40);
    stage.touchCancel(0);
    tour.play.pass(0.1);
    EXPECT_EQ(list.count(), 41);
    EXPECT_EQ(list.scrolled(), 0) << "at the top the new line shows";

    for (std::size_t row = 0; row <= 20; ++row) list.scrollToRow(row);
    list.scrollTo(list.scrolled() + 30);
    tour.play.pass(0.1);
    // New lines enter at the top, so after 15 of them row 21 has become row 36. It must stand
    // where it stood, within half a unit.
    const float read = heightOf(21);
    hear(15);
    ASSERT_TRUE(list.rowIfShown(36));
    EXPECT_NEAR(heightOf(36), read, 0.5);
}

TEST(ChatSideTest, ADollarRunsAScriptForDevelopersOnly) {
    for (const bool developer : {false, true}) {
        PlayedGame game({.developer = developer});
        game.play(
            "log in\nwait 1\ntap Btn_SideSwitch\nwait 0.5\ntap TextField_MsgEdit\n"
            "type $open('shop_ui')\ntap Btn_Send_O\nwait 0.5");
        // For a developer the script opens the shop and nothing is said. For others the same text
        // is an ordinary line, so the shop stays shut and the world list is not empty.
        EXPECT_EQ(game.game().g_UIMgr->isOpen("shop_ui"), developer);
        EXPECT_EQ(game.player().of<Chat>().world.empty(), developer);
    }
}

TEST(Profiler, TellsTheFramesOfItsTimeOnce) {
    // Collects the boxes instead of showing them, so the test can see both their text and their
    // number.
    struct : Native {
        void showMsgBox(std::string_view, std::string_view text) override { boxes.emplace_back(text); }
        std::vector<std::string> boxes;
    } native;
    Stage stage;
    ManualClock clock;
    stage.runScene(makeLayer());
    profile(stage, clock, native, 1, "village");
    // Four frames of 0.25 s fill the one second asked for, hence 4 frames of 250 ms on average.
    // The other six must not lead to a second box.
    for (int frame = 0; frame < 10; ++frame) {
        clock.advance(0.25);
        stage.step(0.25);
    }
    EXPECT_THAT(native.boxes, ElementsAre(testing::StartsWith("village\r\n帧数：4\r\n平均：250.00 ms")));
}

TEST(ChatSideTest, AProfileLeadsToThePrivateChannelFromAVisit) {
    PlayedGame game;
    game.play("log in\nconsole visit(2001)\nwait 4");
    // Called while another village is being visited; the private page must open with the name of
    // the player it was opened for.
    openPrivateChat(game.game(), 2001, "麦田小满");
    game.play("wait for Btn_Send_P\nexpect Panel_PrivateHead/Label_TargetName 麦田小满");
}

}  // namespace
