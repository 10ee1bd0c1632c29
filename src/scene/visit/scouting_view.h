#pragma once

#include <memory>
#include <vector>

#include "player/building/building.h"
#include "scene/map/village_map.h"
#include "scene/scenes.h"
#include "soldier/unit_view.h"

class Bind;
class GameManager;
class Widget;

// The bases of a clan at war, one after the other: buildings and guards stand still, and nothing has a button.
class ScoutingView : public SceneView, public ShowsVillage, public Refills<ScoutData> {
public:
    ScoutingView(Game& game, const ScoutData& data);

    std::shared_ptr<Node> root() override { return root_; }
    std::optional<Target> targetNamed(const std::string& name) override;
    VillageMap* shownMap() override { return &map_; }
    bool refill(const ScoutData& data) override;

    // The place in the roster, from 1, that is `step` members further on; 0: the roster is empty.
    int countNowNum(int step) const;

private:
    void initGuildBuild(const ScoutData& data);
    void showHero(const p_guard_hero& hero);
    void initCreateMenu_guild();
    void initMenuData(const Bind& panel, const ScoutedMember& member) const;
    void scoutNeighbour(int step);
    void backToWarMap();

    Game& game_;
    std::shared_ptr<Node> root_;
    std::int64_t roleId_ = 0;
    ScoutContext context_;
    Build_Model base_;
    VillageMap map_;
    std::vector<std::unique_ptr<UnitView>> heroSpriteList_;
    std::shared_ptr<Widget> panel_;
};

void registerScoutingScene(GameManager& manager);
