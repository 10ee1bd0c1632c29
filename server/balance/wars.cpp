/*
 * Measures, by playing clan wars on simulated time, how far a player's clan leads once the
 * neighbours have had their attacks. Each war runs in a fresh server that is driven by hand: the
 * player joins the clan, a war is sought, and the clock is moved past the attacks. The leads are
 * then counted per clan.
 */
#include "server/balance/wars.h"

#include <fmt/format.h>

#include <string>
#include <utility>

#include "config/design_config.h"
#include "player/building/grown_village.h"
#include "server/clan/war/war.h"
#include "server/game_server.h"

namespace server::balance {
namespace {

// By how many stars the player's side leads once the neighbours have attacked.
int leadOnArrival(std::int64_t clan, int townHall, int seed, const std::filesystem::path& folder) {
    ManualClock clock;
    GameServer server(clock, Random(seed), folder / fmt::format("{}_{}", clan, seed));
    const auto pass = [&](int seconds) {
        clock.advance(seconds);
        server.step();
    };
    Account player{.id = firstPlayer, .guideStep = pastTheTutorial};
    player.village.serverTick = server.now();
    growVillage(player.village, townHall);
    enrol(*server.records<Clan>().change(clan), player, CO_LEADER, server.now());
    server.accounts.adopt(std::move(player));

    server.act(firstPlayer, c2s_clan_deal{.operation = DEAL_SEARCH_WAR});
    pass(secondsOfWarSearch);
    pass(preparationAgainstNeighbours + neighboursLastAttack);
    const QorGuildWarData seen = seenBy(*currentWarOf(server, clan), clan);
    return seen.myClan.GetSumStarNum() - seen.enemyClan.GetSumStarNum();
}

}  // namespace

void showWars(const std::filesystem::path& folder) {
    constexpr int clans = 4, warsEach = 4;
    const int withinReach = g_DesignConfig.clan_war_attack_time * mostStarsOfAnAttack;
    fmt::print("clan  won  open  lost  leads at the town halls 5, 7 and 9\n");
    for (int clan = 1; clan <= clans; ++clan) {
        int won = 0, open = 0, lost = 0, seed = 0;
        std::string leads;
        for (const int townHall : {5, 7, 9}) {
            for (int war = 0; war < warsEach; ++war) {
                // The seed runs on over the town halls, from 1 to 12 for each clan; together with
                // the clan it gives each war its own folder.
                const int lead = leadOnArrival(clan, townHall, ++seed, folder);
                // A gap as large as withinReach counts as lost, since closing it brings no more
                // than a draw: with a reach of 6, a lead of 1 is won, 0 and -5 are open, and -6 is
                // lost.
                ++(lead > 0 ? won : lead > -withinReach ? open : lost);
                leads += fmt::format("{:4}", lead);
            }
            leads += "  ";
        }
        fmt::print("{:4}{:5}{:6}{:6}{}\n", clan, won, open, lost, leads);
        std::fflush(stdout);
    }
}

}  // namespace server::balance
