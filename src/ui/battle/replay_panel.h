#pragma once

#include <map>

#include "player/army/army.h"
#include "ui/battle/battle_panel.h"

class ListView;

// Over a recorded fight: both sides, the attacker's army, and the buttons that stop, speed up and leave it.
class ReplayPanel : public BattlePanel {
public:
    ReplayPanel(Game& theGame, Node& parent, const BattleRecord& attacker, const BattleRecord& defender);

    void updateBattleUI(const Loot& left, const Loot& taken) override;
    void showTroops(const Troops& left);  // a kind leaves the list with its last one
    void showPace(int timeScale, bool paused);
    void showEnd();

    Button &exit, &stop, &speed;

private:
    struct TroopCell {
        Widget* cell;
        int count;
    };
    void listArmy(const BattleRecord& attacker);

    ListView& army_;
    std::map<int, TroopCell> troops_;  // by type
};
