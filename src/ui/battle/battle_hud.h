#pragma once

#include "battle/battle_setup.h"
#include "player/building/storage_rules.h"
#include "ui/battle/army_bar.h"
#include "ui/battle/battle_panel.h"

// Over a fight that the player leads: whom he attacks and for what, his army, and the ways out.
class BattleHud : public BattlePanel {
public:
    BattleHud(Game& theGame, Node& parent, const BattleSetup& setup);

    void showFighting();  // the scouting is over
    void showOwnPurse();  // as the account has it before the loot
    void showGems(int gems);
    void updateBattleUI(const Loot& left, const Loot& taken) override;

    ArmyBar army;
    Button &exit, &next;

private:
    void initPersonInfo(const BattleSetup& setup);
    void showStores(const Loot& taken);

    Label& gems_;
    Purse held_{}, room_{};
};
