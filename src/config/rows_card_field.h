#pragma once
#include <array>
#include <vector>

// Where a card battle takes place, in cells of the village grid. Row 101 stands in for dungeons without one.
struct CardFieldRow {
    int id = 0;                                            // dungeon
    int jq_start_pos = 0;                                  // the player's figures first stand around it
    std::vector<int> jq_card_battle_obs_pos;               // cells that nobody walks on
    std::vector<std::array<int, 2>> jq_card_battle_build;  // building type, cell
    std::vector<std::array<int, 3>> jq_card_battle_pos;  // a wave each: cell, Direction, pattern of jq_formation_config

    void read(auto& column) {
        column("id", id)("jq_start_pos", jq_start_pos)("jq_card_battle_obs_pos", jq_card_battle_obs_pos);
        column("jq_card_battle_build", jq_card_battle_build)("jq_card_battle_pos", jq_card_battle_pos);
    }
};
