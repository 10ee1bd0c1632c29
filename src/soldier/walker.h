#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "common/grid.h"
#include "engine/draw/geometry.h"

class Random;
class WalkGrid;

// The ground of a village, as its walkers know it.
struct WalkMap {
    WalkGrid& grid;
    std::function<Vec2(MapPoint pathCell)> pointOf;
    std::function<MapPoint(Vec2 point)> pathCellOf;
};

// Somebody who lives in a village: where they are and what they do. A UnitView shows it.
class Walker {
public:
    enum State { Standing, Walking, Acting, Hopping = 5, Gone };

    Walker(const WalkMap& map, Random& random, double speed, bool flies = false)
        : map_(map), random_(random), speed_(speed), flies_(flies) {}
    virtual ~Walker() = default;

    void putOn(MapPoint pathCell);
    void walkTo(MapPoint pathCell);
    void stroll(int building);                        // to some place beside it
    void leave(MapPoint pathCell, double haste = 1);  // walks there and is gone
    void step(double seconds);

    State state() const { return state_; }
    bool leaving() const { return leaving_; }

    // What is seen.
    Vec2 place() const { return place_; }
    float height() const { return height_; }  // of a hop
    int facing() const { return facing_ > 0 ? facing_ : 6; }
    std::string_view movement() const { return movement_; }
    int started() const { return started_; }  // counts its movements: the same one may start again

protected:
    virtual void arrived() { stand(); }
    virtual void acted() {}  // a movement of its own has ended
    void stand();
    void act(std::string_view movement, double seconds);
    void look(Vec2 point);
    void vanish() { state_ = Gone; }

    const WalkMap& map_;
    Random& random_;

private:
    void next();
    void hop();
    void moveTo(Vec2 point, double seconds);
    void start(std::string_view movement);

    State state_ = Standing;
    double speed_;  // units of the layer a second
    const bool flies_;
    std::vector<MapPoint> path_;
    std::size_t walked_ = 0;  // cells of the path
    bool leaving_ = false;

    Vec2 place_, from_, to_;
    double time_ = 0, length_ = 0;  // of the present step or movement
    float height_ = 0;
    int facing_ = 0, started_ = 0;
    std::string_view movement_ = "gua";
};

// Works where something is built or cleared away: five blows, then from another side. Off duty it is at home, unseen.
class BuilderWalker : public Walker {
public:
    using Walker::Walker;

    void work(int building, Vec2 middle);      // the builder walks there
    void startFix(int building, Vec2 middle);  // the builder is there already
    void goHome(MapPoint door);
    bool atHome() const { return home_; }
    int job() const { return job_; }

    std::function<void()> struck;

protected:
    void arrived() override;
    void acted() override;

private:
    void fixTo();

    int job_ = 0, fixCount_ = 0;
    Vec2 middle_;
    bool home_ = true;
};

// Strolls, plays, rests and strolls on.
class VillagerWalker : public Walker {
public:
    using Walker::Walker;

protected:
    void arrived() override;
    void acted() override;
};
