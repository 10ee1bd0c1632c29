#pragma once

#include <optional>

#include "common/missing.h"
#include "player/army/army.h"

// Of troops and spells alike.
Cost priceOfUnits(const Village& village, int type, int count);
std::optional<ProductionStatus> currentWork(const Village& village, const ProductionQueue& queue, int building);
int secondsOfWork(const Village& village, const ProductionQueue& queue, int building);  // left in the whole queue

// A barracks gives at most one unit a second, and a finished one waits until the camps have room for it.
int getBarrackTotalCapacity(const Village& village, int serverId);
int getCurTrainingNum(const Village& village, const Barrack& barrack);  // housing that its queue takes
Missing canAddSoldier(const Village& village, int serverId, int type, int count);
void queueSoldiers(Village& village, int serverId, int type, int count);    // queues and pays
void unqueueSoldiers(Village& village, int serverId, int type, int count);  // takes out and pays back
std::optional<ProductionStatus> getCurTrainSoldier(const Village& village, const Barrack& barrack);

struct Delivery {
    int serverID = 0;  // of the barracks
    int type = 0, count = 0;
};
std::vector<Delivery> runProduce(Village& village);  // the finished units, which leave for the camps

int trainingSeconds(const Village& village, const Barrack& barrack);
Missing canFinishQueue(const Village& village, const Barrack& barrack);
std::vector<Delivery> finishQueue(Village& village, Barrack& barrack);  // the whole queue leaves at once

int getTotalTrainingHouseSpace(const Village& village);  // of all queues

// The buildings that windows page through: barracks, the spell factory, dark barracks, those under upgrade left out.
std::vector<int> getAllArmyBuildList(const Village& village);
// The next building of that list for a step of 1, the one before for -1, round the ends. 0 when `serverId` isn't
// listed.
int neighbourArmyBuild(const Village& village, int serverId, int step);
