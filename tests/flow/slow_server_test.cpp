#include <gtest/gtest.h>

#include <functional>

#include "common/level_row.h"
#include "core/log.h"
#include "core/scratch_folder.h"
#include "player/army/army_camps.h"
#include "player/army/army_requests.h"
#include "player/building/building_requests.h"
#include "support/played_account.h"

// Requests wait on their way while time passes, and some are refused. With and without empty answers, client and server
// must end alike.
class SlowServer : public testing::TestWithParam<bool> {
protected:
    void SetUp() override {
        client.logIn();
        client.link->dropsEmptyAnswers = GetParam();
        for (Village* village : client.villages()) {
            for (auto& [id, record] : village->buildModel.buildList)
                if (record.bId == TOWN_HALL) record.lev = 8;
            initTech(village->labMgr, {{5000, 1}});
        }
        for (const int type : {GOLD_STORAGE, WATER_STORAGE}) add(type, 9);
        for (int i = 0; i < 2; ++i) add(BUILDER_HUT, 1);
        for (const int resource : {GOLD, WATER, GEM}) client.give({resource, 100'000});
    }
    int freeCell(int type) const {
        int cell = 1;
        while (!fits(player.buildModel.buildList, *g_CSVHashConfig.build.find(levelRow(type, 1)), cell)) ++cell;
        return cell;
    }
    int add(int type, int level) { return client.add({.bId = type, .pos = freeCell(type), .lev = level}); }
    BuildRecord& building(int id) { return player.buildModel.buildList.at(id); }
    Missing move(int id) {
        const MapPoint to = getMapPointByNum(freeCell(building(id).bId));
        return moveBuilds(player, std::vector<p_building_pos>{{id, to.x, to.y}});
    }

    void does(Missing missing) { EXPECT_FALSE(missing) << missing.what; }
    void refused(const std::function<Missing()>& deed) {
        client.link->refusing = true;
        does(deed());
        client.link->refusing = false;
    }
    void stall() { client.link->stalled = true; }
    void arrive() {
        client.link->stalled = false;
        for (int i = 0; i < 2; ++i) client.exchange();
    }
    // Refunds are spread over the storages in their own way: only the totals must agree.
    void expectSame() {
        const Village& theirs = client.account().village;
        ASSERT_EQ(getAllResourse(player.buildModel.buildList), getAllResourse(theirs.buildModel.buildList));
        for (auto& [id, record] : player.buildModel.buildList)
            if (record.bId == TOWN_HALL || resourceOfStorage(record.bId)) record = theirs.buildModel.buildList.at(id);
        ::expectSame(player, theirs);
    }
    void sync() {
        const Village& theirs = client.account().village;
        s2c_role_train_sync sync{.troop = theirs.armyCampMgr.troopList};
        const auto tell = [&](int id, const ProductionQueue& queue) {
            sync.train.push_back({id, queue.startTime / 1000, queue.entries});
        };
        for (const auto& [id, barrack] : theirs.barrackMgr.barrackList) tell(id, barrack.troopQueue);
        tell(spellFactoryOf(theirs)->serverId, theirs.spellFactory.spellCreatingList);
        lastSync = encode(message{.type = "role_train_sync", .data = encode(sync)});
    }
    void syncArrives() { client.net.ReceiveMsg(lastSync); }

    LogCapture log;
    ScratchFolder scratch;
    ManualClock clock;
    server::GameServer server{clock, Random(1), scratch.path};
    PlayedAccount client{server, clock};
    Player& player = client.player;
    std::string lastSync;
};
INSTANTIATE_TEST_SUITE_P(WithAndWithoutEmptyAnswers, SlowServer, testing::Bool());

TEST_P(SlowServer, ABuildingStaysHoweverLateItIsConfirmed) {
    const int mine = player.buildModel.nextBuildServerId;
    stall();
    does(pushNewBuild(player, GOLD_MINE, freeCell(GOLD_MINE)));
    client.pass(40);
    ASSERT_TRUE(player.buildModel.find(mine));
    arrive();
    client.pass(30);
    EXPECT_EQ(building(mine).lev, 1);
    expectSame();
}

TEST_P(SlowServer, AJobThatEndedWhileItsEndWasRefusedIsOver) {
    for (const auto end : {completedBuild, cancelBuildUpgrade}) {
        const int cannon = add(CANNON, 1);
        does(upgradeBuild(player, cannon));
        client.pass(building(cannon).upgradeTime - 1);
        stall();
        does(end(player, cannon));
        client.pass(3);
        arrive();
        EXPECT_EQ(building(cannon).lev, 2);
        expectSame();
    }
}

TEST_P(SlowServer, SeveralDeedsToOneBuildingAreTakenBackEachForItself) {
    const int wall = add(WALL, 1), cannon = add(CANNON, 1), mine = add(GOLD_MINE, 5);
    using Deed = std::function<Missing()>;
    const Deed raiseWall = [&] { return upgradeBuild(player, wall, GOLD); }, shift = [&] { return move(cannon); };
    const Deed upgrade = [&] { return upgradeBuild(player, cannon); };
    const Deed finish = [&] { return completedBuild(player, cannon); };
    const Deed cancel = [&] { return cancelBuildUpgrade(player, cannon); };
    const Deed boost = [&] { return accelerate(player, mine); }, growMine = [&] { return upgradeBuild(player, mine); };
    struct Step {
        const Deed& deed;
        bool refused = true;
    };
    const std::vector<std::vector<Step>> cases{{{raiseWall}, {raiseWall}},   {{shift}, {shift}},
                                               {{shift}, {shift, false}},    {{shift, false}, {shift}},
                                               {{upgrade}, {finish}},        {{upgrade}, {cancel}},
                                               {{boost, false}, {growMine}}, {{upgrade, false}, {cancel}, {upgrade}}};
    for (const auto& steps : cases) {
        SCOPED_TRACE(&steps - cases.data());
        stall();
        for (const auto& [deed, isRefused] : steps) {
            client.link->refusing = isRefused;
            does(deed());
        }
        client.link->refusing = false;
        arrive();
        client.pass(2);
        expectSame();
    }
}

TEST_P(SlowServer, ARefusedBuildingLeavesNoGhost) {
    const int first = player.buildModel.nextBuildServerId;
    stall();
    refused([&] { return pushNewBuild(player, GOLD_MINE, freeCell(GOLD_MINE)); });
    does(move(first));
    does(cancelBuildUpgrade(player, first));
    does(pushNewBuild(player, WATER_COLLECTOR, freeCell(WATER_COLLECTOR)));
    EXPECT_EQ(move(first + 1).what, Missing::Busy) << "nobody knows yet which index it has on the server";
    arrive();
    EXPECT_EQ(building(first).bId, WATER_COLLECTOR);
    expectSame();
    does(move(first));
}

TEST_P(SlowServer, RefusedLayoutCommandsAreTakenBack) {
    const int hall = player.buildModel.firstOf(TOWN_HALL)->serverId;
    const MapPoint away = getMapPointByNum(freeCell(TOWN_HALL));
    send_get_data(player);
    client.exchange();
    const Build_Edit_Model before = player.buildEditModel;
    stall();
    refused([&] { return send_copy_map(player, 1, 2); });
    refused([&] { return send_save_edit(player, {.layout_index = 2, .pos = {{hall, away.x, away.y}}}); });
    refused([&] { return send_active(player, 2); });
    arrive();
    EXPECT_EQ(player.buildEditModel.activeVillage, 1);
    EXPECT_EQ(player.buildEditModel.formationList, before.formationList);
    expectSame();

    player.buildEditModel.formationList[1][hall] = {hall, away.x, away.y};  // as a server may have saved it
    does(send_copy_map(player, 1, 4));
    does(send_active(player, 4));
    EXPECT_NE(getMapPointByNum(building(hall).pos), away) << "clan-war layouts move no building";
}

TEST_P(SlowServer, ASecondTapOnFinishPaysNothingMore) {
    add(SPELL_FACTORY, 3);
    does(addCreateSpell(player, 5000));
    client.exchange();
    stall();
    does(quickCompletedSpells(player));
    does(quickCompletedSpells(player));
    arrive();
    EXPECT_TRUE(client.refusals.empty());

    does(addCreateSpell(player, 5000));
    does(quickCompletedSpells(player));
    arrive();
    EXPECT_EQ(player.spellFactory.spellCompletedList.at(0).num, 2);
    expectSame();
}

TEST_P(SlowServer, ASyncLosesNoSpellAndDoublesNone) {
    add(SPELL_FACTORY, 3);
    const int seconds = getSpellConfigInfo(player.labMgr, 5000)->cost_sec;
    int brewed = 0;
    for (const bool serverFirst : {true, false}) {
        does(addCreateSpell(player, 5000));
        client.pass(seconds - 1);
        if (!serverFirst) sync();
        clock.advance(1);
        server.step();
        if (serverFirst)
            sync();
        else
            playerTick(player);
        syncArrives();
        client.pass(2);
        EXPECT_EQ(numOf(player.spellFactory.spellCompletedList, 5000), ++brewed) << serverFirst;
    }
}

TEST_P(SlowServer, ASyncCountsWhileRequestsAreOnTheirWay) {
    add(SPELL_FACTORY, 3);
    const int barracks = player.buildModel.firstOf(BARRACK)->serverId;
    does(trainSoldiers(player, barracks, 1, 3));
    client.exchange();
    addTroops(client.account().village.armyCampMgr.troopList, 1, 4, 1);  // only the sync tells of these
    const int soldiers = numOf(client.account().village.armyCampMgr.troopList, 1);
    stall();
    does(cancelTraining(player, barracks, 1, 1));
    refused([&] { return cancelTraining(player, barracks, 1, 2); });
    does(addCreateSpell(player, 5000));
    sync();
    syncArrives();
    EXPECT_EQ(numOf(player.armyCampMgr.troopList, 1), soldiers);
    EXPECT_TRUE(player.barrackMgr.getBarrack(barracks)->troopQueue.entries.empty());
    EXPECT_EQ(player.spellFactory.spellCreatingList.numOf(5000), 1);
    arrive();
    EXPECT_EQ(player.barrackMgr.getBarrack(barracks)->troopQueue.numOf(1), 2);
    EXPECT_EQ(player.spellFactory.spellCreatingList.numOf(5000), 1);
}
