/*
 * Turns a building, a cell or a name from a tour into a Target: a function that yields a box on
 * the screen, and one that presses there. Both look up the shown village anew at each call, so
 * that a target yields no box and presses nothing while no village is shown. The manager is kept
 * by reference and must outlive the targets.
 */
#include "scene/map/map_targets.h"

#include <cstdio>

#include "game_manager.h"
#include "player/player.h"
#include "scene/map/village_map.h"

namespace {

constexpr Size touchSize{40, 30};                // around the middle of what is meant
constexpr Rect inSight{{230, 160}, {760, 460}};  // no button of the HUD lies there

VillageMap* shownMap(GameManager& manager) {
    auto* scene = manager.sceneAs<ShowsVillage>();
    return scene ? scene->shownMap() : nullptr;
}

// A target on the map: the camera moves to it when it is out of sight.
Target onMap(GameManager& manager, std::function<std::optional<Vec2>(VillageMap&)> place,
             std::function<void(VillageMap&)> press) {
    const auto box = [&manager, place]() -> std::optional<Rect> {
        VillageMap* village = shownMap(manager);
        const auto middle = village ? place(*village) : std::nullopt;
        if (!middle) return std::nullopt;
        MapView& map = *village->view();
        // Asking for the box may move the camera, so the point is converted once more below.
        if (!inSight.contains(map.buildLayer().toWorld(*middle))) map.lookAt(*middle);
        const Vec2 shown = map.buildLayer().toWorld(*middle);
        // A middle at (400, 300) gives a box with its corner at (380, 285).
        return Rect{{shown.x - touchSize.width / 2, shown.y - touchSize.height / 2}, touchSize};
    };
    const auto pressed = [&manager, press] {
        VillageMap* village = shownMap(manager);
        if (village) press(*village);
        // True means that a village was there to be pressed, even if the building itself is gone.
        return village != nullptr;
    };
    return {box, pressed};
}

}  // namespace

Target buildingTarget(GameManager& manager, std::int64_t building) {
    return onMap(
        manager, [building](VillageMap& village) { return village.middleOf(building); },
        [building](VillageMap& village) { village.chooseBuildMethod(building); });
}

Target cellTarget(GameManager& manager, MapPoint cell) {
    return onMap(
        manager, [cell](VillageMap& village) { return village.view()->middleOf(cell); },
        [cell](VillageMap& village) { village.chooseBuildMethod(village.standing.at(cell)); });
}

std::optional<Target> villageTarget(GameManager& manager, const std::string& name) {
    int type = 0;
    MapPoint cell;
    if (std::sscanf(name.c_str(), "cell_%d_%d", &cell.x, &cell.y) == 2) return cellTarget(manager, cell);
    if (std::sscanf(name.c_str(), "building_%d", &type) != 1) return std::nullopt;
    const VillageMap* village = shownMap(manager);
    const BuildRecord* record = village ? village->model().firstOf(type) : nullptr;
    return record ? std::optional(buildingTarget(manager, record->serverId)) : std::nullopt;
}
