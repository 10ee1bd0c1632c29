#pragma once

#include "common/missing.h"
#include "core/lifetime.h"
#include "player/building/storage_rules.h"
#include "scene/village/build_action.h"
#include "ui/common/page.h"
#include "ui/common/remedy.h"

class Game;
class Player;
class VillageMap;

// What the buttons under a selected building do, from the tap to the server. Most end the selection first.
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
    Missing upgradeUnlessLoss(int building, int moneyType);
    Missing upgradeAndCollect(int building, int moneyType);
    void showGathered(int building, const Purse& moved);
    void upgradeRow(BuildAction action);

    Player& player() const;
    void open(Opening page);
    void order(const Command& command, const std::string& offerTitle = "");  // offers what it lacks and repeats it
    void orderAndSelect(int building, Command command);                      // then selects the building again
    Missing selectUnless(Missing missing, int building);

    Game& game_;
    VillageMap& map_;
    Lifetime life_;
};
