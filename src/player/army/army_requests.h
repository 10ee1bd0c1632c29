#pragma once

#include "messages/building.h"
#include "player/army/spells.h"
#include "player/army/training.h"
#include "player/player.h"

// What the own account asks of its army buildings. The barracks queue troops, and pay for them, when the server has
// agreed; everything else happens at once.

Missing mayTrain(const Player& player, int serverId, int type, int count);  // besides those on their way
Missing trainSoldiers(Player& player, int serverId, int type, int count);
Missing cancelTraining(Player& player, int serverId, int type, int count);
Missing quickCompleted(Player& player, int serverId);  // the whole queue, for gems

// What a finger that stays takes out of a queue, unit by unit. The server hears of all of them when it lifts.
struct HeldCancel {
    int serverId = 0, type = 0, count = 0;
    int cameBack = 0;  // of their price
};
Missing cancelOneMore(Player& player, int serverId, int type);
void tellCancelled(Player& player);

Missing addCreateSpell(Player& player, int type, int count = 1);
Missing removeCreateSpell(Player& player, int type, int count = 1);
Missing quickCompletedSpells(Player& player);

Missing upgradeTech(Player& player, int type);
Missing quickCompletedTech(Player& player);

// As holdUnansweredJobs, for a research and the first spell of a queue. Troops are queued with the answer.
void holdUnansweredWork(Player& player, int seconds);

// The server's queues replace those that the client has reckoned.
void setTrainInfo(Player& player, const std::vector<p_train_queue>& queues);

void registerArmyHandlers(Handlers& handlers, Player& player);
