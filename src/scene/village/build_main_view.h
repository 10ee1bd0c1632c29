#pragma once

#include "core/connection.h"
#include "player/events.h"
#include "scene/map/tombstones.h"
#include "scene/map/village_map.h"
#include "scene/scene_view.h"
#include "scene/village/building_commands.h"
#include "scene/village/new_building.h"
#include "scene/village/village_commands.h"
#include "ui/hud/build_menu.h"

class GameManager;

// The player's own village: everything may be touched, and follows the account.
class BuildMainView : public SceneView, public VillageCommands, public ShowsVillage {
public:
    explicit BuildMainView(Game& game);
    ~BuildMainView() override;

    std::shared_ptr<Node> root() override { return root_; }
    std::optional<Target> targetNamed(const std::string& name) override;
    VillageMap* shownMap() override { return &map_; }

    Missing startPlacing(int buildingType) override { return newBuilding_.createMneuCallBack(buildingType); }
    Missing upgrade(std::int64_t building, int moneyType) override;
    Missing finishNow(std::int64_t building) override { return commands_.finishNow(static_cast<int>(building)); }
    Missing cancel(std::int64_t building) override { return commands_.cancel(static_cast<int>(building)); }
    void select(std::int64_t building) override { map_.chooseBuildMethod(building); }
    void clearSelection() override { map_.endChooseBuild(); }
    void lookAt(std::int64_t building) override;

    void clickBuildMenu(BuildAction action) { commands_.clickBuildMenu(action); }
    VillageMap& map() { return map_; }
    BuildMenu& menu() { return menu_; }
    NewBuilding& newBuilding() { return newBuilding_; }

private:
    void attachHud();
    BuildMenuContent menuOfSelected() const;
    void follow(const Event& event);

    Game& game_;
    std::shared_ptr<Node> root_;
    VillageMap map_;
    BuildingCommands commands_;
    NewBuilding newBuilding_;
    Tombstones tombstones_;
    BuildMenu menu_;
    Connection listening_;
};

void registerVillageScene(GameManager& manager);
