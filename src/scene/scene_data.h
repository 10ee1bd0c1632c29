#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "player/battle_record.h"

// What `runScene` hands to a scene, by its type.

struct BattleData {  // Battle
    std::int64_t key = 0;
    int battle_type = 1;  // 1 raid, 2 clan war, 3 revenge, 5 conquest, 6 and 7 revolts
    std::optional<BattleRecord> attacker;
    BattleRecord defender;
    std::map<int, int> stakes;  // trophies named by the server for 1 the attacker, 2 the defender; otherwise reckoned
};

struct ReplayData {  // Replay
    int battle_type = 1;
    BattleRecord attacker, defender;
    std::string op_data;  // operations joined by ";"
    int duration = 0;
    int rand_seed = 0;
};

struct ScoutData {  // ClanWarScouting
    std::int64_t role_id = 0;
    BuildList buildings;  // without what is hidden
    std::vector<p_guard_hero> heroes;
    std::vector<std::int64_t> enemies;  // the roster that it was opened from
    std::int64_t battle_id = 0;
};

// Expedition: s2c_dungeon_fight. CardArenaBattle: s2c_card_pvp_battle. Visit: none, the visited player is the game
// manager's `currentPlayer`.
