#pragma once

#include <span>
#include <vector>

#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "player/village.h"

// Everything that a player does to the buildings. A deed checks, pays and changes the village, or says what is missing
// and changes nothing. The client does it at once and asks the server, which does the same.

Missing placeBuilding(Village& village, int buildType, int pos, int serverId);
Missing moveBuildings(Village& village, std::span<const p_building_pos> places);  // all or none; they may swap places

// Paid with the resource that the row names. For walls, which gold and water both can pay, `moneyType` chooses.
// Producers and the clan castle are collected first.
Missing startUpgrade(Village& village, int serverId, int moneyType = 0, Purse* moved = nullptr);
Missing raiseWalls(Village& village, std::span<const int> walls, int moneyType);
Cost lineWallPrice(const Village& village, std::span<const int> walls, int moneyType);
std::vector<int> upgradableWalls(const Village& village, std::span<const int> walls);
// What the storages can't take of what lies in the clan castle, or of what a queue gives back. Nothing while the
// upgrade can't be paid.
Purse lossOfUpgrade(const Village& village, int serverId);

Missing startRemoval(Village& village, int serverId);
Missing stopUpgrade(Village& village, int serverId);
Missing stopRemoval(Village& village, int serverId);
Cost refundOf(const BuildRecord& record);           // when its job is stopped: half of an upgrade, all of a removal
int finishPrice(const BuildRecord& record);         // gems, for the job that runs
Missing finishJob(Village& village, int serverId);  // finishes it now

void raiseLevel(BuildRecord& record);  // ends an upgrade: the building has its next level

// Of producers and the clan castle. What lies in a storage is the player's already.
bool holdsGoods(const BuildRecord& record);
Missing collect(Village& village, int serverId, Purse* moved = nullptr);  // adds to `moved`

std::vector<int> boostable(const Village& village, int buildType);       // all that "boost all" means
int boostPrice(const Village& village, std::span<const int> buildings);  // gems
Missing startBoosts(Village& village, std::span<const int> buildings);

std::vector<int> getAllBrokeBombList(const Build_Model& model);
Missing mend(Village& village, std::span<const int> buildings);  // re-arms traps, mends the castle, reloads towers
Missing switchAttackMode(Village& village, int serverId);

Purse tombstoneGain(const Build_Model& model);
void clearTombstones(Village& village);
