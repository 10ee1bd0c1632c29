#pragma once

#include <deque>
#include <span>
#include <vector>

#include "common/constants_battle.h"
#include "common/grid.h"
#include "pather/flow_field.h"

constexpr int categoryCode = 200000, buildTypeCode = 100000;

// Whom a unit looks for, and how it gets there.
struct TargetSearch {
    MapPoint from;
    int reach = 1;                                  // in cells
    bool wallsBlock = true;                         // walls cost twice their weight; false: one cell
    int attackerFactor = jq_battle_attackerFactor;  // steps that a unit walks for each attacker it can avoid
    bool wallBreaker = false;                       // first a wall that still shuts something in, else whoever is near
    int targetCode = 0;  // categoryCode + category or buildTypeCode + type: these first; 0: whoever is near
    bool hitsAir = false, flying = false;
    bool defender = false;  // defenders go for attackers, never for buildings
};

// The ground of a fight as units see it: what blocks the way, who stands where, who attacks what. It finds a unit its
// target and the way there. Columns and rows count from 0 here.
class BattleMap {
public:
    enum Kind { Free = 1, Building = 2, Wall = 4 };

    void init(int width, int height);
    void setCellInfo(MapPoint cell, Kind kind, int buildType, int category, int weight);
    void addSoldier(MapPoint cell, int change, bool defender, bool flying);
    void addAttacker(MapPoint cell, int change);

    void floodFill(const TargetSearch& search);
    std::span<const MapPoint> getPoints() const { return points_; }  // from the own cell to one in reach of the target
    MapPoint getAttackPoint() const { return attackPoint_; }         // -1, -1: nobody left to attack

private:
    struct Cell {
        Kind kind = Free;
        int buildType = 0, category = 0, weight = 0;
        int soldiers[2][2] = {};  // by side and by height
        int attackers = 0;
    };
    enum class Prey { Buildings, Units, ShutInGround };
    struct Query {
        Prey prey = Prey::Buildings;
        int code = 0;  // 0: any building but walls
        int reach = 1;
        bool wallsBlock = true, flying = false, hitsAir = false, defender = false;
        friend bool operator==(const Query&, const Query&) = default;
    };
    // Units that look for the same kind of thing share this until the ground changes.
    struct Field {
        Query query;
        unsigned madeAt = 0;
        bool hasTargets = false;
        FlowField ways;
        std::vector<int> targets;  // the nearest target of each cell; -1: out of reach
    };

    // The nearest building of one target code, whatever the reach. It holds until such a building falls or appears.
    struct Nearest {
        int code = 0;
        std::vector<int> sources, targets;  // the cells of these buildings; the nearest of them to each cell
    };

    int indexOf(MapPoint cell) const { return (cell.y + 1) * stride_ + cell.x + 1; }
    MapPoint pointOf(int index) const { return places_[static_cast<std::size_t>(index)]; }
    Cell& at(int index) { return cells_[static_cast<std::size_t>(index)]; }
    const Cell& at(int index) const { return cells_[static_cast<std::size_t>(index)]; }
    bool inside(MapPoint cell) const { return cell.x >= 0 && cell.y >= 0 && cell.x < width_ && cell.y < height_; }

    Field& fieldFor(const Query& query);
    void fill(Field& field);
    bool isTarget(const Cell& cell, const Query& query) const;
    bool mayStand(int index, const Query& query) const;
    FlowField::Ground groundFor(const Query& query) const;
    void findNearestTargets(Field& field);
    void sweep(Nearest& nearest) const;
    void findUnitsInReach(Field& field);
    void findShutInGround(Field& field) const;
    bool findBreach(int start);
    bool mayBeNearer(const Query& query, int start, int length) const;
    int squaredDistance(int a, int b) const;
    int lengthFrom(Field& field, int start) {
        return field.hasTargets ? field.ways.lengthFrom(start) : FlowField::unreachable;
    }
    bool follow(Field& field, int start);
    void avoidTheCrowd(const Field& field, int attackerFactor);

    int width_ = 0, height_ = 0, stride_ = 0;
    std::vector<Cell> cells_;
    std::vector<MapPoint> places_;  // of the cells: looking one up is cheaper than dividing
    std::deque<Field> fields_;
    std::vector<Nearest> nearest_;
    unsigned groundChanges_ = 0;    // counts up with every changed cell
    unsigned moves_[2] = {};        // of each side
    std::vector<int> occupied_[2];  // by side: the cells on which its units stand
    std::vector<MapPoint> points_;
    MapPoint attackPoint_{-1, -1};
};
