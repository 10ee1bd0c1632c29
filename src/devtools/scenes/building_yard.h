#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "build/build_view.h"
#include "engine/node/target.h"
#include "scene/map/map_selection.h"
#include "scene/map/map_view.h"

struct Host;

struct YardBuilding {
    int type = 0;
    Footprint place;
};

// A map on which any building can be put, moved and taken away. It belongs to no account and tells no server.
class BuildingYard {
public:
    BuildingYard(Host& host, const MapPlan& plan, int width);

    const std::shared_ptr<MapView>& view() const { return view_; }
    void put(int type, MapPoint anchor);
    void newBuild(int type);  // it hovers over the middle until its buttons are answered
    void removeSelected();
    std::vector<YardBuilding> standing() const;  // without the one that is selected or hovers

    std::function<void(MapPoint cell)> touched;
    std::function<void(std::optional<YardBuilding> placed)> answered;  // none: the new one was given up

    std::optional<Target> cellNamed(const std::string& name) const;  // for tours: "cell_20_21"

private:
    struct Entry {
        YardBuilding building;
        std::unique_ptr<BuildView> view;
    };

    Entry& add(std::int64_t id, int type, MapPoint anchor);
    void answer(bool confirmed);
    void tap();
    void endChooseBuild();
    void showHeld();

    MapArt art_;
    std::shared_ptr<MapView> view_;
    MapOccupancy occupancy_;
    MapSelection selection_{occupancy_};
    std::map<std::int64_t, Entry> buildings_;
    std::int64_t lastId_ = newBuilding;
};
