#include "server/balance/followed_player.h"
#include "core/log.h"
#include "core/scratch_folder.h"
#include "server/expedition/expeditions.h"
#include "server/reward/tallies.h"

#include <gtest/gtest.h>

using namespace server;
using namespace server::balance;

// `balance` follows such players for months. A day shows whether they still know how to play.
TEST(FollowedPlayer, GetsOnFromANewAccountOn) {
    constexpr int visits = 3, hoursBetween = 8, roundsAVisit = 8;
    const LogCapture log;
    const ScratchFolder scratch;
    FollowedPlayer player(scratch.path);
    for (int visit = 0; visit < visits; ++visit) {
        player.logIn();
        for (int round = 0; round < roundsAVisit; ++round) {
            takeRewards(player);
            tendVillage(player);
            developHeroes(player);
            player.pass(60);
            goOnExpedition(player);
        }
        raidSomebody(player);
        player.logOut();
        player.pass(hoursBetween * 3600);
    }
    EXPECT_GE(player.village().buildModel.townHallLevel(), 2);
    EXPECT_GE(player.account().of<Expeditions>().passedDungeonList.size(), 3u);
    EXPECT_GT(counted(player.account(), MissionType::Train, 0), 0);
    EXPECT_GT(player.village().heroes.at(1).level, 1);
    int given = 0, lost = 0;
    for (const auto& [from, gain] : player.gains) {
        EXPECT_GE(gain.lost, 0) << from;
        EXPECT_LE(gain.lost, gain.given) << from;
        given += gain.given;
        lost += gain.lost;
    }
    EXPECT_LE(lost, given * 0.15) << "of " << given << ": the first storages are too small for the first rewards";
}
