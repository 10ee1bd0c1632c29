#pragma once

#include <cstdint>
#include <map>
#include <vector>

struct ExpeditionRow;

// How far a player has come on the expeditions, and what he has spent today. Client and server keep the same record
// and change it with the same functions; expedition_rules.h answers what it allows.

namespace DungeonType {  // the `type` of an expedition; the map shows the first two
enum : int { Normal = 1, Elite, Active, WorldBoss, Expedition };
}

bool isOnTheMap(const ExpeditionRow& expedition);

constexpr std::int64_t INVALID_RECOVER_TIME = -1;
constexpr int mostExpeditionStars = 3;

struct DungeonMgr {
    std::map<int, int> passedDungeonList;             // best stars by expedition
    std::map<int, int> dungeonCountList;              // today's victories and swept runs by expedition
    std::vector<int> sectionList;                     // chapters whose chest has been taken
    int curEnergy = 0;                                // purchases and gifts may lift it above the maximum
    std::int64_t recoverTime = INVALID_RECOVER_TIME;  // server time from which the next point of energy counts
    int usedFreeTrustCount = 0;                       // free sweeps of today

    static void each(auto& self, auto&& field) {
        field("passedDungeonList", self.passedDungeonList);
        field("dungeonCountList", self.dungeonCountList);
        field("sectionList", self.sectionList);
        field("curEnergy", self.curEnergy);
        field("recoverTime", self.recoverTime);
        field("usedFreeTrustCount", self.usedFreeTrustCount);
    }
};

int maxEnergy(int vipLevel);
int energyPurchasesADay(int vipLevel);
int energyPrice(int boughtToday);  // in gems

bool recoverEnergy(DungeonMgr& state, int vipLevel, std::int64_t now);  // true: it has grown

void modifyExpeditionStar(DungeonMgr& state, int id, int stars);  // keeps the best result
void addEnterExpedition(DungeonMgr& state, int id, int stars);    // after a fight; a lost one uses up no entry

enum class RunKind { Fought = 1, Swept };
void EnterDungeonSucceed(DungeonMgr& state, int vipLevel, int id, int times, RunKind kind);
int freeSweepsLeft(const DungeonMgr& state, int vipLevel);

// Clears today's counts, except for expeditions that aren't on the map.
void startExpeditionDay(DungeonMgr& state);
