// Fights without a screen, for whoever tunes the design tables.
#include <fmt/format.h>

#include <filesystem>
#include <iostream>
#include <string>

#include "battle/order/raider.h"
#include "config/csv_cell.h"
#include "core/command_line.h"
#include "core/log.h"
#include "player/expedition/expedition_state.h"
#include "server/balance/armies.h"
#include "server/balance/cards.h"
#include "server/fight/sides.h"
#include "server/neighbour/neighbours.h"

namespace {

using namespace server;
using namespace server::balance;

constexpr std::string_view usage =
    "Run it from the project's root:\n"
    "  balance raids           a mixed army against villages of its own town hall, with and without heroes and spells\n"
    "  balance troops 7 9      at these town halls: each kind of troop added to a plain army, and alone\n"
    "  balance expeditions     each expedition against the army of the town hall that it asks for\n"
    "  balance cards           the hero level that each card dungeon needs\n";

class Outcome {
public:
    void add(const Battle& battle) {
        ++fights_;
        destroyed_ += battle.battleBroke();
        stars_ += battle.battleStar();
        won_ += battle.battleStar() > 0;
    }
    std::string text() const {
        return fmt::format("{:3} % {:.1f} stars {:3} % won", destroyed_ / fights_, double(stars_) / fights_,
                           100 * won_ / fights_);
    }

private:
    int fights_ = 0, destroyed_ = 0, stars_ = 0, won_ = 0;
};

void fight(Outcome& outcome, const BattleRecord& army, const BattleRecord& village, BATTLE_TYPE type, int edge) {
    Battle battle({.attacker = army, .defender = village, .battleType = type, .seed = std::uint64_t(edge)});
    raidFrom(battle, edge);
    outcome.add(battle);
}

// The army attacks the six neighbours of a town hall, with their heroes, from `edges` sides each.
std::string raids(World& world, const BattleRecord& army, int townHall, int edges = 1) {
    Outcome outcome;
    for (int which = 0; which < neighboursEachLevel; ++which) {
        const BattleRecord village =
            x_cf_decode_p_role_battle_info(defenderSide(*world.accounts.find(neighbourOf(townHall, which))));
        for (int edge = 0; edge < edges; ++edge)
            fight(outcome, army, village, BATTLE_TYPE::Raid, (which + edge) % mapEdges);
    }
    return outcome.text();
}

// The expeditions' last village of a town hall has all the defences that it allows.
std::string sieges(const BattleRecord& army, int townHall) {
    int last = 0;
    for (const ExpeditionRow& row : g_CSVConfig.expedition)
        if (g_CSVHashConfig.jq_fb_map.find(row.id) &&
            Build_Model{expeditionVillage(row.id)}.townHallLevel() == townHall)
            last = row.id;
    Outcome outcome;
    for (int edge = 0; edge < mapEdges; ++edge)
        fight(outcome, army, {.buildings = expeditionVillage(last)}, BATTLE_TYPE::Raid, edge);
    return outcome.text();
}

void showRaids(World& world) {
    fmt::print("    {:28}{:28}{:28}{}\n", "neighbours, troops only", "with heroes and spells",
               "fully built, troops only", "with heroes and spells");
    for (int townHall = 1; townHall <= neighbourLevels; ++townHall) {
        const BattleRecord all = armyOf(townHall, usualMix(townHall)), troops{.troops = all.troops};
        fmt::print("{:2} {} | {} | {} | {}\n", townHall, raids(world, troops, townHall, 2), raids(world, all, townHall),
                   sieges(troops, townHall), sieges(all, townHall));
    }
}

void showTroops(World& world, int townHall) {
    const Mix plain{{FOOT_SOLDIER, 2}, {ARCHER, 2}, {GIANT, 2}};
    const auto outcomeOf = [&](const Mix& mix) {
        return raids(world, {.troops = armyOf(townHall, mix).troops}, townHall, 2);
    };
    fmt::print("town hall {}, plain army: {}\n", townHall, outcomeOf(plain));
    for (const int type : troopsOpenAt(townHall)) {
        const bool onlyHelps = type == WALL_BREAKER || type == HEALER;
        Mix withIt = plain;
        withIt.push_back({type, onlyHelps ? 1 : 3});
        fmt::print("  {:3} added: {} | alone: {}\n", type, outcomeOf(withIt), onlyHelps ? "" : outcomeOf({{type}}));
    }
}

void showExpeditions() {
    for (const ExpeditionRow& row : g_CSVConfig.expedition) {
        if (!g_CSVHashConfig.jq_fb_map.find(row.id)) continue;
        const int townHall = row.require_halltown;
        Outcome outcome;
        for (int edge = 0; edge < mapEdges; ++edge)
            fight(outcome, armyOf(townHall, usualMix(townHall)), {.buildings = expeditionVillage(row.id)},
                  BATTLE_TYPE::Expedition, edge);
        fmt::print("{:4} at town hall {:2}: {}\n", row.id, townHall, outcome.text());
    }
}

void showCards() {
    for (const DungeonRow& row : g_CSVConfig.dungeon)
        if (row.type != DungeonType::WorldBoss) fmt::print("{:4} needs level {:2}\n", row.id, levelFor(row));
}

int townHallIn(const std::string& word) {
    int level = 0;
    if (!parseCell(word, level) || level < 1 || level > neighbourLevels) endWithUsage(usage);
    return level;
}

}  // namespace

int main(int count, char** arguments) try {
    const std::vector<std::string> words = wordsOfCall(count, arguments, usage);
    const std::string what = words.empty() ? "raids" : words.front();
    if (what != "raids" && what != "expeditions" && what != "cards" && what != "troops") endWithUsage(usage);
    std::vector<int> townHalls;
    for (std::size_t i = 1; i < words.size(); ++i) townHalls.push_back(townHallIn(words[i]));
    if (townHalls.empty() == (what == "troops")) endWithUsage(usage);

    const LogCapture quiet;
    const ManualClock clock;
    const auto folder =
        std::filesystem::temp_directory_path() / fmt::format("village_balance_{}", Random::fromDevice()());
    World world(clock, Random(1), folder);
    std::filesystem::remove_all(folder);  // this world is never saved
    settleNeighbours(world);
    if (what == "raids") {
        showRaids(world);
    } else if (what == "expeditions") {
        showExpeditions();
    } else if (what == "cards") {
        showCards();
    } else {
        for (const int townHall : townHalls) showTroops(world, townHall);
    }
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
