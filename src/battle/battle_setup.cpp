/*
 * Builds the setup of a fight from one of three sources: a fight against a village, an expedition
 * or a recording. Each overload copies both sides, the type and the seed. Only the first also
 * works out the trophy stakes, either from those named in the fight data or from the trophies of
 * both sides. The helpers at the end turn stakes and stars into a change of trophies.
 */
#include "battle/battle_setup.h"

#include <algorithm>
#include <cmath>

#include "common/level_row.h"
#include "messages/dungeon.h"

namespace {

// Going through 32 bits keeps a negative number from being sign-extended: -1 becomes 4294967295,
// not the largest 64-bit value.
std::uint64_t seedOf(int number) { return static_cast<std::uint32_t>(number); }

TrophyStakes stakesOf(const BattleData& fight, const BattleSetup& setup) {
    if (fight.stakes.empty()) return trophyStakes(setup.battleType, setup.attacker.trophies, setup.defender.trophies);
    // Side 1 holds what the attacker can win and side 2 what he can lose. A side that is not named
    // counts as 0, and the computed stakes are not used to fill it.
    const auto named = [&](int side) { return fight.stakes.contains(side) ? fight.stakes.at(side) : 0; };
    return {named(1), named(2)};
}

}  // namespace

HeroAllowance heroAllowance(const BuildList& ownVillage, int gems) {
    // A hall of level 0 doesn't count, so it allows no hero.
    const auto isHall = [](const auto& entry) { return entry.second.bId == HERO_HALL && entry.second.lev > 0; };
    return {static_cast<int>(std::ranges::count_if(ownVillage, isHall)), gems};
}

BattleSetup battleSetupOf(const BattleData& fight, int seed, HeroAllowance heroes) {
    BattleSetup setup{.attacker = fight.attacker.value_or(BattleRecord{}),
                      .defender = fight.defender,
                      .battleType = static_cast<BATTLE_TYPE>(fight.battle_type),
                      .seed = seedOf(seed),
                      .heroes = heroes};
    // Must come after the setup is filled, because the stakes may be computed from its battle type
    // and trophies.
    setup.stakes = stakesOf(fight, setup);
    return setup;
}

BattleSetup battleSetupOf(const s2c_dungeon_fight& expedition, int seed, HeroAllowance heroes) {
    const p_role_battle_info army{
        .troop_lst = expedition.troop, .clan_troop_lst = expedition.clan_troop, .hero_lst = expedition.hero_lst};
    return {.attacker = x_cf_decode_p_role_battle_info(army),
            .defender = {.buildings = expeditionVillage(expedition.dungeon_id)},
            .battleType = BATTLE_TYPE::Expedition,
            .seed = seedOf(seed),
            .heroes = heroes};
}

// The clamp is for fights of full length: they report one second more than they had.
BattleSetup battleSetupOf(const ReplayData& replay) {
    return {.attacker = replay.attacker,
            .defender = replay.defender,
            .battleType = static_cast<BATTLE_TYPE>(replay.battle_type),
            .seed = seedOf(replay.rand_seed),
            .battleTime = std::clamp(replay.duration, 0, fullBattleTime),
            .isVedio = true};
}

Loot lootOnOffer(const BattleSetup& setup) {
    Loot all;
    for (const auto& [id, record] : setup.defender.buildings) all += {record.gold, record.water, record.oil};
    return all;
}

BuildList expeditionVillage(int dungeonId) {
    constexpr int bullets = 5000;
    const auto* village = g_CSVHashConfig.jq_fb_map.find(dungeonId);
    if (!village) village = g_CSVHashConfig.jq_fb_map.find(1);
    BuildList buildings;
    if (!village) return buildings;
    for (const auto& [rowId, cell] : village->buildInfo) {
        // Ids run from 1 in the order of the village's rows. The size grows by one with each
        // entry, so no id is used twice.
        const int id = static_cast<int>(buildings.size()) + 1;
        buildings[id] = {
            .serverId = id, .bId = typeOfRow(rowId), .pos = cell, .lev = levelOfRow(rowId), .bulletCount = bullets};
    }
    return buildings;
}

TrophyStakes trophyStakes(BATTLE_TYPE battleType, int attackersTrophies, int defendersTrophies) {
    constexpr int evenStake = 30, most = 45;
    constexpr double trophiesAStep = 35;
    if (!movesTrophies(battleType)) return {};
    const auto stake = [](double ahead) {
        // Each 35 trophies of lead lower the stake by one. An attacker who is 70 ahead can win 28
        // and lose 32, and equal sides play for 30 each. Rounding goes down, so a lead of 10 gives
        // 29 and 30. The clamp keeps the stake between 1 and 45, however far apart the sides are.
        return static_cast<int>(std::clamp(std::floor(evenStake - ahead / trophiesAStep), 1.0, double{most}));
    };
    const double ahead = double(attackersTrophies) - defendersTrophies;
    return {stake(ahead), stake(-ahead)};
}

// Multiplying before dividing matters in whole numbers: a stake of 28 with two stars gives 56 / 3
// = 18, while 2 / 3 alone would be 0.
int trophiesWon(TrophyStakes stakes, int stars) { return stars > 0 ? stakes.win * stars / 3 : -stakes.loss; }

// With 12 trophies held, a loss of 30 becomes -12. A gain passes unchanged.
int trophyChange(int won, int held) { return std::max(won, -held); }
