/*
 * Makes the accounts that the server plays and keeps them stocked. Each one starts from a planned
 * village, gets the research its town hall permits, full stores and an army, and then a level,
 * trophies, a past and heroes worked out from its id and town hall. Those with the same number at
 * every town-hall level share a clan. They are handed to the world unsaved, and an account that
 * the world already has is left as it is. Later, whenever time passes for a neighbour, he is
 * refilled, which undoes what raids took.
 */
#include "server/neighbour/neighbours.h"

#include <algorithm>
#include <array>

#include "battle/battle_setup.h"
#include "common/constants_rules.h"
#include "common/level_row.h"
#include "hero/hero_store.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "server/clan/clan.h"
#include "server/neighbour/village_plan.h"
#include "server/reward/tallies.h"

namespace server {
namespace {

constexpr int warrior = 1, heroKinds = 9, heroTypesAColour = 10, townHallsAColour = 4;

// Six for each town-hall level.
constexpr std::array<const char*, neighbourLevels * neighboursEachLevel> names{
    "麦田小满", "阿木",     "溪边钓叟", "小石匠",   "南瓜村长", "赶路的人", "青禾",     "铁锅炖大鹅", "半亩方塘",
    "竹篱笆",   "豆包将军", "山野闲人", "打铁老王", "一壶清茶", "稻香",     "柴门犬吠", "胖虎守城",   "独行客",
    "北坡猎户", "晚风",     "不拆墙",   "采药人",   "黑铁矿工", "云游僧",   "白马少年", "江南烟雨",   "三箭定山",
    "老船长",   "小满她哥", "大漠孤烟", "落霞",     "守夜人",   "铜墙铁壁", "醉卧沙场", "听雪楼",     "无名刀客",
    "关山月",   "烈焰红缨", "青锋",     "稳如泰山", "月下追风", "孤城遥望", "长河落日", "破阵子",     "雷鸣",
    "踏雪无痕", "金戈铁马", "天涯浪子", "惊鸿",     "镇北侯",   "满江红",   "星垂平野", "赤霄",       "寒江独钓",
    "苍狼王",   "气吞万里", "百战无前", "不动明王", "九霄龙吟", "独孤不败"};
// Indexed by the distance from the first target's id, so every target id needs a name here.
constexpr std::array targetNames{"山贼哨站", "山贼粮仓", "山贼矿场", "山贼营地", "山贼头目"};

struct ClanPlan {
    const char *name, *announce;
    int flag, location;
    JoinType joinType;
};
// The place in this list, plus one, is the clan's id.
constexpr std::array<ClanPlan, neighbourClans> clanPlans{{
    {"青山寨", "新人之家，来了就是兄弟。缺兵就喊一声！", 1, 3, ANYONE},
    {"铁血盟", "联盟战场场不落，两次进攻都要打完。", 6, 4, ANYONE},
    {"桃花源", "种田为主，打仗随缘，互相增援。", 11, 5, ANYONE},
    {"长风镖局", "有求必应，有仇必报。", 16, 6, ANYONE},
    {"凌烟阁", "只收勤快的首领，想来的请先申请。", 21, 7, ON_APPROVAL},
}};

// The troops of the best barracks that this town hall permits; empty if it permits none.
std::vector<int> troopsKnownAt(int townHallLevel) {
    const BuildRow* barracks = bestRow(BARRACK, townHallLevel);
    const auto made = barracks ? unitsMade(*barracks) : std::span<const int>{};
    return {made.begin(), made.end()};
}

void research(LabMgr& lab, int townHallLevel) {
    initTechInfoList(lab);
    for (const int type : troopsKnownAt(townHallLevel)) {
        // Two levels for three town halls, and at least 1: town hall 4 gives 2, town hall 7 gives
        // 4. Where the lab's table doesn't reach so far, the loop steps down to a level that it
        // has, or to 1.
        int level = std::max(1, (townHallLevel - 1) * 2 / 3);
        while (level > 1 && !g_CSVHashConfig.lab.find(levelRow(type, level))) --level;
        initTech(lab, {{type, level}});
    }
}

// A hero for each hall, and one more. The two least fortified villages of each town-hall level are unguarded, too.
void raiseHeroes(Village& village, int townHallLevel, int which) {
    constexpr int heroLevelsEach = 3, unguarded = 2;
    std::vector<int> halls;
    for (const auto& [id, record] : village.buildModel.buildList)
        if (record.bId == HERO_HALL) halls.push_back(id);
    // The one more has no hall: 0 stands for none.
    halls.push_back(0);
    int kind = which + townHallLevel;
    for (const int hall : halls) {
        // Consecutive kinds from a start that differs between villages, so nobody has the same
        // kind twice before the tenth hero. The tens tell the colour. Number 3 at town hall 6
        // starts with kind 9, which wraps to 0, and is in the second colour: startHero + 10, then
        // startHero + 11.
        const int type = startHero + kind++ % heroKinds + (townHallLevel - 1) / townHallsAColour * heroTypesAColour;
        Hero& hero = village.heroes[joinHero(village, type)];
        hero.level = 1 + (townHallLevel - 1) * heroLevelsEach;
        hero.grade = townHallLevel / 3;
        hero.build_idx = which < unguarded ? 0 : hall;
    }
}

// Every kind of troop gets the same room; warriors fill what is left.
void fillCamps(Village& village) {
    Troops& troops = village.armyCampMgr.troopList;
    // Must be empty first, as the last step below measures what this call has put in.
    troops.clear();
    const auto add = [&](int type, int room) {
        // Rounded down: of 100 places among three kinds each gets 33, and a troop that takes 5
        // comes 6 times and leaves 3 places over. The lower bound of 1 keeps a troop without
        // housing from dividing by zero.
        const int count = room / std::max(housingOf(village, type), 1);
        if (count > 0) addTroops(troops, type, count, getTechnologyLevelByType(village.labMgr, type));
    };
    const int room = getTotalTroopCapacity(village);
    const auto kinds = troopsKnownAt(village.buildModel.townHallLevel());
    for (const int type : kinds) add(type, room / static_cast<int>(kinds.size()));
    add(warrior, room - getCurTroopCapacity(village));
}

// Sets everything to fixed amounts instead of adding, so it may run any number of times. New
// accounts go through it too.
void refill(Account& account) {
    constexpr int gemsEach = 200;  // for each town-hall level
    Village& village = account.village;
    for (auto& [id, record] : village.buildModel.buildList) {
        const BuildRow* row = record.bId == WALL ? nullptr : record.configData();
        if (!row) continue;
        record.state = withBit(record.state, brokenBit, false);
        record.bulletCount = ammunitionOf(*row);
        if (const int made = resourceOfProducer(record.bId)) record.stock(made) = holdingOf(*row) / 2;
        if (record.bId != TOWN_HALL && !resourceOfStorage(record.bId)) continue;
        // Counts on the three purse functions standing in the same order as GOLD, WATER and OIL.
        for (const int resource : {GOLD, WATER, OIL})
            record.stock(resource) = functionValue(*row, GoldPurse + resource - GOLD);
    }
    resetPlayerResourse(village);
    village.gem = village.buildModel.townHallLevel() * gemsEach + drawOf(account.id, 2, 0, 3 * gemsEach);
    village.buildModel.tombList.clear();
    for (auto& [id, hero] : village.heroes) hero.full_hp = true;
    fillCamps(village);
}

// The buildings come first, because research and refilling read the town hall from them, and
// research comes before refilling, because the camps take their troops' levels from the lab. The
// list may not be empty.
Account accountWith(std::int64_t id, const char* name, BuildList buildings, std::int64_t now) {
    Account account{.id = id, .name = name, .guideStep = pastTheTutorial};
    Village& village = account.village;
    village.serverTick = now;
    village.buildModel.buildList = std::move(buildings);
    village.buildModel.nextBuildServerId = village.buildModel.buildList.rbegin()->first + 1;
    research(village.labMgr, village.buildModel.townHallLevel());
    refill(account);
    return account;
}

// Its stores hold little: a new player's purse must have room for the loot.
Account tutorialTarget(std::int64_t id, std::int64_t now) {
    constexpr int stockOfAStore = 1500;
    Account target = accountWith(id, targetNames[id - firstTutorialTarget], expeditionVillage(lastTutorialTarget), now);
    // Filling has just brought the stores to their full amounts, so they are cut down afterwards
    // and the player's totals are set once more.
    for (auto& [index, record] : target.village.buildModel.buildList)
        for (const int resource : {GOLD, WATER, OIL})
            record.stock(resource) = std::min(record.stock(resource), stockOfAStore);
    resetPlayerResourse(target.village);
    return target;
}

Account neighbour(int townHallLevel, int which, std::int64_t now) {
    constexpr int levelsEach = 7, trophiesEach = 300;
    const std::int64_t id = neighbourOf(townHallLevel, which);
    Account account = accountWith(id, names[id - firstNeighbour], plannedVillage(townHallLevel, which), now);
    // Each town hall has a band of seven levels that ends where the next begins: 23 to 29 at town
    // hall 4, from 30 at town hall 5. Trophies go by bands of 300 in the same way. The second
    // number given to drawOf is different for each thing that is drawn.
    account.level = 2 + (townHallLevel - 1) * levelsEach + drawOf(id, 0, 0, levelsEach - 1);
    account.trophy = (townHallLevel - 1) * trophiesEach + drawOf(id, 1, 20, trophiesEach - 1);
    // Profiles and rankings show a past that fits the trophies.
    account.tallies[tallyOf(MissionType::Raid, 0)] = account.trophy / drawOf(id, 3, 8, 14);
    // The divisors are drawn, and their ranges begin well above zero. With 1400 trophies he has
    // won 100 to 175 raids and 20 to 46 defences.
    account.tallies[tallyOf(MissionType::Defence, 0)] = account.trophy / drawOf(id, 4, 30, 70);
    raiseHeroes(account.village, townHallLevel, which);
    return account;
}

// Counted down from the highest town hall: it leads, the next is co-leader, the three after it are
// elders, and the rest are members.
ClanJob jobAt(int townHallLevel) {
    constexpr int elders = 3;
    const int above = neighbourLevels - townHallLevel;
    if (above < 2) return above == 0 ? LEADER : CO_LEADER;
    return above < 2 + elders ? ELDER : MEMBER;
}

Clan plannedClan(int which) {
    const ClanPlan& plan = clanPlans[which];
    return {.id = which + 1,
            .name = plan.name,
            .announce = plan.announce,
            .flag = plan.flag,
            .location = plan.location,
            .joinType = plan.joinType};
}

// Makes neighbour number `which` of every town-hall level. Those of one number are in one clan, except the last.
void settle(World& world, int which) {
    Clan clan = which < neighbourClans ? plannedClan(which) : Clan{};
    for (int level = 1; level <= neighbourLevels; ++level) {
        Account account = neighbour(level, which, world.now());
        // Done before the account is moved into the world, and also for one that the world already
        // has, so that a newly made clan lists all its members.
        if (clan.id) enrol(clan, account, jobAt(level), 0);
        if (!world.accounts.find(account.id)) world.accounts.adopt(std::move(account), Store::Saving::No);
    }
    auto clans = world.records<Clan>();
    if (clan.id && !clans.find(clan.id)) clans.put(std::move(clan), Store::Saving::No);
}

}  // namespace

// Only the town hall is clamped. A number above 5 would give the id of a neighbour at the next
// level.
std::int64_t neighbourOf(int townHallLevel, int which) {
    return firstNeighbour + (std::clamp(townHallLevel, 1, neighbourLevels) - 1) * neighboursEachLevel + which;
}

// Works on a copy, so the hero that the account owns stays as he was raised.
Hero neighboursGuard(const Village& village, Hero hero) {
    constexpr int lastEasyTownHall = 3;
    constexpr std::array levels{38, 38, 44, 44, 90, 94, 94};  // at each town hall after it
    // Here the colour changes at town halls 4 and 8, one earlier than in raiseHeroes, so at those
    // two the guard is a colour above the hero abroad.
    const int townHall = village.buildModel.townHallLevel(), colour = townHall / townHallsAColour;
    if (townHall <= lastEasyTownHall) return hero;
    // Keeps the kind and replaces the colour: at town hall 8, startHero + 13 becomes startHero +
    // 23.
    hero.type_id = startHero + (hero.type_id - startHero) % heroTypesAColour + colour * heroTypesAColour;
    hero.color = 1 + colour;
    // Town hall 4 takes the first entry and 10 the last; a higher one would throw.
    hero.level = levels.at(townHall - lastEasyTownHall - 1);
    hero.grade = townHall / 2;
    return hero;
}

void settleNeighbours(World& world) {
    for (int which = 0; which < neighboursEachLevel; ++which) settle(world, which);
    for (std::int64_t id = firstTutorialTarget; id <= lastTutorialTarget; ++id)
        world.accounts.adopt(tutorialTarget(id, world.now()), Store::Saving::No);
}

void serveNeighbours(Desk& desk) {
    desk.asTimePasses([](Session& session, Span) {
        // The handler is called for players' accounts as well, and without this test their stores
        // would be refilled too.
        if (isNeighbour(session.account->id)) refill(*session.account);
    });
}

}  // namespace server
