#pragma once

#include <any>

#include "common/missing.h"
#include "core/lifetime.h"
#include "ui/common/remedy.h"

class Game;
class Player;
class VillageMap;

// Buttons of the bar under a selected building, by the numbers that the design tables know them by.
enum class BuildAction {
    Info = 1,
    Boost = 2,
    BoostAll = 3,
    Upgrade = 4,
    Collect = 5,
    Remove = 6,
    Clan = 7,
    Research = 8,
    Train = 9,
    ChooseRow = 10,
    FinishNow = 11,
    CancelUpgrade = 12,
    CancelRemoval = 14,
    BoostLeft = 15,
    Spells = 16,
    Rearm = 17,
    RearmAll = 18,
    RequestTroops = 19,
    Reload = 23,
    SwitchAttack = 24,
    UpgradeWithWater = 25,
    RotateRow = 26,
    UpgradeRowWithGold = 27,
    UpgradeRowWithWater = 28,
    UpgradeWithGold = 29,
    Repair = 30,
    Garrison = 31,
    Smithy = 32,
    UpgradeEquipment = 34,
    DevelopHero = 35,
};

// What the buttons do, from the tap to the server. Most end the selection first.
class BuildingCommands {
public:
    BuildingCommands(Game& game, VillageMap& map) : game_(game), map_(map) {}

    void clickBuildMenu(BuildAction action);  // on what is selected

    Missing upgrade(int building, int moneyType);
    Missing finishNow(int building);
    Missing cancel(int building);  // an upgrade (it asks first) or a removal
    void gather(int building);

private:
    bool clickWhileSelected(BuildAction action, int building);  // false: the selection ends before the deed
    void openWindow(BuildAction action, int building);
    bool requestTroops();
    void boost(int building, bool all);
    void offerToFinish(int building);
    void upgradeRow(int moneyType);

    Player& player() const;
    void open(const char* page, std::any parameter = {});
    void order(Command command);                         // offers what it lacks and repeats it
    void orderAndSelect(int building, Command command);  // its bar is shown again
    Missing selectUnless(Missing missing, int building);

    Game& game_;
    VillageMap& map_;
    Lifetime life_;
};
