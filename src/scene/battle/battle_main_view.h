#pragma once

#include <memory>

#include "battle/battle.h"
#include "scene/scene_view.h"

class BattlePanel;
class FightView;
class Game;
class GameManager;
class MapView;

// What all scenes of a fight share: it spends the frames' time in whole steps of the battle, and hands the events to
// the map and the panel. `AttackScene` lets the player lead the fight, `ReplayScene` plays a recording.
class BattleMainView : public SceneView {
public:
    ~BattleMainView() override;

    std::shared_ptr<Node> root() override { return root_; }
    const Battle& battle() const { return *battle_; }
    MapView& map();

protected:
    explicit BattleMainView(Game& theGame);

    void initBuild(const BattleSetup& setup, int land);  // in place of the fight before, if there was one
    void initBuildEnd(BattlePanel& panel);
    void tellEvents();
    void leaveScene();

    virtual bool runs() const = 0;  // false: the fight's time stands still
    virtual void frameShown(double seconds) = 0;
    virtual void follow(const BattleEvent& event) = 0;

    Game& game;
    std::unique_ptr<Battle> battle_;
    std::unique_ptr<FightView> view_;

private:
    void battleViewTick(double seconds);
    void showOnPanel(const BattleEvent& event);
    void showFigures();

    std::shared_ptr<Node> root_;
    BattlePanel* panel_ = nullptr;
    double unspent_ = 0;  // seconds, less than a step
    Loot onOffer_;
    std::optional<Loot> shownLoot_;
};

void registerBattleScenes(GameManager& manager);
