// What the tables ask of a player can be had, and what they promise is paid: whoever tunes a figure hears of it here.
#include "battle/battle_setup.h"
#include "battle/rewards.h"
#include "config/design_config.h"
#include "player/expedition/expedition_rules.h"
#include "player/league.h"
#include "player/reward/activities.h"
#include "player/reward/awards.h"
#include "server/balance/cards.h"
#include "server/neighbour/neighbours.h"
#include "support/design_data.h"
#include "support/served_world.h"

using namespace server;

namespace {

// What somebody does who plays every day.
constexpr int year = 365, leastDaysInAMonth = 28;
constexpr int raidsADay = 3, expeditionsADay = 12, troopsADay = 150;

constexpr int firstObstacle = 900;

template <class Row>
int countIf(const std::vector<Row>& rows, auto&& test) {
    return static_cast<int>(std::ranges::count_if(rows, test));
}

// The most that an achievement can count: all that there is, or what a year brings.
std::map<int, int> reachOfAchievements() {
    const auto isOnMap = [](const ExpeditionRow& row) { return isOnTheMap(row); };
    return {{GoldLooted, year * 150'000},
            {WaterLooted, year * 150'000},
            {OilLooted, year * 3000},
            {TrophiesReached, std::ranges::max(g_CSVConfig.cupicon, {}, &CupIconRow::cup).cup},
            {WallsDestroyed, year * raidsADay * 5},
            {TownHallsDestroyed, year * raidsADay * 4 / 5},
            {AttacksWon, year * raidsADay},
            {DefencesWon, year / 2},
            {TownHallLevel, neighbourLevels},
            {ObstaclesRemoved,
             countIf(g_CSVConfig.startVillage, [](const auto& row) { return row.building >= firstObstacle; })},
            {TroopsTrained, year * troopsADay},
            {SpellsCast, year * raidsADay * 2},
            {HousingDonated, year * 100},
            {ExpeditionStars, mostExpeditionStars * countIf(g_CSVConfig.expedition, isOnMap)},
            {HeroesOwned, countIf(g_CSVConfig.hero, [](const HeroRow& row) { return row.color == 1; })},
            {EquipmentStrengthened, year * 2},
            {FriendsMade, neighboursEachLevel * neighbourLevels},
            {ClanWarStars, year * 2},
            {ResourcesCollected, year * 500'000},
            {VassalsWon, year / 2}};
}

}  // namespace

using Promises = DesignData;

TEST_F(Promises, WhatIsCountedComesTogether) {
    const auto reach = reachOfAchievements();
    for (const AchieveRow& row : g_CSVConfig.achieve)
        require(row.actioncount <= reach.at(row.type), fmt::format("achievement {} asks for too much", row.id));

    const auto& most = g_DesignConfig;
    const std::map<std::pair<int, int>, int> limits{
        {{3, 0}, year * troopsADay},
        {{4, 0}, year * raidsADay},
        {{5, 1}, most.hero_max_level_num},
        {{5, 2}, most.hero_max_color_num},
        {{5, 3}, most.hero_max_star_num},
        {{6, 1}, most.max_equip_grade},
        {{6, 2}, std::ranges::max(g_CSVConfig.equip, {}, &EquipRow::color).color}};
    for (const MainMissionRow& row : g_CSVConfig.mainMission)
        if (const auto limit = limits.find({row.type, row.target}); limit != limits.end())
            require(row.count <= limit->second, fmt::format("mission {} asks for too much", row.id));

    const std::map<int, int> inADay{{0, 1}, {1, expeditionsADay}, {2, raidsADay}, {3, 1}, {4, troopsADay}, {8, 1}};
    for (const DailyTaskRow& row : g_CSVConfig.dailyTask) {
        const auto limit = inADay.find(row.func);
        const bool asksToEvolve = row.func == 7 && row.param1 == "1";  // few days have a worn piece that can
        require(!asksToEvolve && (limit == inADay.end() || row.trig_cnt <= limit->second),
                fmt::format("daily task {} asks for too much", row.id));
    }

    const std::map<int, int> inAMonth{{ACTIVITY_RECHARGE, leastDaysInAMonth},
                                      {ACTIVITY_LOGIN, leastDaysInAMonth},
                                      {ACTIVITY_EXPEDITION, leastDaysInAMonth * expeditionsADay},
                                      {ACTIVITY_LOOT, leastDaysInAMonth * raidsADay}};
    for (const ScheduleRewardRow& row : g_CSVConfig.schedule_reward)
        if (const auto limit = inAMonth.find(row.schedule_id); limit != inAMonth.end())
            require(row.count <= limit->second, fmt::format("activity {} asks for too much", row.id));
    for (const DailySignAccRow& row : g_CSVConfig.dailySignAcc)
        require(row.count <= leastDaysInAMonth, fmt::format("sign-in award {} asks for too much", row.id));
}

// The gifts for levels come in about three months to somebody who does half of his daily tasks.
TEST_F(Promises, LevelsWithAGiftAreReached) {
    constexpr int days = 90;
    int experience = 0;
    for (const DailyTaskRow& row : g_CSVConfig.dailyTask) experience += row.exp_award * days / 2;
    for (const MainMissionRow& row : g_CSVConfig.mainMission)
        for (const auto& [item, count] : row.money_award) experience += item == experienceItem ? count : 0;
    int reached = 1;
    for (const ExpRow* row; (row = g_CSVHashConfig.exp.find(reached)) && row->exp <= experience; ++reached)
        experience -= row->exp;
    for (const ScheduleRewardRow& row : g_CSVConfig.schedule_reward)
        require(row.schedule_id != ACTIVITY_LEVEL || row.count <= reached,
                fmt::format("gift {} is for level {}, and {} is reached", row.id, row.count, reached));
}

TEST_F(Promises, TheLeaguePageNamesWhatAVictoryPays) {
    for (int trophies = 0; trophies < 5000; ++trophies) {
        const Loot paid = leagueBonus(BATTLE_TYPE::Raid, trophies, 3);
        require(GetCupReward(trophies) == std::array{paid.gold, paid.water, paid.oil},
                fmt::format("the league at {} trophies", trophies));
    }
}

TEST_F(Promises, CardDungeonsCanBeWonAtTheirPagesLevel) {
    std::map<int, int> needed;
    for (const DungeonRow& row : g_CSVConfig.dungeon) {
        if (row.type == DungeonType::WorldBoss) continue;
        needed[row.id] = balance::levelFor(row);
        require(needed[row.id], fmt::format("dungeon {} can't be won", row.id));
    }
    for (const ExpeditionPageRow& page : g_CSVConfig.expeditionPage) {
        const std::string& text = rows.dungeonPage.find(page.id)->level_desc;
        const int named = std::stoi(text.substr(text.find_first_of("0123456789")));
        const int level = needed[*std::ranges::max_element(page.dungeon, {}, [&](int id) { return needed[id]; })];
        require(named >= level && named <= level + 5, fmt::format("page {} needs level {}", page.id, level));
    }
}

using PromisesOfTheWorld = ServedWorld;

TEST_F(PromisesOfTheWorld, TheHighestLeagueIsWithinReach) {
    int strongest = 0;
    for (const Account* neighbour : world->accounts.all()) strongest = std::max(strongest, neighbour->trophy);
    const int highest = std::ranges::max(g_CSVConfig.cupicon, {}, &CupIconRow::cup).cup;
    EXPECT_GE(trophyStakes(BATTLE_TYPE::Raid, highest, strongest).win, 10) << "each victory brings too little";
}
