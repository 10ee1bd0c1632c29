#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "core/connection.h"
#include "core/lifetime.h"
#include "engine/layout/bind.h"
#include "scene/layout/layout_draft.h"
#include "scene/layout/wall_drawing.h"
#include "scene/map/placement_search.h"
#include "scene/map/tombstones.h"
#include "scene/map/village_map.h"
#include "ui/hud/build_menu.h"

class WarehouseStrip;
struct Touch;

// The editor of one layout. Its changes reach the village only when they are saved, but obstacles and tombstones are
// the village's own, and are cleared there at once.
class BuildEditView {
public:
    BuildEditView(Game& game, Node& scene, int slot);
    ~BuildEditView();

    std::function<void()> closed;  // saved or left; it may destroy the editor

    bool tableViewCall(int key);  // out of the warehouse and into the hand; false: nothing came out
    void clickBuildMenu(BuildAction action);
    void removeAll();
    void setRemoveMode(bool on);
    void saveFormation();
    void back();  // the Back key

    VillageMap& map() { return map_; }
    const LayoutDraft& draft() const { return draft_; }

private:
    void initEditUI();
    void listenToFingers();
    bool press(Vec2 place);
    void drag(Vec2 place);
    void release();
    void pullOut(int key, const Touch& touch);
    std::optional<MapPoint> placeFor(const BuildRecord& record) const;

    void choosedBuildCallBack();
    BuildMenuContent menuOfSelected() const;
    void putAway();  // what is selected
    void removeObstacle(int obstacle);
    void follow(const Event& event);
    void lookAgain();
    void showWarehouse();
    void sortWarehouse();
    void showHint();
    void close();

    Player& player() const;
    const Layout& stored() const;
    const BuildRecord* selected() const;  // as the village has it

    Game& game_;
    std::shared_ptr<Node> root_;
    LayoutDraft draft_;
    VillageMap map_;
    Tombstones tombstones_;
    BuildMenu menu_;
    std::shared_ptr<Widget> controls_;
    const Bind bind_;
    WarehouseStrip* strip_ = nullptr;

    bool removeState_ = false;  // a tap puts a building away
    bool pulledOut_ = false;    // the finger that comes to the map holds a building already
    std::optional<WallDrawing> drawing_;
    WallLine walls_{WallLine::Ends};
    MapPoint nextBuildPos_;  // for the next wall out of the warehouse
    Connection listening_;
    Lifetime life_;
};
