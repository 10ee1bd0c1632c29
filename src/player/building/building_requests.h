#pragma once

#include <span>

#include "player/building/building_deeds.h"
#include "player/player.h"

// What the player does to his own buildings: at once on the client, then on the server. Each function answers with what
// is missing, and then it has changed nothing.

Missing pushNewBuild(Player& player, int buildType, int pos);  // the event BuildingAdded names the new building
Missing moveBuilds(Player& player, std::span<const p_building_pos> places);
Missing upgradeBuild(Player& player, int serverId, int moneyType = 0, Purse* moved = nullptr);  // ends a boost, too
Missing upgradeLineWall(Player& player, std::span<const int> walls, int moneyType);
Missing cancelBuildUpgrade(Player& player, int serverId);
Missing removeBuild(Player& player, int serverId);
Missing cancelRemoveBuild(Player& player, int serverId);
Missing completedBuild(Player& player, int serverId);
Missing gatherResourse(Player& player, int serverId, Purse* moved = nullptr);
Missing accelerate(Player& player, int serverId, bool all = false);
Missing fixCombBuild(Player& player, std::span<const int> buildings);  // traps, the castle, a tower's ammunition
Missing fixAllCombBuild(Player& player);
Missing changeBuildAttackType(Player& player, int serverId);
void send_remove_tomb(Player& player);

// The server counts a job from when it gets the order. Until it has answered, no time passes for the job here: call
// this before the seconds are counted.
void holdUnansweredJobs(Player& player, int seconds);

void registerBuildingHandlers(Handlers& handlers, Player& player);
