#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "battle/shots.h"

class FightEffects;
class Figure;

// All that is in the air: arrows, balls, shells, rockets, fire and beams. Their figures are used again and again.
class ShotViews {
public:
    ShotViews(FightEffects& effects, const BattleField& field) : effects_(effects), field_(field) {}

    void follow();  // after steps of the fight
    void draw(float between);
    void clear();

    struct Look {
        std::string_view file, movement = "run";
        float scale = 1;
        float arc = 0;                   // above the straight way, at its middle
        float liftFrom = 0, liftTo = 0;  // above the points that the fight knows
        float swell = 0;                 // how much larger it is at the middle of its way
        bool isBeam = false;
    };

private:
    struct Shown {
        Look look;
        Figure* figure = nullptr;
        ShotInFlight shot;
        bool flies = false;
    };
    Figure& take(const Look& look);
    void dropLanded();

    FightEffects& effects_;
    const BattleField& field_;
    std::vector<ShotInFlight> listed_;
    std::unordered_map<int, Shown> shown_;                    // by the shot's id
    std::map<std::string_view, std::vector<Figure*>> spare_;  // by file; hidden
};
