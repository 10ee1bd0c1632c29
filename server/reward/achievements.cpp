/*
 * Keeps each account's achievements up to date and hands out their awards. One table pairs
 * achievement types with functions that read their figure from the account, and recount() holds
 * those figures against the stored Honours. It runs before login, as time passes and when the
 * client asks for the list, so the places where deeds happen needn't report to it. Taking an award
 * relies on the level that the last recount stored.
 */
#include <algorithm>

#include "config/tables.h"
#include "messages/achieve.h"
#include "player/reward/achievements.h"
#include "server/expedition/expeditions.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"
#include "server/social/friendships.h"
#include "server/world.h"

namespace server {
namespace {

struct Honours {
    static constexpr const char* savedAs = "achievements";
    std::map<int, p_achieve> byType;
    static void each(auto& self, auto&& field) { field("byType", self.byType); }
};

// Wraps counted() in a plain function for one deed and target, so that the table below can hold it
// as a function pointer.
template <MissionType type, int target = 0>
int tally(const Account& account) {
    return counted(account, type, target);
}
int trophies(const Account& account) { return account.trophy; }
int townHall(const Account& account) { return account.village.buildModel.townHallLevel(); }
int heroes(const Account& account) { return static_cast<int>(account.village.heroes.size()); }
int friends(const Account& account) { return static_cast<int>(account.of<Friendships>().friends.size()); }
int expeditionStars(const Account& account) {
    int sum = 0;
    for (const auto& [id, stars] : account.of<Expeditions>().passedDungeonList) sum += stars;
    return sum;
}

constexpr std::pair<AchieveType, int (*)(const Account&)> measures[] = {
    {GoldLooted, tally<MissionType::Loot, GOLD>},
    {WaterLooted, tally<MissionType::Loot, WATER>},
    {OilLooted, tally<MissionType::Loot, OIL>},
    {TrophiesReached, trophies},
    {WallsDestroyed, tally<MissionType::Destroy, WALL>},
    {TownHallsDestroyed, tally<MissionType::Destroy, TOWN_HALL>},
    {AttacksWon, tally<MissionType::Raid>},
    {DefencesWon, tally<MissionType::Defence>},
    {TownHallLevel, townHall},
    {ObstaclesRemoved, tally<MissionType::Obstacle>},
    {TroopsTrained, tally<MissionType::Train>},
    {SpellsCast, tally<MissionType::Spell>},
    {HousingDonated, tally<MissionType::Donate>},
    {ExpeditionStars, expeditionStars},
    {HeroesOwned, heroes},
    {EquipmentStrengthened, tally<MissionType::EquipmentStep, STRENGTHENING>},
    {FriendsMade, friends},
    {ClanWarStars, tally<MissionType::WarStar>},
    {ResourcesCollected, tally<MissionType::Harvest>},
    {VassalsWon, tally<MissionType::Vassal>},
};

// Climbs from level 0 while the next row's actioncount is met. With rows asking for 10, 50 and
// 200, a counter of 60 passes the first two and stops at the third, which gives level 2. A missing
// row also ends the climb, so a type with fewer levels stops at its last one.
int levelsReached(int type, int counter) {
    for (int level = 0; level < COMPLETED_ACHEVEL; ++level) {
        const auto* next = achieveRowOf(type, level + 1);
        if (!next || counter < next->actioncount) return level;
    }
    return COMPLETED_ACHEVEL;
}

// The best figure so far counts: lost trophies take nothing back. Levels are worked out anew, as the tables may now ask
// for less.
std::vector<p_achieve> recount(Account& account) {
    std::vector<p_achieve> changed;
    auto& byType = account.of<Honours>().byType;
    for (const auto& [type, measure] : measures) {
        const auto known = byType.find(type);
        p_achieve now = known == byType.end() ? p_achieve{.type = type} : known->second;
        const p_achieve before = now;
        now.counter = std::max(now.counter, measure(account));
        // A level once reached stays, even if the tables now ask for more.
        now.level = std::max(now.level, levelsReached(type, now.counter));
        // A type with nothing new is neither stored nor sent, so one still at zero gets no entry
        // here.
        if (now == before) continue;
        byType[type] = now;
        changed.push_back(now);
    }
    return changed;
}

void tellProgress(Session& session, Span) {
    const auto changed = recount(*session.account);
    if (!changed.empty()) session.push(s2c_update_achievements{changed});
}

void tellAll(Session& session, const c2s_all_achievements&) {
    recount(*session.account);
    s2c_all_achievements all;
    for (const auto& [type, achieve] : session.account->of<Honours>().byType) all.achieve_lst.push_back(achieve);
    session.reply(all);
}

void takeNextLevel(Session& session, const c2s_achieve_take_award& request) {
    Account& account = *session.account;
    p_achieve& achieve = account.of<Honours>().byType[request.type];
    // Awards are taken one level at a time and in order: with 2 taken, the row of level 3 is next,
    // however high the level reached.
    const auto* row = canTakeAward(achieve) ? achieveRowOf(achieve.type, achieve.award_cnt + 1) : nullptr;
    if (!row) return session.refuse(request, ERROR_TAKEN);
    ++achieve.award_cnt;
    grant(account, awardOf(*row));
    session.reply(s2c_achieve_take_award{request.type});
}

}  // namespace

void serveAchievements(Desk& desk) {
    // Nothing is pushed here: the client will ask for all of them.
    desk.beforeLogin([](Session& session) { recount(*session.account); });
    desk.asTimePasses(tellProgress);
    desk.on<c2s_all_achievements>(tellAll);
    desk.on<c2s_achieve_take_award>(takeNextLevel);
}

}  // namespace server
