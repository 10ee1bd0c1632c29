#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "messages/slave.h"
#include "player/army/army.h"

class Handlers;
class Player;

// Masters and vassals. The server settles every rule; the client keeps the relations of the own account.

using SlaveRelation = p_slave_relation;  // `level` and `fp` are those of the other player
using SlaveEvent = p_slave_event;
enum SlaveEventType { CONQUEST_EVENT = 1, REVOLT_EVENT, RELEASE_EVENT };  // a rescue counts as a revolt
constexpr int starsThatConquer = 3, townHallForConquest = 3;

struct Conquest {
    std::optional<SlaveRelation> masterInfo;
    std::vector<SlaveRelation> slaveList;    // as they came
    std::vector<SlaveEvent> slaveEventList;  // the oldest first
    int slaveFindTimes = 1;                  // the next search's number; the search window begins again with 1
    int showTishiCount = 0;                  // events that came since the log was last opened
};

const SlaveRelation* getSlaveData(const Player& player, std::int64_t slaveId);  // null: not his vassal
bool hasRoomForVassal(const Player& player);
int stationedHousing(const std::vector<p_troop_info>& troops);
bool hasTaxes(const SlaveRelation& relation);
std::vector<p_goods> taxesOf(const SlaveRelation& relation);
void setShowTishi(Player& player, int unseenEvents);

// What happened, as this player would tell it. Empty for an event that isn't his business.
struct EventWord {
    std::string text;
    bool isName = false;
};
std::vector<EventWord> wordsOf(const SlaveEvent& event, std::int64_t reader);

void send_release_slave(Player& player, std::int64_t slaveId);
void send_get_resource(Player& player, std::int64_t slaveId);  // the purses rise when the server says so

void registerConquestHandlers(Handlers& handlers, Player& player);
