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
struct Build_Model;
struct BuildRecord;

// Buildings on a map, and what a hand does with them: pick, drag, put down. What a deed means is up to the scene that
// shows it.
class VillageMap {
public:
    enum class Use {
        Home,
        Editing,  // picking and putting down make no sound
        Looking,  // nothing can be dragged, and what is hidden from others isn't there
    };
    using LookOf = std::function<BuildLook(const BuildRecord&)>;

    VillageMap(Game& game, const Build_Model& model, LookOf lookOf, const MapPlan& plan, Use use);
    // The map of an account's village, with its people.
    VillageMap(Game& game, const Player& player, ENUM_SCENE_TYPE scene, Use use);

    const std::shared_ptr<MapView>& view() { return view_; }
    const Build_Model& model() const { return model_; }
    MapArt& art() { return art_; }
    MapOccupancy standing;
    MapSelection selection;

    void initBuild();  // all buildings of the model anew
    void addBuild(const BuildRecord& record);
    void vacate(std::int64_t building);  // others may stand there; it is still seen
    void removeBuild(std::int64_t building);
    void clearAway(const BuildingGone& gone);  // shows the gems that lay under an obstacle
    BuildView* find(std::int64_t building);
    std::optional<Vec2> middleOf(std::int64_t building);  // of its footprint, wherever it hovers
    BuildView& makeNew(int buildingType);                 // it shows the finished building and stands nowhere yet
    void resetBlock();                                    // how the walls join
    void markStale() { stale_ = true; }                   // buildings are shown as they are now, once a frame

    void chooseBuildMethod(std::int64_t building);
    void chooseAllLineBuild();  // the row of walls through the selected one
    void rotateAllWall();
    void endChooseBuild();
    void showHeld();  // shows what is selected where it hovers, and whether it may stand there

    std::function<void()> choosedBuildCallBack, endchoosedBuildCallBack;  // a selection has begun, or has ended
    std::function<void(std::int64_t building)> buildGather;               // its goods or their bubble were tapped
    std::function<void(const std::vector<p_building_pos>& places)> moved;
    std::function<bool(MapPoint cell)> pressedFirst;  // true: the finger meant something else than a building

    // The finger on the map, for a scene that gives some gestures a meaning of its own. See MapTouch.
    bool press(Vec2 place);
    void drag(Vec2 place);
    void release();

    VillageLife& people() { return *people_; }  // exists for an account's village only; tell it what happens there

private:
    void settlePeople(const Player& player);
    MapPoint cellMeantAt(Vec2 place);
    void showWordsOfHeld(bool shown);
    void tap(Vec2 place);
    void pick(std::int64_t building, bool wasSelected);
    bool isFloatingAt(Vec2 place);
    void putDown(const HeldBuilding& held);
    void flashBorder();
    void refresh();
    Vec2 pointOfPathCell(MapPoint cell);
    int typeOf(std::int64_t building) const;

    Game& game_;
    const Build_Model& model_;
    const LookOf lookOf_;
    const Use use_;
    std::shared_ptr<MapView> view_;
    MapArt art_;
    std::map<std::int64_t, std::unique_ptr<BuildView>> buildings_;
    std::unique_ptr<VillageLife> people_;
    BorderTiles border_;
    Vec2 finger_;
    bool stale_ = false;
};

// A scene that is also this lets guides and tours point at its buildings and cells.
class ShowsVillage {
public:
    virtual VillageMap* shownMap() = 0;  // null while it shows something else

protected:
    ~ShowsVillage() = default;
};
