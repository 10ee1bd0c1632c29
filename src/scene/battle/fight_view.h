#pragma once

#include <map>
#include <memory>
#include <optional>

#include "battle/battle.h"
#include "build/fighting_building.h"
#include "magic/fight_effects.h"
#include "magic/shot_views.h"
#include "magic/spell_views.h"
#include "scene/map/border_tiles.h"
#include "scene/map/map_view.h"
#include "scene/map/tombstones.h"
#include "scene/map/wall_rows.h"
#include "soldier/fighting_unit.h"

class Game;

// A fight on its map. It reads the fight and is told its events, but never changes it.
class FightView {
public:
    static constexpr int homeLand = 5;  // expeditions lie on other lands

    FightView(Game& game, Node& parent, const Battle& battle, int land);
    ~FightView();

    void show(const BattleEvent& event);
    void stepped();                            // after the events of one or more steps
    void draw(float between, double seconds);  // each frame; `between` the last two steps, 0 to 1
    void holdStill(bool held);                 // all on the map but the camera

    void showBaseMap(Color tint = {});  // marks where nothing may be put down, until the next unit lands
    MapView& map() { return *map_; }
    Vec2 onScreen(Fighter building);

private:
    struct Residents;

    void addBuildings(const std::string& land);
    void joinWall(MapPoint cell);
    FightingBuilding* building(Fighter who);
    FightingUnit* unit(Fighter who);

    void on(const Began&);
    void on(const Performed& performed);
    void on(const Placed& placed);
    void on(const Struck& blow);
    void on(const Fired& shot);
    void on(const Landed& shot);
    void on(const Hit& hit);
    void on(const Healed& healed);
    void on(const Frozen& frozen);
    void on(const Died& death);
    void on(const Buried& grave);
    void on(const Revealed& revealed);
    void on(const Chosen& chosen);
    void on(const SpellTurned& turn) { spells_.show(turn); }
    void on(const SkillTurned& turn);
    void on(const Bolted& bolt) { spells_.show(bolt); }
    void on(const Looted& loot);
    void on(const StarsWon&) {}
    void on(const Ended&);

    const Battle& battle_;
    const BattleField& field_;
    std::shared_ptr<MapView> map_;
    MapArt art_;
    FightEffects effects_;
    ShotViews shots_;
    SpellViews spells_;
    BorderTiles border_;
    bool showsBorder_ = false;
    Tombstones tombstones_;
    std::optional<WallMap> walls_;
    std::map<int, FightingBuilding> buildings_;  // by server index
    std::map<int, FightingUnit> units_;          // by number
    std::unique_ptr<Residents> residents_;       // only where somebody scouts a player's village
};
