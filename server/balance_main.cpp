// Fights without a screen, for whoever tunes the design tables.
#include <fmt/format.h>

#include <iostream>
#include <stdexcept>
#include <string>

#include "config/csv_cell.h"
#include "core/command_line.h"
#include "core/log.h"
#include "core/scratch_folder.h"
#include "player/expedition/expedition_state.h"
#include "server/balance/cards.h"
#include "server/balance/follow.h"
#include "server/balance/trials.h"
#include "server/balance/wars.h"
#include "server/neighbour/neighbours.h"

namespace {

using namespace server;
using namespace server::balance;

constexpr std::string_view usage =
    "Run it from the project's root:\n"
    "  balance follow busy 90  plays from a new account on, with three visits a day (daily: with one), and keeps the\n"
    "                          account as it is on reaching each town hall. The fights below are fought with these\n"
    "  balance raids           against the neighbours of his level, also in the middle of his stay: heroes, full\n"
    "                          camps, both\n"
    "  balance defences        the neighbours' raids that a village holds\n"
    "  balance troops 7 9      at these town halls: camps full of one kind of troop, and mixed ones\n"
    "  balance expeditions     each expedition, at the town hall that it asks for\n"
    "  balance cards           the hero level that each card dungeon needs\n"
    "  balance wars            the wars that a player can still turn when he comes, in clans of neighbours\n";

void showCards() {
    for (const DungeonRow& row : g_CSVConfig.dungeon)
        if (row.type != DungeonType::WorldBoss) fmt::print("{:4} needs level {:2}\n", row.id, levelFor(row));
}

// endWithUsage must not return: here a bad number would otherwise be handed on, and in main the
// reads of words rely on the checks before them in the same way.
int numberIn(const std::string& word, int most) {
    int number = 0;
    if (!parseCell(word, number) || number < 1 || number > most) endWithUsage(usage);
    return number;
}

}  // namespace

// As the try block spans the whole function, LogCapture and the scratch folder's object are
// already destroyed when the handler prints the error.
int main(int count, char** arguments) try {
    const std::vector<std::string> words = wordsOfCall(count, arguments, usage);
    const std::string what = words.empty() ? "raids" : words.front();
    const LogCapture quiet;
    const ScratchFolder folder;  // nobody will need these worlds again
    if (what == "follow") {
        constexpr int mostDays = 1000;
        // The size is compared first, so words[1] is read only when it exists. The three words are
        // the command, whom to follow and the days, as in `follow busy 90`.
        if (words.size() != 3 || !isFollowed(words[1])) endWithUsage(usage);
        follow(words[1], numberIn(words[2], mostDays), folder.path);
        return 0;
    }
    if (what != "troops" && words.size() > 1) endWithUsage(usage);
    // Wars come before the check for followed accounts, because showWars makes its own servers and
    // players and needs neither those accounts nor the world below.
    if (what == "wars") {
        showWars(folder.path);
        return 0;
    }

    if (what != "cards" && what != "defences" && !isAnybodyFollowed())
        throw std::runtime_error("First let it `follow` somebody.");

    // Nothing here advances this clock, so the fights take place at one fixed moment, and the
    // fixed seed starts the world's random numbers alike on each run.
    const ManualClock clock;
    World world(clock, Random(1), folder.path);
    settleNeighbours(world);
    if (what == "raids") {
        showRaids(world);
    } else if (what == "expeditions") {
        showExpeditions();
    } else if (what == "defences") {
        showDefences(world);
    } else if (what == "cards") {
        showCards();
    } else if (what == "troops" && words.size() > 1) {
        // Counts from 1 because words[0] is `troops` itself: `troops 7 9` shows 7, then 9. Without
        // a number the word falls through to the usage text.
        for (std::size_t i = 1; i < words.size(); ++i) showTroops(world, numberIn(words[i], neighbourLevels));
    } else {
        endWithUsage(usage);
    }
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
