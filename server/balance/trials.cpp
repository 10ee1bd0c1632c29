/*
 * Fights out battles with the accounts of followed players and of neighbours, and prints tables of
 * how they end. An account is turned into a BattleRecord, whole or in parts, such as its heroes
 * alone. attack then sends that army against each village in a list, from each edge of the map,
 * and gathers the results in one Outcome, whose text fills a cell of the table. A player without
 * an account for a town hall is left out of the tables.
 */
#include "server/balance/trials.h"

#include <fmt/format.h>

#include <utility>
#include <vector>

#include "battle/order/raider.h"
#include "battle/unit/unit_types.h"
#include "player/building/grown_village.h"
#include "player/expedition/expedition_state.h"
#include "server/balance/armies.h"
#include "server/balance/follow.h"
#include "server/fight/sides.h"
#include "server/neighbour/neighbours.h"

namespace server::balance {
namespace {

class Outcome {
public:
    // One star is enough for a win. Fights with 3 and 0 stars that destroyed 100 and 40 percent
    // read as 1.5 stars and 70 %, with one of the two lost. Before the first fight the averages
    // are 0, so nothing is divided by zero.
    void add(const Battle& battle) {
        ++fights_;
        destroyed_ += battle.battleBroke();
        stars_ += battle.battleStar();
        won_ += battle.battleStar() > 0;
    }
    double stars() const { return fights_ ? double(stars_) / fights_ : 0; }
    int lost() const { return fights_ - won_; }
    std::string text() const { return fmt::format("{:.1f} stars {:3} %", stars(), fights_ ? destroyed_ / fights_ : 0); }

private:
    int fights_ = 0, destroyed_ = 0, stars_ = 0, won_ = 0;
};

// All that the account can send: full camps of this mix, spells, and a hero for each hall.
BattleRecord armyOf(const Account& account, const Mix& mix) {
    const Village& village = account.village;
    // The account's own side is only the starting point: its troops and spells are replaced by
    // full ones, so the result doesn't depend on what happened to be trained when the account was
    // kept. Clan troops go, as they aren't his own.
    BattleRecord army = x_cf_decode_p_role_battle_info(attackerSide(account));
    keepBestHeroes(army, heroAllowance(village.buildModel.buildList, 0).halls);
    army.troops = fullCamps(village, mix);
    army.spells = fullFactory(village);
    army.clanTroops.clear();
    return army;
}

using Villages = std::vector<BattleRecord>;

Villages neighboursAt(World& world, int townHall) {
    Villages villages;
    // The neighbours are read as defenders here; showDefences uses the same accounts as attackers.
    for (int which = 0; which < neighboursEachLevel; ++which)
        villages.push_back(
            x_cf_decode_p_role_battle_info(defenderSide(*world.accounts.current(neighbourOf(townHall, which)))));
    return villages;
}

Outcome attack(const BattleRecord& army, const Villages& villages, BATTLE_TYPE type = BATTLE_TYPE::Raid) {
    Outcome outcome;
    for (const BattleRecord& village : villages)
        for (int edge = 0; edge < mapEdges; ++edge) {
            // The edge is also the seed, so each army meets a village with the same seeds. Two
            // armies can thus be compared, and a table comes out the same when it is printed again
            // from the same accounts.
            Battle battle({.attacker = army, .defender = village, .battleType = type, .seed = std::uint64_t(edge)});
            raidFrom(battle, edge);
            outcome.add(battle);
        }
    return outcome;
}

// Beside the others a wall breaker and a healer only help.
std::vector<int> fightingTroops(const Village& village) {
    std::vector<int> types = troopsKnown(village);
    std::erase_if(types, [](int type) { return type == WALL_BREAKER || type == HEALER; });
    return types;
}

}  // namespace

void showRaids(World& world) {
    constexpr std::pair<const char*, Stay> stays[]{
        {"busy", Stay::Begins}, {"daily", Stay::Begins}, {"busy", Stay::Middle}, {"daily", Stay::Middle}};
    fmt::print("{:17}{:20}{:20}{:20}{}\n", "town hall", "heroes alone", "camps alone", "both", "best kind alone");
    for (int townHall = 2; townHall <= neighbourLevels; ++townHall)
        for (const auto& [who, when] : stays) {
            const auto account = accountOf(who, townHall, when);
            if (!account) continue;
            const Villages villages = neighboursAt(world, townHall);
            const BattleRecord all = armyOf(*account, usualMix(account->village));
            Outcome best;
            int bestType = 0;
            for (const int type : fightingTroops(account->village)) {
                // Full camps of a single kind, without heroes or spells, so that kinds are
                // compared on their own.
                const Outcome outcome = attack({.troops = fullCamps(account->village, {{type}})}, villages);
                // The first kind is taken even if it wins no star, because bestType is still 0.
                // After that only more stars replace it; on a tie the earlier kind stays.
                if (bestType && outcome.stars() <= best.stars()) continue;
                best = outcome;
                bestType = type;
            }
            // The last of the three attacks brings spells too, which the two before it lack, so it
            // can differ from the sum of both.
            fmt::print("{:2} {:14}{:20}{:20}{:20}{} ({})\n", townHall,
                       fmt::format("{}{}", who, when == Stay::Middle ? ", later" : ""),
                       attack({.heroes = all.heroes}, villages).text(), attack({.troops = all.troops}, villages).text(),
                       attack(all, villages).text(), best.text(), bestType);
            // The fights take time, so each row is shown as soon as it is ready.
            std::fflush(stdout);
        }
}

// Nobody guards these villages, and their clan castles are empty.
void showDefences(World& world) {
    fmt::print("{:11}{:14}{}\n", "town hall", "fully built", "half-built");
    for (int townHall = 2; townHall <= neighbourLevels; ++townHall) {
        Account full;
        growVillage(full.village, townHall);
        Account half = full;
        // The flag flips with each building other than the town hall: the first goes, the second
        // stays, and so on. Of five such buildings the first, third and fifth are removed and two
        // are left.
        bool stays = false;
        std::erase_if(half.village.buildModel.buildList,
                      [&](const auto& entry) { return entry.second.bId != TOWN_HALL && (stays = !stays); });
        const auto percentHeld = [&](const Account& account) {
            const Villages village{x_cf_decode_p_role_battle_info(defenderSide(account))};
            // held counts attacks that won no star, over all visitors, strengths and edges. If 3
            // of 8 attacks fail, 37 percent is printed, as the division drops the rest.
            int held = 0, visits = 0;
            for (int which = 0; which < neighboursEachLevel; ++which)
                for (int percent = leastBrought; percent <= mostBrought; percent += 10) {
                    const Account& visitor = *world.accounts.current(neighbourOf(townHall, which));
                    p_role_battle_info side = attackerSide(visitor);
                    // The share is cut from the side before it is decoded, and the heroes are
                    // limited to the visitor's halls afterwards.
                    keepPart(side, percent);
                    BattleRecord army = x_cf_decode_p_role_battle_info(side);
                    keepBestHeroes(army, heroAllowance(visitor.village.buildModel.buildList, 0).halls);
                    held += attack(army, village).lost();
                    visits += mapEdges;
                }
            return 100 * held / visits;
        };
        fmt::print("{:2}{:13} %{:13} %\n", townHall, percentHeld(full), percentHeld(half));
        std::fflush(stdout);
    }
}

void showTroops(World& world, int townHall) {
    for (const char* who : followedPlayers) {
        const auto account = accountOf(who, townHall);
        if (!account) continue;
        const Village& village = account->village;
        const Villages villages = neighboursAt(world, townHall);
        // The usual mix is the yardstick for the single kinds below it; neither brings heroes or
        // spells.
        fmt::print("town hall {} {}, mixed camps: {}\n", townHall, who,
                   attack({.troops = fullCamps(village, usualMix(village))}, villages).text());
        for (const int type : fightingTroops(village))
            fmt::print("  {:3} of level {} alone: {}\n", type, getTechnologyLevelByType(village.labMgr, type),
                       attack({.troops = fullCamps(village, {{type}})}, villages).text());
    }
}

void showExpeditions() {
    for (const ExpeditionRow& row : g_CSVConfig.expedition) {
        if (!isOnTheMap(row)) continue;
        std::string line = fmt::format("{:4} at town hall {:2}:", row.id, row.require_halltown);
        for (const char* who : followedPlayers)
            if (const auto account = accountOf(who, std::max(row.require_halltown, 2))) {
                const BattleRecord all = armyOf(*account, usualMix(account->village));
                // The defender consists of buildings alone, and the list holds one village, so
                // each figure is an average over the map's edges only.
                const Villages village{{.buildings = expeditionVillage(row.id)}};
                line += fmt::format("  {}: heroes {}, all {}", who,
                                    attack({.heroes = all.heroes}, village, BATTLE_TYPE::Expedition).text(),
                                    attack(all, village, BATTLE_TYPE::Expedition).text());
            }
        fmt::print("{}\n", line);
    }
}

}  // namespace server::balance
