#include "scene/map/map_targets.h"

#include <cstdio>

#include "game_manager.h"
#include "player/player.h"
#include "scene/village/build_main_view.h"

namespace {

constexpr Size touchSize{40, 30};                // around the middle of what is meant
constexpr Rect inSight{{230, 160}, {760, 460}};  // no button of the HUD lies there

// A target on the map: the camera moves to it when it is out of sight.
Target onMap(GameManager& manager, std::function<std::optional<Vec2>(BuildMainView&)> place,
             std::function<void(BuildMainView&)> press) {
    const auto box = [&manager, place]() -> std::optional<Rect> {
        auto* village = manager.sceneAs<BuildMainView>();
        const auto middle = village ? place(*village) : std::nullopt;
        if (!middle) return std::nullopt;
        MapView& map = *village->map().view();
        if (!inSight.contains(map.buildLayer().toWorld(*middle))) map.lookAt(*middle);
        const Vec2 shown = map.buildLayer().toWorld(*middle);
        return Rect{{shown.x - touchSize.width / 2, shown.y - touchSize.height / 2}, touchSize};
    };
    const auto pressed = [&manager, press] {
        auto* village = manager.sceneAs<BuildMainView>();
        if (village) press(*village);
        return village != nullptr;
    };
    return {box, pressed};
}

}  // namespace

Target buildingTarget(GameManager& manager, std::int64_t building) {
    return onMap(
        manager, [building](BuildMainView& village) { return village.map().middleOf(building); },
        [building](BuildMainView& village) { village.select(building); });
}

Target cellTarget(GameManager& manager, MapPoint cell) {
    return onMap(
        manager, [cell](BuildMainView& village) { return village.map().view()->middleOf(cell); },
        [cell](BuildMainView& village) { village.select(village.map().standing.at(cell)); });
}

std::optional<Target> villageTarget(GameManager& manager, const std::string& name) {
    int type = 0;
    MapPoint cell;
    if (std::sscanf(name.c_str(), "cell_%d_%d", &cell.x, &cell.y) == 2) return cellTarget(manager, cell);
    if (std::sscanf(name.c_str(), "building_%d", &type) != 1) return std::nullopt;
    const BuildRecord* record = manager.getCurrentPlayer().buildModel.firstOf(type);
    return record ? std::optional(buildingTarget(manager, record->serverId)) : std::nullopt;
}
