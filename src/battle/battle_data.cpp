/*
 * Turns the server's fight and replay messages into the plain data that a battle is set up from.
 * Both ways turn a raid with stakes into an ordinary raid, so later code doesn't meet that type.
 */
#include "battle/battle_data.h"

#include "battle/battle_setup.h"

BattleData battleOf(const s2c_fight_data& fight) {
    BattleData battle{.key = fight.key,
                      .battle_type = fight.battle_type,
                      .attacker = {},
                      .defender = {},
                      .stakes = {},
                      .openSeconds = fight.open_seconds};
    // An attacker without a role id counts as absent too.
    if (fight.attacker && fight.attacker->role_id) battle.attacker = x_cf_decode_p_role_battle_info(*fight.attacker);
    battle.defender = x_cf_decode_p_role_battle_info(fight.defender);
    // Stakes are read for this type alone; for others the map stays empty, whatever ext_data
    // holds.
    if (fight.battle_type != raidWithStakes) return battle;
    battle.battle_type = static_cast<int>(BATTLE_TYPE::Raid);
    for (const auto& [side, trophies] : fight.ext_data) battle.stakes[side] = trophies;
    return battle;
}

ReplayData replayOf(const s2c_replay_fight_vedio& replay) {
    return {
        .battle_type = replay.battle_type == raidWithStakes ? static_cast<int>(BATTLE_TYPE::Raid) : replay.battle_type,
        .attacker = x_cf_decode_p_role_battle_info(replay.attacker),
        .defender = x_cf_decode_p_role_battle_info(replay.defender),
        .op_data = replay.op_data,
        .duration = replay.duration,
        .rand_seed = replay.rand_seed};
}
