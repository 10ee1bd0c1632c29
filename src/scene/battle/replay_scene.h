#pragma once

#include "battle/battle_data.h"
#include "scene/battle/battle_main_view.h"
#include "ui/battle/replay_panel.h"

// A recorded fight, played again from its seed and its operations. It tells the server nothing.
class ReplayScene : public BattleMainView {
public:
    ReplayScene(Game& theGame, const ReplayData& replay);
    ~ReplayScene() override;

private:
    bool runs() const override { return startsIn_ <= 0 && !gamePause; }
    void frameShown(double seconds) override;
    void follow(const BattleEvent& event) override;

    void addSpeed();
    void stopVedio();
    void setTimeScale(int scale);

    ReplayPanel panel_;
    double startsIn_ = 0.5;  // seconds, once the mist has lifted
    int timeScale = 1;
    bool gamePause = false;
};
