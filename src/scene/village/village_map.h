#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>

#include "build/build_view.h"
#include "messages/common.h"
#include "scene/map/border_tiles.h"
#include "scene/map/map_selection.h"
#include "scene/map/map_view.h"
#include "soldier/village_life.h"

class Game;
class Player;
struct BuildRecord;

// The buildings of an account on a map, and what a hand does with them: pick, drag, put down. What a deed means is up
// to the scene that shows it.
class VillageMap {
public:
    VillageMap(Game& game, Player& player, ENUM_SCENE_TYPE scene, bool mayDrag);

    const std::shared_ptr<MapView>& view() { return view_; }
    MapOccupancy standing;
    MapSelection selection;

    void initBuild();  // all buildings of the account anew
    void addBuild(const BuildRecord& record);
    void vacate(std::int64_t building);  // others may stand there; it is still seen
    void removeBuild(std::int64_t building);
    BuildView* find(std::int64_t building);
    std::optional<Vec2> middleOf(std::int64_t building);  // of its footprint, wherever it hovers
    BuildView& makeNew(int buildingType);                 // it shows the finished building and stands nowhere yet
    void resetBlock();                                    // how the walls join
    void markStale() { stale_ = true; }                   // buildings are shown as they are now, once a frame

    void chooseBuildMethod(std::int64_t building);
    void chooseAllLineBuild();  // the row of walls through the selected one
    void rotateAllWall();
    void endChooseBuild();
    void showHeld();  // where it hovers, and whether it may stand there

    std::function<void()> choosedBuildCallBack, endchoosedBuildCallBack;  // a selection has begun, has ended
    std::function<void(std::int64_t building)> buildGather;               // its goods or their bubble were tapped
    std::function<void(const std::vector<p_building_pos>& places)> moved;
    std::function<bool(MapPoint cell)> pressedFirst;  // true: the finger meant something else

    VillageLife& people() { return *people_; }  // tell them what happens in the account

private:
    void settlePeople();
    MapPoint cellMeantAt(Vec2 place);
    bool press(Vec2 place);
    void drag(Vec2 place);
    void release();
    void showWordsOfHeld(bool shown);
    void tap(Vec2 place);
    void pick(std::int64_t building, bool wasSelected);
    bool isFloatingAt(Vec2 place);
    void putDown(const HeldBuilding& held);
    void flashBorder();
    void refresh();
    Vec2 pointOfPathCell(MapPoint cell);
    int typeOf(std::int64_t building) const;
    Footprint placeOf(const BuildRecord& record) const;

    Game& game_;
    Player& player_;
    const bool own_;
    std::shared_ptr<MapView> view_;
    MapArt art_;
    std::map<std::int64_t, std::unique_ptr<BuildView>> buildings_;
    std::unique_ptr<VillageLife> people_;
    BorderTiles border_;
    Vec2 finger_;
    bool stale_ = false;
};
