/*
 * Plays deeds over a link that can stall, refuse and drop empty answers, and checks that the
 * client's guesses end in the same village as the server's. A test usually calls stall(), performs
 * deeds that the client applies at once, lets time pass, then calls arrive() and expectSame().
 * does() checks that the client allowed a deed, while refused() has the server turn it down.
 * sync() and syncArrives() take a snapshot of the server's training and deliver it later, so that
 * it can cross with requests and with time. Each test runs twice, once for each value of the
 * parameter.
 */
#include <gtest/gtest.h>

#include <array>
#include <functional>

#include "common/level_row.h"
#include "core/log.h"
#include "core/scratch_folder.h"
#include "player/army/army_camps.h"
#include "player/army/army_requests.h"
#include "player/building/building_requests.h"
#include "player/building/layouts.h"
#include "support/played_account.h"

// Requests wait on their way while time passes, and some are refused. With and without empty answers, client and server
// must end alike.
class SlowServer : public testing::TestWithParam<bool> {
protected:
    void SetUp() override {
        client.logIn();
        client.link->dropsEmptyAnswers = GetParam();
        // Level 8 is written into both villages directly, to lift the limits that a low town hall
        // sets on the buildings added below.
        for (Village* village : client.villages()) {
            for (auto& [id, record] : village->buildModel.buildList)
                if (record.bId == TOWN_HALL) record.lev = 8;
            initTech(village->labMgr, {{5000, 1}});
        }
        // The storages must stand before the resources are given, as there would be no room for
        // such amounts otherwise.
        for (const int type : {GOLD_STORAGE, WATER_STORAGE}) add(type, 9);
        for (int i = 0; i < 2; ++i) add(BUILDER_HUT, 1);
        for (const int resource : {GOLD, WATER, GEM}) client.give({resource, 100'000});
    }
    // Takes the first cell, counting from 1, where the type fits among the player's present
    // buildings. The village must have such a cell. As the answer depends on what stands there
    // now, a building that has moved gets another cell the next time.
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

    // A Missing that is true names what stopped the deed on the client. Passing here says nothing
    // about the server's answer.
    void does(Missing missing) { EXPECT_FALSE(missing) << missing.what; }
    void refused(const std::function<Missing()>& deed) {
        // The flag is on only while the deed is sent and marks just that request, even when a
        // stalled link delivers it much later. Requests sent afterwards are not refused.
        client.link->refusing = true;
        does(deed());
        client.link->refusing = false;
    }
    void stall() { client.link->stalled = true; }
    void arrive() {
        client.link->stalled = false;
        // The first exchange delivers what has waited, the second leaves a turn for whatever the
        // client sends in response.
        for (int i = 0; i < 2; ++i) client.exchange();
    }
    // Client and server may spread a refund differently over the storages, so only the totals must agree. The server
    // tells whole units of what mines hold, so one side may be a unit ahead.
    void expectSame() {
        const Village& theirs = client.account().village;
        ASSERT_EQ(getAllResourse(player.buildModel.buildList), getAllResourse(theirs.buildModel.buildList));
        for (auto& [id, record] : player.buildModel.buildList) {
            const BuildRecord& other = theirs.buildModel.buildList.at(id);
            // Once the totals agree, the server's records replace the player's for these types, so
            // the full comparison at the end doesn't trip over the spread. This writes into the
            // player's village: what follows in a test starts from levelled storages.
            if (record.bId == TOWN_HALL || resourceOfStorage(record.bId)) record = other;
            if (const int resource = resourceOfProducer(record.bId)) {
                EXPECT_NEAR(record.stock(resource), other.stock(resource), 1) << record.bId;
                record.stock(resource) = other.stock(resource);
            }
        }
        ::expectSame(player, theirs);
    }
    // Only records the server's present state as an encoded message; the client sees nothing
    // before syncArrives(). Time or deeds in between make the snapshot stale on purpose.
    void sync() {
        const Village& theirs = client.account().village;
        s2c_role_train_sync sync{.troop = theirs.armyCampMgr.troopList};
        const auto tell = [&](int id, const ProductionQueue& queue) {
            // The queue counts its start in milliseconds, the message in seconds.
            sync.train.push_back({id, queue.startTime / 1000, queue.entries});
        };
        for (const auto& [id, barrack] : theirs.barrackMgr.barrackList) tell(id, barrack.troopQueue);
        // The factory is dereferenced, so a test must add a SPELL_FACTORY before it calls sync().
        tell(spellFactoryOf(theirs)->serverId, theirs.spellFactory.spellCreatingList);
        lastSync = encode(message{.type = "role_train_sync", .data = encode(sync)});
    }
    // Handed straight to the client's network side, so it gets through while the link is stalled.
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
    // The id that the next building will get; it has to be read before the build starts.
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
        // One second of the job is left when its end is asked for, and three more pass on the
        // stalled line. The server has completed the job before the request gets there, so even a
        // cancel must end with level 2.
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
    add(SPELL_FACTORY, 3);
    for (Village* village : client.villages()) addTroops(village->spellFactory.spellCompletedList, 5000, 1, 1);
    using Deed = std::function<Missing()>;
    const Deed raiseWall = [&] { return upgradeBuild(player, wall, GOLD); }, shift = [&] { return move(cannon); };
    const Deed upgrade = [&] { return upgradeBuild(player, cannon); };
    const Deed finish = [&] { return completedBuild(player, cannon); };
    const Deed cancel = [&] { return cancelBuildUpgrade(player, cannon); };
    const Deed boost = [&] { return accelerate(player, mine); }, growMine = [&] { return upgradeBuild(player, mine); };
    const Deed brew = [&] { return addCreateSpell(player, 5000, 1); };
    const Deed pourAway = [&] { return removeCreateSpell(player, 5000, 1); };
    struct Step {
        // Refers to one of the deeds named above, which outlive the table; a temporary in its
        // place would dangle.
        const Deed& deed;
        bool refused = true;
    };
    // Every case is a row of deeds that wait on the line together. In {{shift}, {shift, false}}
    // the first move is refused and the second accepted, so undoing the first must not pull the
    // cannon back from its second place. In the case with three steps only the first upgrade
    // counts, so the cannon must still be under construction.
    const std::vector<std::vector<Step>> cases{{{raiseWall}, {raiseWall}},   {{shift}, {shift}},
                                               {{shift}, {shift, false}},    {{shift, false}, {shift}},
                                               {{upgrade}, {finish}},        {{upgrade}, {cancel}},
                                               {{boost, false}, {growMine}}, {{upgrade, false}, {cancel}, {upgrade}},
                                               {{brew}, {pourAway}}};
    // The village is not reset between cases, so each one starts from what the last has left
    // behind.
    for (const auto& steps : cases) {
        SCOPED_TRACE(&steps - cases.data());
        stall();
        for (const auto& [deed, isRefused] : steps) {
            // Set anew before each deed, so that accepted and refused requests can wait side by
            // side.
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
    // The client numbers the collector first + 1, after the mine. The server never builds the mine
    // and gives the collector the number first, so the client has to renumber it when the answers
    // arrive.
    does(pushNewBuild(player, WATER_COLLECTOR, freeCell(WATER_COLLECTOR)));
    EXPECT_EQ(move(first + 1).what, Missing::Unanswered) << "nobody knows yet which index it has on the server";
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
    // A copy, not a reference: it has to keep the layouts as they were before the three commands.
    const Build_Edit_Model before = player.of<Build_Edit_Model>();
    stall();
    // The commands build on each other: layout 1 is copied to 2, then 2 is edited and made active.
    // When all three are refused, layout 1 must be active again and no trace of the edit may
    // remain.
    refused([&] { return send_copy_map(player, 1, 2); });
    refused([&] { return send_save_edit(player, {.layout_index = 2, .pos = {{hall, away.x, away.y}}}); });
    refused([&] { return send_active(player, 2); });
    arrive();
    EXPECT_EQ(player.of<Build_Edit_Model>().activeVillage, 1);
    EXPECT_EQ(player.of<Build_Edit_Model>().formationList, before.formationList);
    expectSame();

    // A server may have saved a layout that disagrees with the village.
    player.of<Build_Edit_Model>().formationList[1][hall] = {hall, away.x, away.y};
    // Layout 4 takes over the hall's other place from layout 1, so the check below would notice if
    // activating it moved buildings.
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
    // While the finish is unanswered, another finish, a new order and a removal must all wait.
    // That no refusal comes back shows that none of them reached the server to be turned down.
    for (const Missing missing :
         {quickCompletedSpells(player), addCreateSpell(player, 5000), removeCreateSpell(player, 5000)})
        EXPECT_EQ(missing.what, Missing::Unanswered);
    arrive();
    EXPECT_TRUE(client.refusals.empty());

    does(addCreateSpell(player, 5000));
    EXPECT_EQ(quickCompletedSpells(player).what, Missing::Unanswered) << "it would pay for what isn't queued yet";
    client.exchange();
    does(quickCompletedSpells(player));
    arrive();
    // One spell from each of the two rounds; at(0) would throw if none had been finished.
    EXPECT_EQ(player.spellFactory.spellCompletedList.at(0).num, 2);
    expectSame();
}

TEST_P(SlowServer, AJobWhoseStartHangsOnTheLineIsFinishedForItsWholePrice) {
    // These are initialized from left to right, so mortar is read after both add() calls. Read
    // earlier, it would be the id of one of the added buildings.
    const int cannon = add(CANNON, 5), rock = add(908, 1), mortar = player.buildModel.nextBuildServerId;
    const std::map<int, std::function<Missing()>> starts{
        {cannon, [&] { return upgradeBuild(player, cannon); }},
        {rock, [&] { return removeBuild(player, rock); }},
        {mortar, [&] { return pushNewBuild(player, MORTAR, freeCell(MORTAR)); }}};
    for (const auto& [job, start] : starts) {
        stall();
        does(start());
        SCOPED_TRACE(building(job).bId);
        // For the server a job begins only when its request arrives, so these 200 seconds shorten
        // nothing. A client that priced the finish by its own elapsed time would pay less than the
        // server takes.
        client.pass(200);
        does(completedBuild(player, job));
        arrive();
        EXPECT_TRUE(client.refusals.empty());
        expectSame();
    }
}

TEST_P(SlowServer, ASleepOfAnyLengthEndsWithTheSameVillage) {
    const int factory = add(SPELL_FACTORY, 3), mine = add(GOLD_MINE, 4), boosted = add(WATER_COLLECTOR, 8);
    const int barracks = player.buildModel.firstOf(BARRACK)->serverId, second = add(BARRACK, 1);
    for (int i = 0; i < 3; ++i) add(ARMY_CAMP, 6);
    add(LABORATORY, 1);
    // Kept through all rounds to check that the record stays at the same address, whatever syncs
    // and answers do to the list.
    const BuildRecord* const held = player.buildModel.find(mine);
    for (const bool clientAlone : {true, false})
        for (const int seconds : {3, 70, 1800, 90'000}) {
            SCOPED_TRACE(testing::Message() << seconds << " s, " << (clientAlone ? "client alone" : "both"));
            for (const int resource : {GOLD, WATER}) client.give({resource, 100'000});
            // Each round starts alike on both sides: no training, no spells, no boosts, and the
            // mine back at level 4 with nothing in it.
            for (Village* village : client.villages()) {
                for (auto& [id, barrack] : village->barrackMgr.barrackList) barrack.troopQueue = {};
                village->spellFactory.spellCreatingList = {};
                village->armyCampMgr.troopList.clear();
                village->spellFactory.spellCompletedList.clear();
                village->buildModel.find(mine)->lev = 4;
                village->buildModel.find(mine)->gold = village->buildModel.find(boosted)->water = 0;
                village->accelerateTimerList.clear();
            }
            does(upgradeBuild(player, mine));
            does(trainSoldiers(player, barracks, 1, 20));
            does(trainSoldiers(player, second, 1, 20));
            does(addCreateSpell(player, 5000, 3));
            does(accelerate(player, factory));
            does(accelerate(player, boosted));
            client.pass(2);
            // With clientAlone the server keeps working in steps of at most 10 seconds while the
            // client sleeps: 70 seconds make seven steps, 3 seconds a single one of 3. Otherwise
            // the clock jumps once and both sides have to catch up.
            for (int left = seconds; left > 0 && clientAlone; left -= 10) {
                clock.advance(std::min(left, 10));
                server.step();
            }
            if (!clientAlone) clock.advance(seconds);
            client.pass(3);
            expectSame();
            EXPECT_EQ(player.buildModel.find(mine), held) << "windows may hold on to a building's record";
            // Waits out a whole upgrade, so that the mine's job is over at the second comparison
            // too, even after the shortest sleep.
            client.pass(building(mine).upgradeTime + 2);
            expectSame();
        }
}

TEST_P(SlowServer, DeedsThatCrossEachOtherLeaveBothSidesAlike) {
    const int mine = add(GOLD_MINE, 5), cannon = add(CANNON, 1),
              barracks = player.buildModel.firstOf(BARRACK)->serverId;
    const auto fillStorages = [&] {
        const int room = getAllRam(player.buildModel.buildList)[0] - player.gold;
        // Sent as a bare request past the shop's own checks, with the room as the client sees it
        // at this moment.
        player.requests.request(c2s_shop_resource{.type = GOLD, .param = room});
    };
    // The map runs its cases in the order of their names, not as written here: the job comes
    // first, then the mine, then the barracks.
    const std::map<std::string, std::function<void()>> cases{
        {"a mine is collected while a purchase fills the storages",
         [&] {
             // Both mines hold 400 gold, but by the time the collecting reaches the server, the
             // purchase ahead of it has filled the storages.
             for (Village* village : client.villages()) village->buildModel.find(mine)->gold = 400;
             fillStorages();
             does(gatherResourse(player, mine));
         }},
        {"the barracks is upgraded while troops are asked for",
         [&] {
             does(trainSoldiers(player, barracks, 1, 2));
             does(upgradeBuild(player, barracks));
         }},
        {"a job is finished just as it ends, and the next one begins", [&] {
             // The loop has already stalled the link. It is opened again so that the first upgrade
             // gets through, and stalled once more just before the end of the job.
             client.link->stalled = false;
             does(upgradeBuild(player, cannon));
             client.pass(building(cannon).upgradeTime - 1);
             stall();
             does(completedBuild(player, cannon));
             client.pass(3);
             does(upgradeBuild(player, cannon));
         }}};
    for (const auto& [name, deeds] : cases) {
        SCOPED_TRACE(name);
        stall();
        deeds();
        playerTick(player);  // a frame
        arrive();
        client.pass(3);
        expectSame();
    }
}

TEST_P(SlowServer, ASyncLosesNoSpellAndDoublesNone) {
    add(SPELL_FACTORY, 3);
    const int seconds = getSpellConfigInfo(player.labMgr, 5000)->cost_sec;
    // Counts over both rounds: the spell list is not emptied, so it must hold 1 after the first
    // and 2 after the second.
    int brewed = 0;
    for (const bool serverFirst : {true, false}) {
        does(addCreateSpell(player, 5000));
        // Stops one second before the spell is done, so that the next second completes it.
        client.pass(seconds - 1);
        if (!serverFirst) sync();
        clock.advance(1);
        server.step();
        // With serverFirst the snapshot already holds the finished spell while the client has yet
        // to complete its own, which must not add a second one. Otherwise the snapshot still shows
        // it brewing while the client has finished it, and must not take it away.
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
    // The server knows nothing yet of the three waiting requests: its snapshot has three soldiers
    // in training and no spell.
    sync();
    syncArrives();
    EXPECT_EQ(numOf(player.armyCampMgr.troopList, 1), soldiers);
    // The waiting deeds are applied again on top of the snapshot: 3 in training less 1 and less 2
    // leaves none, and the ordered spell is back in the queue.
    EXPECT_TRUE(player.barrackMgr.getBarrack(barracks)->troopQueue.entries.empty());
    EXPECT_EQ(player.spellFactory.spellCreatingList.numOf(5000), 1);
    arrive();
    // The refused cancelling of 2 is taken back and the accepted one of 1 stays, so 3 - 1 = 2 are
    // in training.
    EXPECT_EQ(player.barrackMgr.getBarrack(barracks)->troopQueue.numOf(1), 2);
    EXPECT_EQ(player.spellFactory.spellCreatingList.numOf(5000), 1);
}

TEST_P(SlowServer, WhatIsOrderedOnAStalledLineTakesItsWholeTime) {
    client.link->comparesAccounts = !GetParam();
    add(SPELL_FACTORY, 3);
    add(LABORATORY, 5);
    const int barracks = player.buildModel.firstOf(BARRACK)->serverId, cannon = add(CANNON, 5), rock = add(908, 1),
              idle = add(BARRACK, 1);
    const LabRow& lesson = *getNextUpgradeTechInfo(player.labMgr, 1).row;
    // The lesson's materials, id and count, go to both villages, or the upgrade could not be paid.
    for (Village* village : client.villages()) AddItemByID(village->items, lesson.cost_item[0], lesson.cost_item[1]);
    stall();
    does(upgradeBuild(player, cannon));
    does(removeBuild(player, rock));
    does(upgradeTech(player, 1));
    does(trainSoldiers(player, barracks, 1, 10));
    does(addCreateSpell(player, 5000, 2));
    does(accelerate(player, idle));
    // All jobs wait on the line for 23 seconds, and the server starts them only on arrival. A
    // client that went on counting from its own start would be far outside the tolerance of one
    // second below.
    client.pass(23);
    arrive();
    client.pass(3);
    expectSame();
    // Each job must still be running here, since all four results are dereferenced. endsIn is
    // divided down from milliseconds to seconds; lastTime is in seconds already, and 1.0 makes it
    // a double like the others, as std::array deduces a single element type.
    const auto secondsLeft = [&](const Village& village) {
        return std::array{getCurUpgradeTech(village)->endsIn / 1000, getCurCreatingSpell(village)->endsIn / 1000,
                          getCurTrainSoldier(village, *village.barrackMgr.getBarrack(barracks))->endsIn / 1000,
                          1.0 * boostOf(village.accelerateTimerList, idle)->lastTime};
    };
    const auto ours = secondsLeft(player), theirs = secondsLeft(client.account().village);
    for (std::size_t job = 0; job < ours.size(); ++job) EXPECT_NEAR(ours[job], theirs[job], 1) << job;
}
