#include "server/balance/trials.h"

#include <fmt/format.h>

#include <vector>

#include "battle/order/raider.h"
#include "battle/unit/unit_types.h"
#include "player/expedition/expedition_state.h"
#include "server/balance/armies.h"
#include "server/balance/follow.h"
#include "server/fight/opponents.h"
#include "server/fight/sides.h"

namespace server::balance {
namespace {

class Outcome {
public:
    void add(const Battle& battle) {
        ++fights_;
        destroyed_ += battle.battleBroke();
        stars_ += battle.battleStar();
        won_ += battle.battleStar() > 0;
    }
    double stars() const { return fights_ ? double(stars_) / fights_ : 0; }
    int percentWon() const { return fights_ ? 100 * won_ / fights_ : 0; }
    std::string text() const { return fmt::format("{:.1f} stars {:3} %", stars(), fights_ ? destroyed_ / fights_ : 0); }

private:
    int fights_ = 0, destroyed_ = 0, stars_ = 0, won_ = 0;
};

// All that the account can send: full camps of this mix, spells, and a hero for each hall.
BattleRecord armyOf(const Account& account, const Mix& mix) {
    const Village& village = account.village;
    BattleRecord army = x_cf_decode_p_role_battle_info(attackerSide(account));
    keepBestHeroes(army, heroAllowance(village.buildModel.buildList, 0).halls);
    army.troops = fullCamps(village, mix);
    army.spells = fullFactory(village);
    army.clanTroops.clear();
    return army;
}

using Villages = std::vector<BattleRecord>;

// The neighbours among whom a search picks.
Villages opponentsOf(World& world, const Account& account) {
    Villages villages;
    Account self = account;
    Session session(world, &self);
    pickOpponent(session, [&](const Account& other) {
        villages.push_back(x_cf_decode_p_role_battle_info(defenderSide(*world.accounts.current(other.id))));
        return true;
    });
    return villages;
}

Outcome attack(const BattleRecord& army, const Villages& villages, BATTLE_TYPE type = BATTLE_TYPE::Raid) {
    Outcome outcome;
    for (const BattleRecord& village : villages)
        for (int edge = 0; edge < mapEdges; ++edge) {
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
    fmt::print("{:17}{:20}{:20}{:20}{}\n", "town hall", "heroes alone", "camps alone", "both", "best kind alone");
    for (int townHall = 2; townHall <= neighbourLevels; ++townHall)
        for (const char* who : followedPlayers) {
            const auto account = accountOf(who, townHall);
            if (!account) continue;
            const Villages villages = opponentsOf(world, *account);
            const BattleRecord all = armyOf(*account, usualMix(account->village));
            Outcome best;
            int bestType = 0;
            for (const int type : fightingTroops(account->village)) {
                const Outcome outcome = attack({.troops = fullCamps(account->village, {{type}})}, villages);
                if (bestType && outcome.stars() <= best.stars()) continue;
                best = outcome;
                bestType = type;
            }
            fmt::print("{:2} {:14}{:20}{:20}{:20}{} ({})\n", townHall, who,
                       attack({.heroes = all.heroes}, villages).text(), attack({.troops = all.troops}, villages).text(),
                       attack(all, villages).text(), best.text(), bestType);
            std::fflush(stdout);
        }
}

void showTroops(World& world, int townHall) {
    for (const char* who : followedPlayers) {
        const auto account = accountOf(who, townHall);
        if (!account) continue;
        const Village& village = account->village;
        const Villages villages = opponentsOf(world, *account);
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
                const Villages village{{.buildings = expeditionVillage(row.id)}};
                line += fmt::format("  {}: heroes {}, all {}", who,
                                    attack({.heroes = all.heroes}, village, BATTLE_TYPE::Expedition).text(),
                                    attack(all, village, BATTLE_TYPE::Expedition).text());
            }
        fmt::print("{}\n", line);
    }
}

}  // namespace server::balance
