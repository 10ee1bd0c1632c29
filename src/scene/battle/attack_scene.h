#pragma once

#include <memory>
#include <optional>

#include "battle/battle_data.h"
#include "core/connection.h"
#include "core/lifetime.h"
#include "engine/node/target.h"
#include "messages/dungeon.h"
#include "scene/battle/battle_main_view.h"
#include "scene/battle/fight_reports.h"

class BattleHud;
class Deployer;
class ResultScreen;

// A fight that the player leads, against another's village or on an expedition: from scouting to the result.
class AttackScene : public BattleMainView, public Refills<BattleData>, public Receives<s2c_dungeon_result> {
public:
    AttackScene(Game& theGame, const BattleData& fight);
    AttackScene(Game& theGame, const s2c_dungeon_fight& expedition);
    ~AttackScene() override;

    bool refill(const BattleData& fight) override;  // the next target
    void receive(const s2c_dungeon_result& result) override;
    std::optional<Target> targetNamed(const std::string& name) override;

    // For the tutorial.
    int waitFactor = 1;                // 0 holds the scouting clock
    Target cellTarget(MapPoint cell);  // pressing it sends what is chosen there
    void bringIntoSight(MapPoint cell);
    // What the player should tap to go on: the cell, or first a troop or hero in the bar. None when all are sent.
    std::optional<Target> nextToTap(MapPoint cell);

private:
    bool runs() const override;
    void frameShown(double seconds) override;
    void follow(const BattleEvent& event) override;

    HeroAllowance ownHeroes() const;
    int newSeed() const;
    void open(const BattleSetup& setup, FightReports::Subject subject, int land);
    bool waits() const;
    void exitBtnListener();
    void giveUp();
    void battleEnd();
    void followServer();
    void breakOff();
    void closeFight();
    void showResultView(const BattleOutcome& outcome);
    void giveUpWaiting();
    void backHome();

    std::unique_ptr<FightReports> reports_;
    std::unique_ptr<BattleHud> hud_;
    std::unique_ptr<Deployer> deployer_;
    std::unique_ptr<ResultScreen> result_;
    Connection resultIsDue_;
    Lifetime life_;
};
