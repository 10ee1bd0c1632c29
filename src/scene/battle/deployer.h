#pragma once

#include <functional>
#include <optional>

#include "battle/battle.h"
#include "core/lifetime.h"
#include "ui/battle/army_bar.h"

class FightView;
class Game;

// Turns the player's choice in the army bar and his fingers on the map into orders, and says why one is refused.
class Deployer {
public:
    Deployer(Game& game, Battle& battle, FightView& view, ArmyBar& bar);

    std::function<bool()> mayAct;  // false while the scene waits for something

    void step(double seconds);  // each frame
    void clickMapWithNothing(Vec2 layerPoint);
    bool canSend(ArmyTag tag) const;  // into the fight, now

    ArmyTag chooseSoldier = 0;

private:
    CellState stateOf(ArmyTag tag) const;
    Deed orderAt(Vec2 layerPoint) const;
    void soldListListener(ArmyTag tag);
    void give(const Deed& order);
    void offerExtraHero(const Deed& order);
    void explain(Forbidden reason);
    void followPress(double seconds);
    void pressDonw();

    Game& game_;
    Battle& battle_;
    FightView& view_;
    ArmyBar& bar_;
    double touchTime_ = 0;        // seconds that a finger has rested, or since the last troop of a held press
    std::optional<Vec2> heldAt_;  // on the map's layer, while a held press drops troops
    bool hasRunOut_ = false;      // the chosen troop has run out during this press
    Lifetime life_;
};
