#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "build/map_art.h"
#include "engine/layout/bind.h"
#include "ui/battle/battle_outcome.h"
#include "ui/hud/running_number.h"

class Game;

// Over the ruins of a fight: its stars, what it has brought and what it has cost.
class ResultScreen {
public:
    ResultScreen(Game& game, Node& parent, const BattleOutcome& outcome, std::function<void()> backHome);
    ~ResultScreen();

private:
    void showLoot(const BattleOutcome& outcome);
    void showLeagueBonus(const BattleOutcome& outcome);
    void showExpedition(const BattleOutcome& outcome);
    void showHero(int slot, const Hero& hero, int experience);
    void showArmy(const Troops& used);
    void countUp(const char* label, int number);
    void shine();
    void throwStar(int number);

    Game& game_;
    MapArt art_;
    std::shared_ptr<Widget> root_;
    const Bind bind_;
    std::vector<std::unique_ptr<RunningNumber>> numbers_;
};
