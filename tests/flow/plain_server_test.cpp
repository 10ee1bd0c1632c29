// The game on a server that sends and answers only what every server does.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "common/level_row.h"
#include "core/log.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "guild/clan_rules.h"
#include "guild/war/war_messages.h"
#include "net/requests.h"
#include "player/building/building_requests.h"
#include "support/plain_server.h"
#include "support/played_game.h"

namespace {

class OnAPlainServer : public testing::TestWithParam<PlainServer::Manner>, protected PlayedGame {
protected:
    OnAPlainServer() : PlayedGame({.account = PreparedAccount{.townHall = 5, .then = leaveWork}}) {
        tour.play.line = [](auto link) { return std::make_unique<PlainServer>(std::move(link), GetParam()); };
    }
    void TearDown() override {
        EXPECT_EQ(log.count("The server refused"), refusals) << testing::PrintToString(log.lines());
    }

    // Two walls less than there may be, and cannons that can rise.
    static void leaveWork(server::Account& account) {
        BuildList& buildings = account.village.buildModel.buildList;
        for (int gaps = 0; gaps < 2; ++gaps) buildings.erase(account.village.buildModel.firstOf(WALL)->serverId);
        for (auto& [id, record] : buildings)
            if (record.bId == CANNON) record.lev = 1;
    }
    void does(Missing missing) {
        EXPECT_FALSE(missing) << missing.what;
        tour.play.pass(0.5);
    }

    int refusals = 0;  // that the player is to be told of
    LogCapture log;
};

// "come back" checks that client and server agree.
TEST_P(OnAPlainServer, ANewPlayerLearnsAndRaidsAndBuildsForDays) {
    play("new player\nlog in");
    int comparisons = 0;
    const auto listening =
        tour.game().net->sent.connect([&](std::string_view key) { comparisons += key == "heart_beat"; });
    bool guideLetGo = false;
    const auto watching =
        tour.game().timers.eachFrame([&](double) { guideLetGo |= tour.game().g_GuideLine->isSuspended(); });
    play("follow the guide\nwait 0.5\ntype 青石谷\ntap Button_Confirm\nfollow the guide\nwait 6\ndo the chores");
    EXPECT_LE(comparisons, 1) << "it has asked a second time for what this server doesn't know";
    EXPECT_FALSE(guideLetGo) << "though the player was refused nothing";
    play("go on an expedition\ncome back at 20\nraid\ndo the chores");
    play("come back at 8\nsweep\ngo on an expedition\ndo the chores\ncome back at 20\nraid\ndo the chores");
    play("come back at 8");
}

TEST_P(OnAPlainServer, WhatWasJustOrderedCanBeOrderedOtherwise) {
    play("log in\njoin clan 1\nwait 11");
    const BuildRecord& cannon = *player().buildModel.firstOf(CANNON);
    for (const auto end : {cancelBuildUpgrade, completedBuild}) {
        does(upgradeBuild(player(), cannon.serverId));
        tour.play.pass(cannon.upgradeTime / 2);
        does(end(player(), cannon.serverId));
        const int level = cannon.lev;
        does(upgradeBuild(player(), cannon.serverId));
        tour.play.pass(cannon.upgradeTime + 2);
        EXPECT_EQ(cannon.lev, level + 1);
    }

    const int wall = player().buildModel.nextBuildServerId;
    const BuildRow& row = *g_CSVHashConfig.build.find(levelRow(WALL, 1));
    for (int cell = 1; player().buildModel.nextBuildServerId < wall + 2; ++cell)
        if (fits(player().buildModel.buildList, row, cell)) {
            EXPECT_FALSE(pushNewBuild(player(), WALL, cell));
        }
    tour.play.pass(0.5);
    for (const int id : {wall, wall + 1}) does(upgradeBuild(player(), id));

    for (const bool start : {true, false}) request_clan_war_search_operate(player(), start);
    tour.play.pass(0.5);
    EXPECT_FALSE(player().requests.mustWait(c2s_clan_deal{.operation = DEAL_SEARCH_WAR}));
}

TEST_P(OnAPlainServer, ARefusalMeansTheRequestThatWasJustMade) {
    play("log in\nwait 3");
    const int cannon = player().buildModel.firstOf(CANNON)->serverId;
    upgradeBuild(player(), cannon);
    cancelBuildUpgrade(player(), cannon);  // two changes at once make the client compare
    tour.play.pass(3);
    Village& theirs = tour.play.accountOf(*tour.client).village;
    for (const int resource : {GOLD, WATER}) costResourse(theirs, {resource, held(theirs, resource)});
    EXPECT_FALSE(upgradeBuild(player(), cannon));
    tour.play.pass(1);
    refusals = 1;
    EXPECT_FALSE(player().buildModel.find(cannon)->isUpgrading()) << "the server has refused it";
}

INSTANTIATE_TEST_SUITE_P(Manners, OnAPlainServer,
                         testing::Values(PlainServer::Manner::Ignores, PlainServer::Manner::Refuses),
                         [](const auto& info) {
                             return info.param == PlainServer::Manner::Ignores ? "ThatIgnores" : "ThatRefuses";
                         });

}  // namespace
