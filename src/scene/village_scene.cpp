/*
 * Shows the player's own village as a still picture of the account: on creation the scene makes
 * one animated figure per building record and hangs it into the map's building layer. Later
 * changes to the records are not followed here.
 */
#include "scene/village_scene.h"

#include <fmt/format.h>

#include "common/constants_files.h"
#include "engine/figure.h"
#include "game.h"
#include "game_manager.h"
#include "player/player.h"
#include "scene/map_view.h"

namespace {

class BuildMainView : public SceneView {
public:
    explicit BuildMainView(Game& game)
        : figures_(game.host.files, game.host.pictures),
          map_(std::make_shared<MapView>(game.host, mapPlanOf(ENUM_SCENE_TYPE::Village))) {
        for (const auto& [id, record] : game.MyPlayer->buildModel.buildList) show(record);
    }
    std::shared_ptr<Node> root() override { return map_; }

private:
    void show(const BuildRecord& record) {
        const char* name = jq_build_armature_name(record.bId);
        if (!name) return;
        // Records from 900 up share one armature and pick their look by animation name. Those
        // below have an armature each, with the level in the animation name; level 0 is shown as
        // level 1.
        const bool obstacle = record.bId >= 900;
        const std::string armature = obstacle ? "shiping" : name;
        figures_.load(fmt::format("res/build/b_animation/{}.ExportJson", armature));
        const auto figure = figures_.make(armature);
        figure->play(obstacle ? name : fmt::format("{}{}", name, std::max(1, record.lev)));
        figure->setPosition(map_->footOf(getMapPointByNum(record.pos)));
        // Depth comes from the figure's y, so it has to be positioned first.
        map_->buildLayer().addChild(figure, depthAt(figure->position().y));
    }

    Figures figures_;
    std::shared_ptr<MapView> map_;
};

}  // namespace

void registerVillageScene(GameManager& manager) {
    manager.registerScene(ENUM_SCENE_TYPE::Village,
                          [](Game& game, const std::any&) { return std::make_unique<BuildMainView>(game); });
}
