#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "common/missing.h"
#include "config/tables.h"
#include "messages/common.h"
#include "player/army/production_queue.h"

struct Village;

// What the laboratory has taught the troops and spells, and what it may research next.
struct LabMgr {
    std::vector<p_technology> technologyList;  // by type; level 0: not activated yet
    int upgradeType = 0;                       // under research, 0 none
    double startTime = -1, endTime = -1;       // server seconds

    bool isBusy() const { return upgradeType && endTime >= 0; }
};

// A type that the laboratory doesn't know counts as level 1.
int getTechnologyLevelByType(const LabMgr& lab, int type);
void initTech(LabMgr& lab, const std::vector<p_technology>& levels);
void initTechInfoList(LabMgr& lab);  // every type that can be researched, at level 0

// What the best building of a kind can make: the troops and spells that the laboratory lists, in this order.
std::vector<int> researchable(int buildType);
const BuildRow* getMaxLevelConfigByBuildType(int buildType);

const SoldierRow* getSoldierInfo(const LabMgr& lab, int type);
const SpellRow* getSpellConfigInfo(const LabMgr& lab, int type);

struct NextTech {
    const LabRow* row = nullptr;  // of the next level, or of the present one when there is no next
    bool top = false;
};
NextTech getNextUpgradeTechInfo(const LabMgr& lab, int type);

double researchSeconds(const Village& village, const LabRow& row);
// A type at level 0 is activated by its first research, once the expedition that its row names has been passed.
Missing canActive(const Village& village, int type, bool dungeonPassed);
int activationDungeon(const LabMgr& lab, int type);  // to be passed first; 0: none, or active already
Missing canUpgradeTech(const Village& village, int type);
Missing beginResearch(Village& village, int type);
std::optional<ProductionStatus> getCurUpgradeTech(const Village& village);
int upgradeTechCompleted(Village& village);  // returns the new level
