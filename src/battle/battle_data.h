#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "messages/fight.h"
#include "player/battle_record.h"

// The server's messages that open a fight or a replay, decoded.

struct BattleData {
    std::int64_t key = 0;
    int battle_type = 1;                   // 1 raid, 2 clan war, 3 revenge, 5 conquest, 6 and 7 revolts
    std::optional<BattleRecord> attacker;  // absent: the same as against the last opponent
    BattleRecord defender;
    std::map<int, int> stakes;  // trophies for 1 the attacker, 2 the defender; empty: both sides' trophies decide
    std::optional<int> openSeconds = {};  // until the server closes the fight
};

struct ReplayData {
    int battle_type = 1;
    BattleRecord attacker, defender;
    std::string op_data;  // operations joined by ";"
    int duration = 0;
    int rand_seed = 0;
};

constexpr int raidWithStakes = 4;  // as battle_type of a message; it is fought as a plain raid

BattleData battleOf(const s2c_fight_data& fight);
ReplayData replayOf(const s2c_replay_fight_vedio& replay);
