#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "scene/card/card_figures.h"
#include "scene/card/card_map.h"
#include "scene/card/card_playback.h"
#include "scene/scene_view.h"
#include "ui/arena/card_battle_panel.h"

class Game;

// How the player likes to watch card battles; it lasts until he logs in anew.
struct CardBattleSettings {
    bool autoBattle = false;
    int speedBattle = 1;  // step 1 to 3
};

// What dungeon and arena share: it spends the frames in steps of the playback, and shows them on map and panel.
class CardBattleView : public SceneView {
public:
    ~CardBattleView() override;
    std::shared_ptr<Node> root() override { return root_; }
    const CardPlayback& playback() const { return playback_; }
    CardMap& map() { return map_; }

protected:
    CardBattleView(Game& game, const DungeonRow& dungeon, const std::function<CardPlayback(CardField)>& makePlayback);

    virtual void follow(const CardEvent& event) = 0;
    virtual void frameShown() {}

    Game& game;
    std::shared_ptr<Node> root_;
    CardMap map_;
    CardPlayback playback_;
    CardFigures figures_;
    CardBattlePanel panel_;

private:
    void battleViewTick(double seconds);
    void handOnEvents();
    void followFirstCard(double seconds);
    void revealFog();
    void showPace();

    double unspent_ = 0;
    std::optional<Vec2> lookedAt_;
};

DungeonRow dungeonRowOf(int dungeonId);  // a bare one for a dungeon that the table lacks
