#include "scene/map_building.h"

#include <fmt/format.h>

#include "common/constants_files.h"
#include "engine/action.h"
#include "engine/figure.h"
#include "player/building.h"

MapBuilding::MapBuilding(Figures& figures, Node& layer, const BuildRecord& record) {
    const bool obstacle = record.bId >= 900;
    const char* name = jq_build_armature_name(record.bId);
    const std::string armature = obstacle || !name ? "shiping" : name;
    figures.load(fmt::format("res/build/b_animation/{}.ExportJson", armature));
    figure_ = figures.make(armature);
    if (name) figure_->play(obstacle ? name : fmt::format("{}{}", name, std::max(1, record.lev)));
    layer.addChild(figure_);
}

MapBuilding::~MapBuilding() { figure_->removeFromParent(); }
void MapBuilding::setPosition(Vec2 foot) { figure_->setPosition(foot); }
Vec2 MapBuilding::position() const { return figure_->position(); }
void MapBuilding::setDepth(int depth) { figure_->setDepth(depth); }

void MapBuilding::showBuildBed(Bed bed) {
    figure_->setColor(bed == Taken ? Color{255, 110, 110} : bed == Free ? Color{170, 255, 170} : Color{});
}

void MapBuilding::setSelected(bool selected) {
    if (selected) figure_->run(sequence({scaleTo(0.08f, 1.08f), scaleTo(0.12f, 1)}), "pop");
}

void MapBuilding::setJoint(int joint) { joint_ = joint; }
void MapBuilding::follow(const BuildRecord&) {}
void MapBuilding::showMenu(std::function<void(bool)>) {}
