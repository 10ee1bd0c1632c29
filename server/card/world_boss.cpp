// Timed dungeons and the world boss, which open anew each day. All players wear down the same boss; what one attack
// leaves of a wave is what the next one meets.
#include <algorithm>

#include "common/calendar.h"
#include "common/constants_card.h"
#include "player/card/card_dungeons.h"
#include "server/card/dungeons.h"
#include "server/card/teams.h"
#include "server/expedition/drops.h"
#include "server/expedition/expeditions.h"
#include "server/world.h"

namespace server {
namespace {

struct WorldBoss {
    static constexpr const char* savedAs = "worldBoss";
    std::int64_t id = 0;      // of its dungeon
    std::int64_t finish = 0;  // the last second of its day
    std::int64_t slainAt = 0;
    int wave = 1;
    std::map<int, int> wounds;                    // life lost, by slot of that wave
    std::map<std::int64_t, std::int64_t> damage;  // by player
    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("finish", self.finish);
        field("slainAt", self.slainAt);
        field("wave", self.wave);
        field("wounds", self.wounds);
        field("damage", self.damage);
    }
};

// An attack outlasts "dungeon_exit": when a player attacks again, his old scene sends that message after he has entered
// anew.
struct BossAttack {
    static constexpr const char* savedAs = "bossAttack";
    int dungeon = 0;  // 0: none is under way
    bool hasFallen = false;
    int revives = 0;
    std::int64_t damage = 0;
    static void each(auto& self, auto&& field) {
        field("dungeon", self.dungeon);
        field("hasFallen", self.hasFallen);
        field("revives", self.revives);
        field("damage", self.damage);
    }
};

// Who hears when timed dungeons open and end: players who have looked at their list since the login. Nothing in the
// village shows them to the others.
struct ActivityWatch {
    static constexpr const char* savedAs = "activityWatch";
    bool listens = false;
    static void each(auto& self, auto&& field) { field("listens", self.listens); }
};

const DungeonRow* bossRowOf(int id) {
    const DungeonRow* row = g_CSVHashConfig.dungeon.find(id);
    return row && row->type == DungeonType::WorldBoss && getDungeonCSVConfig(id) ? row : nullptr;
}

CardTeam monstersOf(const WorldBoss& boss) {
    CardTeam monsters = monsterCards(bossRowOf(static_cast<int>(boss.id))->m.at(boss.wave - 1));
    for (Card& monster : monsters)
        if (boss.wounds.contains(monster.pos)) monster.hp = std::max(monster.hp - boss.wounds.at(monster.pos), 0);
    return monsters;
}

// One fight against what earlier attacks have left of the wave.
s2c_dungeon_battle strike(World& world, WorldBoss& boss, std::int64_t attacker, const CardTeam& cards) {
    const CardTeam monsters = monstersOf(boss);
    const CardFight fight = fightCards(cards, monsters, world.random());
    const int wave = boss.wave, outcome = outcomeOf(fight, wave == g_DesignConfig.world_boss_wave_num);
    boss.damage[attacker] += fight.damage;
    for (const Card& monster : fight.defenders) boss.wounds[monster.pos] = monster.max_hp - monster.hp;
    if (outcome == cardBattleWon) boss.slainAt = world.now();
    if (outcome == waveWon) {
        ++boss.wave;
        boss.wounds.clear();
    }
    return {fight.rounds, outcome, unitsOf(cards), unitsOf(monsters), wave};
}

// Whoever looks first on a day makes its boss anew. By then, one neighbour of each town hall has already attacked it.
WorldBoss& todaysBoss(World& world, int id) {
    auto bosses = world.records<WorldBoss>();
    if (const WorldBoss* known = bosses.find(id); known && known->finish >= world.now()) return *bosses.change(id);
    WorldBoss boss{.id = id, .finish = nextMidnight(world.now()) - 1};
    for (int level = getDungeonCSVConfig(id)->require_halltown; level <= neighbourLevels; ++level) {
        const int which = (level - 1) * neighboursEachLevel + world.random.between(0, neighboursEachLevel - 1);
        if (const Account* neighbour = world.accounts.find(firstNeighbour + which))
            strike(world, boss, neighbour->id, cardsOf(neighbour->village, strongestOf(*neighbour)));
    }
    return bosses.put(std::move(boss));
}

std::vector<p_open_dungeon> openToday(World& world) {
    const std::int64_t midnight = nextMidnight(world.now()), start = std::min(midnight - secondsADay, world.now());
    std::vector<p_open_dungeon> dungeons;
    for (const ActiveDungeonRow& row : g_CSVConfig.activeDungeon) {
        const WorldBoss* boss = world.records<WorldBoss>().find(row.id);
        const bool isSlain = boss && boss->slainAt && boss->finish >= world.now();
        dungeons.push_back({row.id, start, (isSlain ? boss->slainAt : midnight) - 1});
    }
    return dungeons;
}

void listDungeons(Session& session, const c2s_dungeon_activity_list&) {
    session.account->of<ActivityWatch>().listens = true;
    session.reply(s2c_dungeon_activity_list{openToday(session.world)});
}

void beginDay(Session& session, NewDay) {
    for (auto& [id, entries] : session.account->of<Expeditions>().dungeonCountList)
        if (isActiveDungeon(id)) entries = 0;
    session.account->of<BossAttack>() = {};
    if (!session.account->of<ActivityWatch>().listens) return;
    const std::vector<p_open_dungeon> today = openToday(session.world);
    for (const auto& [id, start, finish] : today) {
        if (!bossRowOf(id)) continue;
        session.push(s2c_dungeon_activity_notice{.type = ACTIVE_IS_OVER, .id = id});
        session.push(s2c_dungeon_activity_notice{ACTIVE_STARTS, id, start, finish});
    }
    session.push(s2c_dungeon_activity_list{today});
    tellExpeditions(session);
}

int progressOf(const WorldBoss& boss) {
    std::int64_t life = 0, lost = 0;
    for (const Card& monster : monstersOf(boss)) {
        life += monster.max_hp;
        lost += monster.max_hp - monster.hp;
    }
    return life ? static_cast<int>(lost * 100 / life) : 0;
}

void showBoss(Session& session, const c2s_dungeon_world_boss& request) {
    if (!bossRowOf(request.dungeon_id)) return session.refuse(request, ERROR_NOT_FOUND);
    const WorldBoss& boss = todaysBoss(session.world, request.dungeon_id);
    std::vector<std::pair<std::int64_t, std::int64_t>> ranking(boss.damage.begin(), boss.damage.end());
    std::ranges::sort(ranking, {}, [](const auto& entry) { return std::pair(-entry.second, entry.first); });

    s2c_dungeon_world_boss reply{.dungeon_id = request.dungeon_id, .wave = boss.wave, .progress = progressOf(boss)};
    reply.max_page = std::max((static_cast<int>(ranking.size()) + bossRanksAPage - 1) / bossRanksAPage, 1);
    reply.cur_page = std::clamp(request.page, 1, reply.max_page);
    int rank = 0;
    for (const auto& [id, damage] : ranking) {
        const Account* attacker = session.accounts.find(id);
        const int page = rank++ / bossRanksAPage + 1;
        if (attacker && page == reply.cur_page) reply.list.push_back({rank, attacker->name, damage});
        if (id != session.account->id) continue;
        reply.my_rank = rank;
        reply.my_damage = damage;
    }
    session.reply(reply);
    tellDungeonFormation(session);
}

s2c_dungeon_boss_revive standingOf(Session& session) {
    const BossAttack& attack = session.account->of<BossAttack>();
    return {attack.damage, todaysBoss(session.world, attack.dungeon).damage[session.account->id], attack.revives};
}

// The slayer isn't told that the boss is gone: his scene would close before it has shown the last blow.
void rewardSlayer(Session& session, int dungeon) {
    const ExpeditionRow& row = *getDungeonCSVConfig(dungeon);
    p_dungeon_gain gain{.exp = row.hero_exp, .heros = dungeonHeroes(*session.account)};
    drawReward(gain, row.pass_award, session.random);
    grant(*session.account, gain);
    keepCardResult(*session.account, {.dungeon_id = dungeon, .exp = gain.exp, .money = gain.money, .item = gain.item});
    session.account->of<BossAttack>() = {};
    for (const Account* other : session.accounts.all())
        if (other->id != session.account->id && other->of<ActivityWatch>().listens)
            session.world.push(other->id, s2c_dungeon_activity_notice{.type = ACTIVE_ENDS, .id = dungeon});
}

// After a fall the player hears his standing unasked, for the window that offers the revive.
void fightWave(Session& session, const auto& request) {
    BossAttack& attack = session.account->of<BossAttack>();
    if (!bossRowOf(attack.dungeon) || attack.hasFallen) return session.refuse(request, ERROR_NOT_FOUND);
    WorldBoss& boss = todaysBoss(session.world, attack.dungeon);
    const CardTeam cards = dungeonCards(session);
    if (boss.slainAt) return session.refuse(request, ERROR_CLOSED);
    if (cards.empty()) return session.refuse(request, ERROR_NO_ARMY);

    const std::int64_t before = boss.damage[session.account->id];
    const s2c_dungeon_battle record = strike(session.world, boss, session.account->id, cards);
    attack.damage += boss.damage[session.account->id] - before;
    attack.hasFallen = record.result == cardBattleLost;
    session.push(record);
    if (attack.hasFallen) session.push(standingOf(session));
    if (record.result == cardBattleWon) rewardSlayer(session, attack.dungeon);
}

// An attack uses up its entry at once, since nearly all attacks end in a defeat. It meets the wave that is there now,
// even if the player has seen another.
void enter(Session& session, const c2s_dungeon_world_enter& request) {
    Account& account = *session.account;
    const int id = request.dungeon_id;
    if (!bossRowOf(id)) return session.refuse(request, ERROR_NOT_FOUND);
    const CAN_ENTER_DUNGEON allowed = expeditionsOf(account).canEnterDungeon(id, 1);
    if (allowed != CAN_ENTER_DUNGEON::CAN_ENTER) return session.refuse(request, errorOf(allowed));
    EnterDungeonSucceed(account.of<Expeditions>(), account.vip_level, id, 1, RunKind::Fought);
    account.of<BossAttack>() = {.dungeon = id, .revives = revivesAnAttack};
    tellExpeditions(session);
    session.reply(s2c_dungeon_world_enter{id});
    fightWave(session, request);
}

void revive(Session& session, const c2s_dungeon_boss_revive& request) {
    BossAttack& attack = session.account->of<BossAttack>();
    const DungeonRow* row = bossRowOf(attack.dungeon);
    if (!row || !std::exchange(attack.hasFallen, false)) return session.refuse(request, ERROR_NOT_FOUND);
    if (--attack.revives < 0) return session.refuse(request, ERROR_COUNT);
    const auto [kindA, amountA, kindB, amountB] = row->revive_cost;
    if (request.money_type != kindA && request.money_type != kindB) return session.refuse(request, ERROR_OTHER);
    const Cost price{request.money_type, request.money_type == kindA ? amountA : amountB};
    if (session.refuses(request, spend(session.account->village, price))) return;
    session.reply(standingOf(session));
    fightWave(session, request);
}

}  // namespace

void serveWorldBoss(Desk& desk) {
    desk.on<c2s_dungeon_activity_list>(listDungeons);
    desk.on<c2s_dungeon_world_boss>(showBoss);
    desk.on<c2s_dungeon_world_enter>(enter);
    desk.on<c2s_dungeon_world_next>([](Session& session, const auto& request) { fightWave(session, request); });
    desk.on<c2s_dungeon_boss_revive>(revive);
    desk.whenDayBegins(beginDay);
    desk.beforeLogin([](Session& session) {
        session.account->of<ActivityWatch>() = {};
        session.account->of<BossAttack>() = {};
    });
}

}  // namespace server
