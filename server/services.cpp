#include "server/services.h"

// A feature needs no header to be served: its function is declared and called here, among those of its room. The order
// means nothing.
namespace server {

// role/
void serveLogin(Desk& desk);
void serveIdentity(Desk& desk);
void serveProfiles(Desk& desk);
void serveCommands(Desk& desk);

// village/
void serveBuildings(Desk& desk);
void serveArmy(Desk& desk);
void serveLayouts(Desk& desk);
void serveShop(Desk& desk);

// hero/
void serveHeroes(Desk& desk);
void serveEquipment(Desk& desk);

// expedition/
void serveExpeditions(Desk& desk);
void serveExpeditionFights(Desk& desk);

// reward/
void serveSignIn(Desk& desk);
void serveActivities(Desk& desk);
void serveGiftCodes(Desk& desk, const Files& files);
void serveWheel(Desk& desk);
void serveLottery(Desk& desk);
void serveMissions(Desk& desk);
void serveDailyTasks(Desk& desk);
void serveAchievements(Desk& desk);
void serveRandomShop(Desk& desk);

// fight/
void serveFights(Desk& desk);
void serveRaids(Desk& desk);
void serveBattleLogs(Desk& desk);
void serveRecordings(Desk& desk);
void serveHeroRest(Desk& desk);
// clan/
void serveClanSearch(Desk& desk);
void serveMemberships(Desk& desk);
void serveFounding(Desk& desk);
void serveJoining(Desk& desk);
void serveClanJobs(Desk& desk);
void serveDonations(Desk& desk);
void serveClanMates(Desk& desk);
void serveClanMail(Desk& desk);
void serveWarRecords(Desk& desk);
void serveWarStages(Desk& desk);
void serveWarCastles(Desk& desk);
void serveWarAttacks(Desk& desk);

// card/
void serveArena(Desk& desk);
void serveDungeonTeams(Desk& desk);
void serveCardDungeons(Desk& desk);
void serveWorldBoss(Desk& desk);

// social/
void serveMail(Desk& desk);
void serveRanks(Desk& desk);
void serveChat(Desk& desk);
void serveClanChat(Desk& desk);
void serveFriends(Desk& desk);
void serveConquest(Desk& desk);
void serveConquestFights(Desk& desk);

// neighbour/
void serveNeighbours(Desk& desk);

void registerServices(Desk& desk, const Files& files) {
    serveLogin(desk);
    serveIdentity(desk);
    serveProfiles(desk);
    serveCommands(desk);

    serveBuildings(desk);
    serveArmy(desk);
    serveLayouts(desk);
    serveShop(desk);

    serveHeroes(desk);
    serveEquipment(desk);

    serveExpeditions(desk);
    serveExpeditionFights(desk);

    serveSignIn(desk);
    serveActivities(desk);
    serveGiftCodes(desk, files);
    serveWheel(desk);
    serveLottery(desk);
    serveMissions(desk);
    serveDailyTasks(desk);
    serveAchievements(desk);
    serveRandomShop(desk);

    serveFights(desk);
    serveRaids(desk);
    serveBattleLogs(desk);
    serveRecordings(desk);
    serveHeroRest(desk);
    serveClanSearch(desk);
    serveMemberships(desk);
    serveFounding(desk);
    serveJoining(desk);
    serveClanJobs(desk);
    serveDonations(desk);
    serveClanMates(desk);
    serveClanMail(desk);
    serveWarRecords(desk);
    serveWarStages(desk);
    serveWarCastles(desk);
    serveWarAttacks(desk);

    serveMail(desk);
    serveRanks(desk);
    serveChat(desk);
    serveClanChat(desk);
    serveFriends(desk);
    serveConquest(desk);
    serveConquestFights(desk);

    serveArena(desk);
    serveDungeonTeams(desk);
    serveCardDungeons(desk);
    serveWorldBoss(desk);

    serveNeighbours(desk);
}

}  // namespace server
