/*
 * Runs a client against a server in the same process, both on one hand-driven clock, to check
 * claims, daily tasks, achievements, mail gifts and the prize wheel. The fixture logs in and then
 * counts events of gains and failed spins. A test asks for something, lets client.exchange() carry
 * the request and its answer, and compares the player with the server's account; switches on the
 * link bring about refusals. The last two tests do without the fixture: one steps the wheel's
 * motion tick by tick, the other presses the go buttons of the daily tasks in a game tour.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

#include "core/scratch_folder.h"
#include "devtools/tours/game_tour.h"
#include "player/reward/achievements.h"
#include "player/reward/activities.h"
#include "player/reward/arrivals.h"
#include "player/reward/daily_tasks.h"
#include "player/reward/rewards.h"
#include "player/reward/sign_in.h"
#include "player/reward/wheel.h"
#include "player/social/mail.h"
#include "server/reward/tallies.h"
#include "server/social/mail.h"
#include "support/played_account.h"
#include "ui/common/window_registry.h"

using server::MissionType;
using testing::ElementsAre;
using testing::IsEmpty;

// What the client offers to claim is what the server gives.
class RewardsFlow : public testing::Test {
protected:
    void SetUp() override {
        client.logIn();
        client.pass(1);
        // Connected only after the log-in and the first pass, so gains told during those are not
        // in the counts.
        listening = player.events.connect([this](const Event& event) {
            on<Gained>(event, [this](const auto&) { ++gains; });
            on<SpinFailed>(event, [this](const auto&) { ++failedSpins; });
        });
    }
    // The activity must have at least one reward, as front() of an empty list is undefined.
    Claim firstOf(int activity) { return rewardsOf(player, activity).front().claim; }
    void command(const char* text) {
        client.net.SendMsg(c2s_gm_cmd{text});
        client.exchange();
    }
    // The clock jumps in a single step; the pass after it gives client and server the chance to
    // notice the new time.
    void leap(std::int64_t seconds) {
        clock.advance(static_cast<double>(seconds));
        client.pass(1);
    }

    // The order of declaration matters: the server takes the clock and the path, the client takes
    // the server, and player refers into the client. Destruction runs backwards, so listening goes
    // before the player it is connected to.
    ScratchFolder scratch;
    ManualClock clock;
    server::GameServer server{clock, Random(1), scratch.path};
    PlayedAccount client{server, clock};
    Player& player = client.player;
    Connection listening;
    int gains = 0, failedSpins = 0;
};

TEST_F(RewardsFlow, ARewardWaitsForItsAnswerReturnsAfterARefusalAndIsAskedForOnce) {
    server.developer = true;
    // Written to both sides by hand, because no message carries this change from one to the other.
    client.account().sign.month_times = player.of<SignMgr>().month_times = 3;
    command("pay 10");
    command("monthcard");
    EXPECT_EQ(monthCardDaysLeft(player), 30);
    EXPECT_EQ(getActiveIconVisible(player), 5);
    for (const int activity :
         {ACTIVITY_SIGN, ACTIVITY_RECHARGE, ACTIVITY_LOGIN, ACTIVITY_VIP_DAILY, ACTIVITY_MONTH_CARD}) {
        SCOPED_TRACE(activity);
        const int key = rewardsOf(player, activity).front().key;
        // The refused round comes first, so that the second round can claim the very same reward
        // again.
        for (const bool refused : {true, false}) {
            client.link->refusing = refused;
            client.refusals.clear();
            gains = 0;
            claimReward(player, activity, key);
            // This claim comes while the first is still unanswered and must do nothing. If it were
            // sent as well, the refused round would count two refusals instead of one.
            claimReward(player, activity, key);
            EXPECT_EQ(firstOf(activity), Claim::Asked);
            client.exchange();
            EXPECT_EQ(firstOf(activity), refused ? Claim::Ready : Claim::Taken);
            EXPECT_EQ(gains, refused ? 0 : 1);
            EXPECT_EQ(client.refusals.size(), refused ? 1 : 0);
        }
    }
    for (const bool refused : {true, false}) {
        client.link->refusing = refused;
        // The first payment's gift has its own request and its own claim state, apart from the
        // activities above, but follows the same rule.
        send_first_pay(player);
        client.exchange();
        EXPECT_EQ(firstPaymentClaim(player), refused ? Claim::Ready : Claim::Taken);
    }
    expectSame(player, client.account().village);
}

TEST_F(RewardsFlow, TheFirstPaymentsGiftReturnsAfterARefusalThatComesLate) {
    server.developer = true;
    command("pay 1");
    client.link->refusing = true;
    send_first_pay(player);
    // Only the timers move past the limit; nothing is exchanged. The request is given up, yet the
    // gift stays Taken, because silence is not a refusal. The refusal that exchange() then
    // delivers makes it Ready again.
    client.timers.step(Requests::timeLimit + 1);
    EXPECT_EQ(firstPaymentClaim(player), Claim::Taken);
    client.exchange();
    EXPECT_EQ(firstPaymentClaim(player), Claim::Ready);
}

TEST_F(RewardsFlow, MidnightRenewsTheTasksAndAMonthsEndTheActivities) {
    const int tasks = getDailyMissionTipsNum(player);
    // The turn is counted on the server's account alone, so the client learns of the finished task
    // only through the pass that follows.
    count(client.account(), MissionType::WheelTurn);
    client.pass(1);
    const p_task done = sortedDailyTasks(player).front();
    ASSERT_EQ(done.state, MISSION_AWARD_WAITS);
    sendTakeDailyAward(player, done.id);
    claimReward(player, ACTIVITY_LOGIN, 1);
    client.exchange();
    // A finished task waits at the front of the list; once claimed it sinks to the back and no
    // longer counts among the tips.
    EXPECT_EQ(sortedDailyTasks(player).back().id, done.id);
    EXPECT_EQ(getDailyMissionTipsNum(player), tasks - 1);

    // A new day opens the tasks again, but the log-in activity goes on: its progress grows to 2
    // and its first reward stays Taken.
    leap(secondsADay);
    EXPECT_EQ(getDailyMissionTipsNum(player), tasks);
    EXPECT_EQ(sortedDailyTasks(player).front().state, MISSION_OPEN);
    EXPECT_EQ(activityProgress(player, ACTIVITY_LOGIN), 2);
    EXPECT_EQ(firstOf(ACTIVITY_LOGIN), Claim::Taken);

    // Lands on the moment the activity finishes. A finish that is again later than the server's
    // time shows that a new run has begun, with progress back at 1.
    leap(player.activeOpenState[ACTIVITY_LOGIN].finish - player.serverTick);
    EXPECT_GT(player.activeOpenState[ACTIVITY_LOGIN].finish, player.serverTick);
    EXPECT_EQ(activityProgress(player, ACTIVITY_LOGIN), 1);
    // Empties the purse of gold and water, so that full storages can't swallow the renewed reward.
    for (const int resource : {GOLD, WATER}) client.take({resource, held(player, resource)});
    claimReward(player, ACTIVITY_LOGIN, 1);
    client.exchange();
    EXPECT_EQ(gains, 2);
    EXPECT_THAT(client.refusals, IsEmpty());
}

TEST_F(RewardsFlow, EachKindOfBuildingIsBoostedForLessOnSomeDays) {
    const auto eventsOf = [](const Village& village) {
        const auto& open = village.activeOpenState;
        std::vector<int> ids;
        // The map is ordered by id, so everything from firstBoostActivity to its end is read as a
        // boost event.
        for (auto event = open.lower_bound(firstBoostActivity); event != open.end(); ++event)
            ids.push_back(event->first);
        return ids;
    };
    std::set<int> seen;
    for (int day = 0; day < 15; ++day) {
        leap(secondsADay);
        const std::vector<int> today = eventsOf(player);
        EXPECT_EQ(today, eventsOf(client.account().village));
        seen.insert(today.begin(), today.end());
    }
    // The set keeps each id once, however often it comes back during the 15 days: five different
    // events must have turned up, and both sides must have agreed on each day's list.
    EXPECT_EQ(seen.size(), 5u);
}

TEST_F(RewardsFlow, AnAchievementStandsOnTopUntilAllItsReachedLevelsAreClaimed) {
    // Sixty at once reach three levels, which must then be claimed one by one.
    count(client.account(), MissionType::Vassal, 0, 60);
    client.pass(1);
    for (const int waiting : {3, 2, 1}) {
        EXPECT_EQ(getUntakeAchieveAwardNum(player), waiting);
        // Levels are claimed from the lowest up: with 3 waiting the id ends in 4 - 3 = 1, with 1
        // waiting it ends in 3.
        EXPECT_EQ(getInfo(sortedAchievements(player).front())->id, VassalsWon * 10 + 4 - waiting);
        sendTakeAchieveAward(player, VassalsWon);
        client.exchange();
    }
    EXPECT_TRUE(isComplete(sortedAchievements(player).back()));
    expectSame(player, client.account().village);
}

TEST_F(RewardsFlow, ASpinTakesTheFreeTurnThenTicketsThenGemsAndARefusedOneNothing) {
    server.developer = true;
    command("give 10100 10");
    client.link->refusing = true;
    for (const int times : {1, 10}) {
        EXPECT_FALSE(goLottery(player, times));
        // Ten tickets and the free turn make 11. The spins are taken off as soon as they are asked
        // for, leaving 10 after a single spin and 1 after ten, and the refusal puts them back.
        EXPECT_EQ(spinsWithoutGems(player), 11 - times);
        client.exchange();
        EXPECT_EQ(spinsWithoutGems(player), 11);
    }
    EXPECT_EQ(failedSpins, 2);

    client.link->refusing = false;
    // The first granted spin uses the free turn and leaves the ten tickets, the second uses a
    // ticket and leaves nine.
    for (const int left : {10, 9}) {
        EXPECT_FALSE(goLottery(player, 1));
        client.exchange();
        EXPECT_EQ(spinsWithoutGems(player), left);
    }
    EXPECT_EQ(spinPrice(player, 10).amount, 100);
    // Nine tickets don't cover ten spins, so gems are asked for. With 99 left the player is one
    // short of the price of 100: goLottery answers at once, and no further failed spin is told.
    client.take({GEM, player.gem - 99});
    EXPECT_EQ(goLottery(player, 10).what, Missing::Gems);
    EXPECT_EQ(failedSpins, 2);
    expectSame(player, client.account().village);
}

TEST_F(RewardsFlow, WhatIsToldOfAGainIsWhatTheStoragesHaveTaken) {
    std::vector<std::string> told;
    const auto hearing = player.events.connect([&](const Event& event) {
        on<Gained>(event, [&](const Gained& gained) {
            for (const auto [item, count] : gained.goods) told.push_back(fmt::format("{} {}", item, count));
        });
        on<GiftOpened>(event, [&](const GiftOpened& gift) { told.push_back(fmt::format("{}", gift.goods.size())); });
        on<Spilled>(event, [&](const Spilled& spilled) { told.push_back(wordsOfLoss(spilled.lost)); });
    });
    player.requests.request(c2s_fetch_mailbox{});
    client.exchange();
    // What is told must not depend on how the link orders its news, so the whole scene runs under
    // both settings.
    for (const bool totalsFirst : {false, true}) {
        SCOPED_TRACE(totalsFirst);
        client.link->namesTotalsFirst = totalsFirst;
        told.clear();
        client.give({GOLD, roomIn(player)[0]});
        // The storages were just filled, so there is now room for exactly 600 gold.
        client.take({GOLD, 600});
        for (int gift = 0; gift < 3; ++gift)
            server.work([&] { server::sendSystemMail(server, player.pId, "礼", "", {{GOLD, 500}, {GEM, 1}}); });
        client.exchange();
        // Walks over a copy, since claiming may change the mailbox's own list and invalidate the
        // loop's iterators.
        for (const p_mail& mail : std::vector(player.of<Mailbox>().mails))
            if (mail.title == "礼") claimAttachments(player, mail.id);
        client.exchange();
        // Room for 600 takes the first gift's 500 gold whole, 100 of the second and none of the
        // third, while each gift's single gem arrives. The match is exact, so a line from
        // GiftOpened or Spilled would fail it.
        EXPECT_THAT(told, ElementsAre("1 500", "4 1", "1 100", "4 1", "4 1")) << "all three were on their way at once";
        EXPECT_TRUE(isPurseFull(player, GOLD));
    }
    // Gold is still full from the loop, so both amounts are lost and are told as one sum, 30 + 10
    // = 40. Experience needs no storage and comes through whole.
    const auto lost = takeIn(roomWhenAsked(player), std::vector<p_goods>{{GOLD, 30}, {GOLD, 10}, {experienceItem, 5}});
    EXPECT_EQ(lost.came, (std::vector<p_goods>{{experienceItem, 5}}));
    EXPECT_EQ(wordsOfLoss(lost.lost), "资源已满，损失了40黑铁");
}

TEST_F(RewardsFlow, AnUnansweredSpinEndsAndItsLateAnswerStillCosts) {
    EXPECT_FALSE(goLottery(player, 1));
    // The request times out on the client while its answer is still due; nothing has been
    // exchanged yet.
    client.timers.step(Requests::timeLimit + 1);
    EXPECT_EQ(failedSpins, 1);
    EXPECT_NE(spinPrice(player, 1).kind, SpinPrice::Free) << "only a refusal gives the free turn back";
    // Another spin has to wait, because the first may still be granted. Its late answer then
    // settles that the free turn is gone.
    EXPECT_EQ(goLottery(player, 1).what, Missing::Unanswered);
    client.exchange();
    EXPECT_EQ(spinPrice(player, 1).kind, SpinPrice::Gems);
}

TEST_F(RewardsFlow, TheTickerNamesAPrizeOnceTheWheelRests) {
    std::vector<std::string> winners;
    const auto hearing = player.events.connect([&](const Event& event) {
        on<Broadcast>(event, [&](const Broadcast& news) { winners.push_back(news.params.at(0)); });
    });
    EXPECT_FALSE(goLottery(player, 1));
    // News of the player's own prize is held back while the wheel turns, so as not to give the
    // result away; another player's name is told at once.
    for (const std::string& winner : {player.name, std::string("阿青")})
        hearBroadcast(player, {.type = 2, .params = {winner, "4", "9"}});
    EXPECT_THAT(winners, ElementsAre("阿青"));
    wheelRests(player);
    hearBroadcast(player, {.type = 2, .params = {player.name, "4", "9"}});
    // The second name is the one held back until wheelRests(), the third was heard after it and
    // told directly.
    EXPECT_THAT(winners, ElementsAre("阿青", player.name, player.name));
}

TEST_F(RewardsFlow, TheWheelsLogKeepsTheLastWinsOfOthers) {
    for (int count = 1; count <= 75; ++count)
        hearBroadcast(player, {.type = 2, .params = {"阿青", "4", std::to_string(count)}});
    // None of these may enter the log: the player's own win, a prize that is not a number, and
    // news without parameters. Each would be newer than the 75th win and would show up at the
    // front.
    for (const std::vector<std::string>& params :
         {std::vector<std::string>{player.name, "4", "1"}, {"阿青", "x", "1"}, {}})
        hearBroadcast(player, {.type = 2, .params = params});
    const auto& wins = player.of<Wheel>().dial_all_list;
    EXPECT_EQ(wins.front().count, 75);
    // The newest win comes first. With 75 at the front and 6 at the back, 70 wins are kept and the
    // first five have dropped out.
    EXPECT_EQ(wins.back().count, 6);
}

TEST(WheelRun, GoesItsRoundsAndOnUntilItKnowsWhereToStop) {
    struct Case {
        int slot, knownAtTick, overAtTick;
    };
    // The first and last cases stop at the same slot: known from the start, the run is over at
    // tick 83; known only at tick 100, it goes on turning and ends at 131.
    for (const auto [slot, knownAtTick, overAtTick] : {Case{16, 0, 83}, {1, 0, 86}, {15, 0, 128}, {16, 100, 131}}) {
        WheelRun run;
        int ticks = 0;
        // The limit of 1000 ticks turns a run that never stops into a failed check instead of an
        // endless loop.
        for (; !run.isOver() && ticks < 1000; ++ticks) {
            if (ticks == knownAtTick) run.stopAt(slot);
            run.tick();
        }
        EXPECT_EQ(run.slot(), slot);
        EXPECT_EQ(ticks, overAtTick);
    }
}

TEST(MissionWindow, EveryTaskLeadsToItsPlace) {
    GameTour tour({.account = PreparedAccount{.townHall = 4, .heroes = true}});
    ASSERT_TRUE(tour.play.logIn());
    tour.play.pass(3);
    WindowRegistry& windows = *tour.game().g_UIMgr;
    // Maps a task's func to the page it must open. A func that is missing here must leave no page
    // on top, and func 0 means that the task has no go button.
    const std::map<int, std::string_view> places{
        {3, "message_ui"}, {4, "barrack_ui"}, {6, "ui_HeroDevelop"}, {7, "ui_Equip"}, {8, "wheel_ui"}};
    int line = 0;
    for (const p_task& task : sortedDailyTasks(*tour.game().MyPlayer)) {
        const int func = g_CSVHashConfig.dailyTask.find(task.id)->func;
        windows.closeAll();
        ASSERT_TRUE(shownWidget(tour.client->stage, "Button_92")->press());
        // List entries count from 1 in the order of sortedDailyTasks. The number has to rise for
        // each task, also for those skipped below, or later tasks would be checked against the
        // wrong button.
        Widget* go = shownWidget(tour.client->stage, fmt::format("ListView_Daily[{}]/btn_take", ++line));
        ASSERT_EQ(go != nullptr, func != 0) << task.id;
        if (!go) continue;
        go->press();
        const auto place = places.find(func);
        EXPECT_EQ(windows.topPage(), place != places.end() ? place->second : "") << task.id;
    }
}
