#pragma once

#include <memory>

#include "core/connection.h"
#include "scene/map/village_map.h"
#include "scene/scene_view.h"
#include "ui/hud/build_menu.h"

class GameManager;

// A visit to another player's village: its people go about, and a building only tells what it is.
class WatchBuildMainView : public SceneView, public ShowsVillage {
public:
    WatchBuildMainView(Game& game, std::shared_ptr<Player> visited);
    ~WatchBuildMainView() override;

    std::shared_ptr<Node> root() override { return root_; }
    std::optional<Target> targetNamed(const std::string& name) override;
    VillageMap* shownMap() override { return &map_; }

private:
    void initCreateMenu();
    BuildMenuContent menuOfSelected() const;
    void clickBuildMenu(BuildAction action);

    Game& game_;
    std::shared_ptr<Player> visited_;
    std::shared_ptr<Node> root_;
    VillageMap map_;
    BuildMenu menu_;
    Connection listening_;
};

void registerVisitScene(GameManager& manager);
