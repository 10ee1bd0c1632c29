#pragma once

#include <memory>
#include <string>
#include <vector>

#include "build/build_view.h"

class Build_Class;
class FightEffects;
struct Loot;

// A building of a fight as it is seen and heard: it follows its `Build_Class`, and is told what happens to it.
class FightingBuilding {
public:
    FightingBuilding(FightEffects& effects, const Build_Class& building, std::string land);

    void draw(float between, double seconds);  // each frame; `between` the last two steps, 0 to 1
    void setJoint(int joint);
    Vec2 middle() const;  // of its body

    void reveal();
    void aim();
    void fire();
    void shotLanded(Vec2 at);
    void hit();
    void freeze();
    void looted();
    void targeted();
    void fall();

private:
    BuildLook look() const;
    void appear();
    void showTint();
    void showLife();
    void showFlames();
    void goOff();
    void crumble();
    void collapse();
    void layRuins();
    float side() const;

    FightEffects& effects_;
    const Build_Class& building_;
    const std::string land_;
    const bool isBuiltOn_;  // a fence stands around it
    const int firstLoot_;
    std::unique_ptr<BuildView> view_;  // none while it is hidden
    std::vector<std::shared_ptr<Figure>> flames_;
    float top_ = 0;  // above its foot
    Color tint_;
    double time_ = 0, hitAt_, spilledAt_, targetedAt_;  // seconds since the fight was shown
};
