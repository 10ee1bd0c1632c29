#pragma once

#include <cstddef>
#include <cstdint>

// The figures that the server decides alone. Those that the client knows too stand in the design tables and in
// src/common. Times are seconds.
namespace server {

// Who gets in.
constexpr std::size_t mostConnections = 2000;
constexpr std::size_t mostStrangers = 256;  // connections that haven't logged in; the oldest makes room
constexpr std::size_t largestRequest = 256 << 10, mostUnsentBytes = 1 << 20;
constexpr std::size_t mostPacketsOfAStranger = 64;  // that wait to be served
constexpr std::size_t mostNewAccountsAMinute = 60;
constexpr int secondsToLogIn = 60;
constexpr std::size_t largestHttpRequest = 32 << 10;
constexpr int mostHttpConnections = 16;
constexpr int httpPatience = 5;  // for the whole request, and for each piece of the answer

// Accounts.
constexpr std::int64_t firstTutorialTarget = 1001, lastTutorialTarget = 1005;
constexpr std::int64_t firstNeighbour = 2001;
constexpr int neighboursEachLevel = 6, neighbourLevels = 10, neighbourClans = 5;
constexpr std::int64_t firstPlayer = 10001;
constexpr int raidLesson = 6;                         // the guideStep that leads into the tutorial's raid
constexpr int pastTheTutorial = 12;                   // the guideStep after its eleven
constexpr int quickestAnswer = 2, slowestAnswer = 8;  // of a neighbour
constexpr int secondsLeftToPlayers = 2 * 60;          // who are here and could help in a neighbour's place

// The village.
constexpr int mostGemsInAnObstacle = 6;

constexpr int daysToABoostEvent = 3, boostEventPrice = 3;  // gems; the kinds of buildings take turns

// Payments, which only a developer can make.
constexpr int monthCardDays = 30;

// The random shop.
constexpr int freeShopRefreshesADay = 1;

// Fights.
constexpr int lootPercentOfStores = 15, lootPercentOfMines = 40;
constexpr int shieldAfterDefeat = 8 * 3600;
constexpr int awayBeforeRaid = 10 * 60;
constexpr int visitsAConquest = 3;                   // every third visitor comes to conquer
constexpr int leastBrought = 10, mostBrought = 100;  // percent of a neighbour's army, drawn for each of his fights
constexpr std::size_t opponentsToPickFrom = 5;
constexpr int longestOpenFight = 4 * 60;
constexpr int fightClockSlack = 5;          // how far a battle's clock may be ahead of the server's
constexpr std::size_t keptBattleLogs = 20;  // of each kind

// Card battles.
constexpr int roundsASkill = 3, skillFactor = 2;
constexpr int cardSpreadPercent = 10;      // of a blow, up or down
constexpr int blowsInAMonstersLife = 10;   // a monster's damage is its life divided by this
constexpr int arenaLevelsATownHall = 100;  // of a neighbour
constexpr int neighboursCards = 3;         // in a team; at home he has more heroes
constexpr std::size_t cardsOffered = 12;   // to be borrowed
constexpr int chestMoneyPercent = 50;      // of what its dungeon pays
constexpr int revivesAnAttack = 3, bossRanksAPage = 20;

// Mail and friends.
constexpr std::size_t keptMails = 50;
constexpr int welcomeResources = 300, welcomeGems = 50;  // in a new account's first mail
constexpr std::size_t friendsSuggested = 8, mostPlayersFound = 20;
constexpr std::size_t keptSenders = 50, keptMessagesOfASender = 20;  // for a player who is away
constexpr int longestChatLine = 200;                                 // characters
// One player writes no more to others. A line that has stalled brings at once what he has typed in the meantime.
constexpr int mostLinesInAWhile = 30, secondsOfAWhile = 10;

// Conquest.
constexpr int taxPercent = 10;             // of what a vassal's mines make
constexpr int longestTaxTime = 24 * 3600;  // taxes that aren't levied stop growing
constexpr int secondsBetweenRescueCalls = 60;
constexpr std::size_t keptConquestEvents = 20;

// Clans and their wars.
constexpr std::size_t keptClanChatLines = 100, keptWars = 10;
constexpr std::size_t mostClansFound = 50;
constexpr int secondsBetweenApplications = 10 * 60;  // to the same clan
constexpr int longestClanText = 60;                  // characters of an application, a request for troops, a mail
constexpr int secondsUntilMateAsksAgain = 30;
constexpr int warSizeStep = 5, largestWarSize = 40;
constexpr int secondsOfWarSearch = 20;  // then a clan of neighbours steps in
constexpr int preparationAgainstNeighbours = 10 * 60;
constexpr int neighboursFirstAttack = 30, neighboursLastAttack = 3600;  // into the battle day

}  // namespace server
