/*
 * Drives the layout editor with scripted taps and raw touches and compares what comes out in three
 * places: the client's player, the server's account and the draft inside the editor. The fixture
 * prepares an account with six walls, logs in and opens the layout window before each test. A test
 * then picks a layout, changes its draft and saves or leaves. The helpers look up live objects, so
 * the editor and its map can be asked for only while the editor scene is open.
 */
#include <gmock/gmock.h>

#include "player/building/layouts.h"
#include "player/player.h"
#include "scene/layout/layout_slots.h"
#include "support/played_game.h"
#include "ui/common/dialogs.h"

namespace {

// The key is the building's type times 100 plus its level. With WALL as 18 and level 1 it is 1801,
// the number in Button_Build1801 below.
constexpr int wallCount = 6, wallKey = WALL * 100 + 1;

// A new player's village, and a row of walls from 10,22 to 15,22.
void addWalls(server::Account& account) {
    Build_Model& model = account.village.buildModel;
    for (int x = 10; x < 10 + wallCount; ++x) {
        // The id comes from the village's own counter, so a wall can't replace a building that is
        // already in the list.
        const int id = model.nextBuildServerId++;
        model.buildList[id] = {.serverId = id, .bId = WALL, .pos = getNumByMapPoint(x, 22), .lev = 1};
    }
    // Replaces the whole list, which leaves exactly one tomb for the last test to clear.
    model.tombList = {{1, 32, 28}};
}

}  // namespace

class LayoutsFlow : public testing::Test, protected PlayedGame {
protected:
    LayoutsFlow() : PlayedGame({.account = PreparedAccount{.then = addWalls}}) {
        play("log in\ntap Btn_BuildEditMade\nwait for Button_1\nwait 1.5");
    }

    // ours() is what the client believes and theirs() what the server holds, in the same form, so
    // that a save can be checked at both ends.
    Layout ours() { return defaultFormation(player().buildModel.buildList); }
    Layout theirs() { return defaultFormation(account().village.buildModel.buildList); }
    BuildEditView& editor() { return *tour.game().Manager->sceneAs<LayoutSlots>()->editor(); }

    // Walls that still wait as cards are not included, only those placed on the draft's map.
    std::vector<MapPoint> walls() {
        std::vector<MapPoint> cells;
        for (const auto& [id, record] : editor().draft().onMap().buildList)
            if (record.bId == WALL) cells.push_back(getMapPointByNum(record.pos));
        return cells;
    }
    // Uses the view as it is at this moment. A result is out of date once the map is scrolled or
    // zoomed.
    Vec2 screen(MapPoint cell) {
        MapView& map = *editor().map().view();
        return map.buildLayer().toWorld(map.middleOf(cell));
    }
    void moveFinger(Vec2 place) {
        // A step is played after each move, so the game handles this position before the next one
        // arrives.
        tour.client->stage.touchMove(1, place);
        tour.play.step();
    }
};

// Three attempts: leaving without a save, saving while a building is missing, and saving the
// complete layout. Only the last may change the village.
TEST_F(LayoutsFlow, TheVillageChangesOnlyWithAWholeSave) {
    const Layout before = ours();
    const std::string moveTheHall = "tap Button_1\ntap building:town_hall\ndrag building:town_hall to cell_23_28\n";
    play(moveTheHall + "back\nback\nexpect Button_save shown\ntap Button_exit\nwait 0.2");
    EXPECT_EQ(ours(), before);

    // With removal switched on, the tap on the barracks turns them into a card that counts X1. The
    // save must then not go through, so the editor is still there after a step back.
    play(moveTheHall + R"(tap CheckBox_removetype
        expect Label_btnword_removetype 关闭删除
        tap building:barrack
        tap ListView_warehouse[1]
        expect ListView_warehouse[1]/Label_BuildNum X1
        tap Button_save
        wait 0.5
        back
        wait 0.5
        expect Button_save shown)");
    EXPECT_EQ(ours(), before);

    play("tap CheckBox_removetype\ntap ListView_warehouse[1]\ntap Button_save\nwait 0.2\nexpect Button_1 shown");
    // Entry 1 is the town hall, now on the cell it was dragged to. The size shows that no building
    // was lost or doubled.
    EXPECT_EQ(ours().at(1), (LayoutEntry{1, 23, 28}));
    EXPECT_EQ(ours().size(), before.size());
    EXPECT_EQ(theirs(), ours());
}

TEST_F(LayoutsFlow, ARefusedSaveLeavesEveryBuildingWhereItWas) {
    const Layout before = ours();
    // Only the server's record moves. The client still takes the cell for free and sends the save,
    // so the refusal has to come from the server.
    account().village.buildModel.find(6)->pos = getNumByMapPoint(23, 28);  // an obstacle that the client doesn't know
    play("tap Button_1\ntap building:town_hall\ndrag building:town_hall to cell_23_28\ntap Button_save\nwait 0.5");
    EXPECT_EQ(ours(), before);
    EXPECT_EQ(theirs(), before);
    // The client's stored layout is compared too, so restoring the village alone isn't enough.
    EXPECT_EQ(player().of<Build_Edit_Model>().formationList.at(1), before);
}

TEST_F(LayoutsFlow, ACardThatIsPulledOutStaysUnderTheFingerWhereverItGoes) {
    play("tap Panel_Bg_2\ntap Button_1");
    const Vec2 card = shownWidget(tour.client->stage, "Button_Build101")->worldBox().centre();
    tour.client->stage.touchDown(1, card);
    // The finger leaves the card by 30 and then 100 units, crosses the map at 25,25 and ends at
    // 32,18, where the saved layout must have the building.
    for (const Vec2 place : {card + Vec2{0, 30}, card + Vec2{0, 100}, screen({25, 25}), screen({32, 18})})
        moveFinger(place);
    tour.client->stage.touchUp(1);
    EXPECT_EQ(editor().map().selection.chosen(), 1);
    play("expect Button_Build101 hidden\ntap Button_save\nwait 0.2");
    EXPECT_EQ(account().layouts.formationList.at(2), (Layout{{1, {1, 32, 18}}}));
}

TEST_F(LayoutsFlow, TheWheelZoomsTowardsThePointer) {
    play("tap Button_1");
    // Measured anew at each call. The horizontal distance between these two cells grows and
    // shrinks with the zoom.
    const auto cellWidth = [&] { return screen({21, 19}).x - screen({20, 20}).x; };
    const float far = cellWidth();
    const MapPoint pointedAt = editor().map().view()->getMapPosByPoint({500, 420});
    play("wheel 500 420 by 3\nwait 0.5");
    EXPECT_GT(cellWidth(), far * 1.1f);
    EXPECT_EQ(editor().map().view()->getMapPosByPoint({500, 420}), pointedAt);
    // Nine turns back are more than the three forward, so the zoom has to stop at the width it
    // started from.
    play("wheel 500 420 by -9\nwait 0.5");
    EXPECT_NEAR(cellWidth(), far, 0.1f);
}

TEST_F(LayoutsFlow, WallsAreDrawnPastWhatStandsAndTakenBack) {
    using P = MapPoint;
    play("tap Panel_Bg_2\ntap Button_1");
    // No cell is named here: the editor finds the places itself, from 20,20 on towards smaller x.
    for (int i = 0; i < 3; ++i) editor().tableViewCall(wallKey);
    EXPECT_THAT(walls(), testing::ElementsAre(P{20, 20}, P{19, 20}, P{18, 20}));

    play("tap cell_25_25\ntap cell_19_20\nwait 0.5\ntap action:put_away\nwait 0.5\ntap cell_20_20");
    // Walls stand at 20,20 and 18,20 now. The way from 19,20 to 12,20 has seven free cells, but
    // only four walls are left, so drawing stops with all six on the map.
    tour.client->stage.touchDown(1, screen({19, 20}));
    moveFinger(screen({12, 20}));
    EXPECT_EQ(walls().size(), wallCount);
    // Going back to 17,20 returns the walls beyond it. Four stay on the map and the card counts 6
    // - 4 = 2.
    moveFinger(screen({17, 20}));
    tour.client->stage.touchUp(1);
    EXPECT_THAT(walls(), testing::UnorderedElementsAre(P{20, 20}, P{19, 20}, P{18, 20}, P{17, 20}));
    play("expect Button_Build1801/Label_BuildNum X2");

    // The row turns about the tapped wall: 20,20 stays, and x 19, 18 and 17 become y 19, 18 and
    // 17.
    play("tap cell_20_20\nwait 0.6\ntap action:choose_row\nwait 0.6\ntap action:rotate_row\ntap cell_25_25");
    EXPECT_THAT(walls(), testing::UnorderedElementsAre(P{20, 20}, P{20, 19}, P{20, 18}, P{20, 17}));
    play("wait 0.5\ntap cell_20_18\nwait 0.6\ntap action:choose_row\nwait 0.6\ntap action:put_away");
    play("expect Button_Build1801/Label_BuildNum X6");
    EXPECT_TRUE(editor().map().standing.canStand({{20, 20}, 4}));
}

TEST_F(LayoutsFlow, AWarLayoutIsNotCopiedOntoObstacles) {
    const Layout before = ours();
    // Copies layout 1 into war layout 4, moves the town hall there and then tries to copy the
    // result back. The first copy asks for a confirmation; the second must end in a message box
    // and leave the village alone.
    play(R"(tap Button_2
        tap tab_btn2
        tap Panel_Bg_1
        wait 0.5
        tap Button_Confirm
        wait 0.5
        expect Label_Bg_Spr hidden
        tap Button_3
        expect Label_Bg_Spr shown
        tap Button_1
        tap building:town_hall
        drag building:town_hall to cell_27_33
        tap Button_save
        tap Button_2
        tap tab_btn1
        tap Panel_Bg_1
        wait 0.5)");
    EXPECT_TRUE(tour.game().dialogs->mBoxPanel());
    EXPECT_FALSE(tour.game().dialogs->popupPanel());
    EXPECT_EQ(account().layouts.activeClan, 4);
    EXPECT_EQ(account().layouts.formationList.at(4).at(1), (LayoutEntry{1, 27, 33}));
    EXPECT_EQ(theirs(), before);
}

TEST_F(LayoutsFlow, ObstaclesAndTombstonesAreClearedInTheVillageItself) {
    constexpr int obstacle = 38;
    // The wait of 200 gives the removal time to finish. Layout 3 is being edited, yet the checks
    // after the exit look at the server's village.
    play("tap Panel_Bg_3\ntap Button_1\ntap cell_32_28\ntap cell_26_32\nwait 0.6\ntap action:remove\nwait 200");
    EXPECT_EQ(editor().map().standing.at({26, 32}), MapOccupancy::none);
    play("tap Button_exit");
    EXPECT_FALSE(account().village.buildModel.find(obstacle));
    EXPECT_THAT(account().village.buildModel.tombList, testing::IsEmpty());
}
