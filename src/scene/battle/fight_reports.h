#pragma once

#include <cstdint>

#include "battle/battle.h"
#include "ui/battle/battle_outcome.h"

class Game;

// Tells the server what happens in a fight that the player leads, and books it in the account at once. The totals that
// the server sends afterwards replace what was booked.
class FightReports {
public:
    struct Subject {
        std::int64_t key = 0;  // of a fight against a player
        int expedition = 0;
    };
    FightReports(Game& game, Battle& battle, Subject subject) : game_(game), battle_(battle), subject_(subject) {}
    ~FightReports();

    void follow(const BattleEvent& event);
    BattleOutcome outcome() const;  // after the end

private:
    bool isExpedition() const { return battle_.setup().battleType == BATTLE_TYPE::Expedition; }
    int trophies() const;
    void sendBattleOp(const Operation& operation);
    void takeFromArmy(const Deed& deed);
    void battleEnd();
    void sendBattleResult();
    void countHeroData();

    Game& game_;
    Battle& battle_;
    const Subject subject_;
};
