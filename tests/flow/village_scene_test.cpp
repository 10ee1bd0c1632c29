#include <gtest/gtest.h>

#include "engine/node.h"
#include "local_play.h"
#include "player/player.h"
#include "scene/build_main_view.h"

// The village on the screen, played with a finger, and the server behind it.
class VillageSceneTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(play.logIn());
        for (const Cost gain : {Cost{GOLD, 2000}, Cost{WATER, 2000}, Cost{GEM, 5000}}) {
            allocResourse(ours(), gain);
            allocResourse(theirs(), gain);
        }
        for (Village* village : {&ours(), &theirs()})
            for (auto& [id, record] : village->buildModel.buildList)
                if (record.bId == TOWN_HALL) record.lev = 4;
    }
    Village& ours() { return *play.client.game->MyPlayer; }
    Village& theirs() { return play.server.accounts.find(play.client.game->MyPlayer->pId)->village; }
    BuildMainView& scene() { return *play.client.game->Manager->sceneAs<BuildMainView>(); }

    Vec2 screen(MapPoint cell) {
        MapView& map = *scene().map().view();
        return map.buildLayer().toWorld(map.middleOf(cell));
    }
    void tap(MapPoint cell) {
        play.client.stage.touchDown(1, screen(cell));
        play.step();
        play.client.stage.touchUp(1);
        play.pass(0.2);
    }
    void drag(MapPoint from, MapPoint to) {
        play.client.stage.touchDown(1, screen(from));
        play.step();
        play.client.stage.touchMove(1, screen(to));
        play.step();
        play.client.stage.touchUp(1);
        play.pass(0.2);
    }
    MapPoint place(int type, MapPoint cell) {
        EXPECT_FALSE(scene().newBuilding().createMneuCallBack(type, cell));
        scene().newBuilding().confirm();
        play.pass(0.2);
        return cell;
    }
    static int at(const Village& village, MapPoint cell) {
        for (const auto& [id, record] : village.buildModel.buildList)
            if (getMapPointByNum(record.pos) == cell) return id;
        return 0;
    }

    LocalPlay play;
    const MapPoint barracks{25, 17}, free{30, 30}, ground{36, 30};
};

TEST_F(VillageSceneTest, ABuildingIsDraggedToItsNewPlace) {
    tap(barracks);
    EXPECT_EQ(scene().map().selection.chosen(), at(ours(), barracks));
    scene().lookAt(at(ours(), barracks));
    drag(barracks, free);
    EXPECT_TRUE(at(theirs(), barracks)) << "it still hovers";
    tap(ground);
    EXPECT_EQ(scene().map().selection.state(), MapSelection::Idle);
    EXPECT_TRUE(at(theirs(), free));
    EXPECT_EQ(at(theirs(), free), at(ours(), free));
}

TEST_F(VillageSceneTest, APlacementThatTheServerRefusesIsTakenBack) {
    place(GOLD_MINE, free);
    const int mine = at(theirs(), free);
    EXPECT_TRUE(mine);

    costResourse(theirs(), {WATER, 1900});
    costResourse(theirs(), {GOLD, held(theirs(), GOLD)});
    const int purse = held(ours(), GOLD) + held(ours(), WATER);
    play.client.game->MyPlayer->buildModel.find(mine)->upgradeTime = 0;
    theirs().buildModel.find(mine)->upgradeTime = 0;
    EXPECT_FALSE(scene().newBuilding().createMneuCallBack(WATER_COLLECTOR, {35, 30}));
    scene().newBuilding().confirm();
    const int refused = at(ours(), {35, 30});
    EXPECT_TRUE(scene().map().find(refused));
    play.pass(0.5);
    EXPECT_FALSE(at(ours(), {35, 30}));
    EXPECT_FALSE(scene().map().find(refused));
    EXPECT_EQ(held(ours(), GOLD) + held(ours(), WATER), purse);
    EXPECT_TRUE(scene().map().standing.canStand({{35, 30}, 3}));
}

TEST_F(VillageSceneTest, WallsAreLaidInALineAndMoveAsARow) {
    place(WALL, {28, 30});
    ASSERT_TRUE(scene().newBuilding().active()) << "the next one is proposed";
    scene().newBuilding().confirm();
    scene().newBuilding().confirm();
    scene().newBuilding().cancel();
    play.pass(0.2);
    for (int x = 26; x <= 28; ++x) EXPECT_TRUE(at(theirs(), {x, 30})) << x;

    scene().select(at(ours(), {27, 30}));
    scene().clickBuildMenu(BuildAction::ChooseRow);
    scene().clickBuildMenu(BuildAction::RotateRow);
    scene().clearSelection();
    play.pass(0.2);
    for (int y = 29; y <= 31; ++y) EXPECT_TRUE(at(theirs(), {27, y})) << y;
}
