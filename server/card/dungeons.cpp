// Card dungeons, wave by wave. A victory is paid as soon as it is decided, so a lost line loses at most the chest. A
// defeat or a run that is broken off costs nothing.
#include "server/card/dungeons.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "common/constants_card.h"
#include "common/grid.h"
#include "server/card/teams.h"
#include "server/expedition/drops.h"
#include "server/expedition/expeditions.h"
#include "server/world.h"

namespace server {
namespace {

struct CardRun {
    static constexpr const char* savedAs = "cardRun";
    int dungeon = 0;
    int nextWave = 0;  // 0: none follows
    int chest = 0;     // the sum of its cell's x and y, until it is opened
    std::optional<s2c_dungeon_result> result;
    static void each(auto& self, auto&& field) {
        field("dungeon", self.dungeon);
        field("nextWave", self.nextWave);
        field("chest", self.chest);
        field("result", self.result);
    }
};

// A cell for the chest: well inside the map, with no obstacle on it or beside it.
MapPoint chestCellOf(int dungeon, Random& random) {
    constexpr int first = 10, last = 30;
    const CardFieldRow* field = g_CSVHashConfig.cardField.find(dungeon);
    if (!field) field = g_CSVHashConfig.cardField.find(firstExpedition);
    const std::vector<int> obstacles = field ? field->jq_card_battle_obs_pos : std::vector<int>{};
    std::vector<MapPoint> cells;
    for (int x = first; x <= last; ++x)
        for (int y = first; y <= last; ++y) {
            const auto isNear = [&](int obstacle) {
                const MapPoint cell = getMapPointByNum(obstacle);
                return std::abs(cell.x - x) <= 1 && std::abs(cell.y - y) <= 1;
            };
            if (std::ranges::none_of(obstacles, isNear)) cells.push_back({x, y});
        }
    return cells.empty() ? MapPoint{first, first} : random.pick(cells);
}

// Each card that falls in the last wave costs a star.
void win(Session& session, const CardFight& lastWave) {
    const int dungeon = session.account->of<CardRun>().dungeon;
    const int fallen = static_cast<int>(lastWave.attackers.size() - unitsOf(lastWave.attackers).size());
    const auto result =
        winExpedition(session, dungeon, std::max(mostExpeditionStars - fallen, 1), dungeonHeroes(*session.account));
    const MapPoint cell = chestCellOf(dungeon, session.random);
    session.account->of<CardRun>() = {.dungeon = dungeon, .chest = cell.x + cell.y, .result = result};
    session.push(s2c_dungeon_chest{{cell.x, cell.y}});
}

// Energy and entries are checked for every wave: a sweep may have used them up in between.
void fightNextWave(Session& session, const auto& request) {
    CardRun& run = session.account->of<CardRun>();
    const DungeonRow* row = g_CSVHashConfig.dungeon.find(run.dungeon);
    if (!row || run.nextWave < 1 || run.nextWave > usualCardWaves) return session.refuse(request, ERROR_NOT_FOUND);
    const CAN_ENTER_DUNGEON allowed = expeditionsOf(*session.account).canEnterDungeon(run.dungeon, 1);
    if (allowed != CAN_ENTER_DUNGEON::CAN_ENTER) return session.refuse(request, errorOf(allowed));
    const CardTeam own = dungeonCards(session), monsters = monsterCards(row->m[run.nextWave - 1]);
    if (own.empty()) return session.refuse(request, ERROR_NO_ARMY);

    const CardFight fight = fightCards(own, monsters, session.random());
    const int outcome = outcomeOf(fight, run.nextWave == usualCardWaves);
    run.nextWave = outcome == waveWon ? run.nextWave + 1 : 0;
    session.push(s2c_dungeon_battle{fight.rounds, outcome, unitsOf(own), unitsOf(monsters)});
    if (outcome == cardBattleWon) win(session, fight);
}

// A chest gives the dungeon's drops once more, and a part of its coins.
void openChest(Session& session, const c2s_dungeon_chest_result& request) {
    CardRun& run = session.account->of<CardRun>();
    const ExpeditionRow* row = getDungeonCSVConfig(run.dungeon);
    if (!row || !run.chest || request.pos != std::exchange(run.chest, 0))
        return session.refuse(request, ERROR_NOT_FOUND);
    p_dungeon_gain gain;
    drawReward(gain, row->pass_award, session.random);
    for (p_id_num& money : gain.money) money.num = money.num * chestMoneyPercent / 100;
    grant(*session.account, gain);
    session.reply(s2c_dungeon_chest_result{.money = gain.money, .item = gain.item});
}

// With the result, the client books the entry by itself: the true figures are sent after it.
void tellResult(Session& session, const c2s_dungeon_result& request) {
    const auto& result = session.account->of<CardRun>().result;
    if (!result) return session.refuse(request, ERROR_NOT_FOUND);
    session.reply(*result);
    tellExpeditions(session);
}

}  // namespace

void enterCardDungeon(Session& session, const c2s_dungeon_enter& request) {
    const ExpeditionRow* row = getDungeonCSVConfig(request.dungeon_id);
    if (!row || row->type == DungeonType::WorldBoss) return session.refuse(request, ERROR_NOT_FOUND);
    session.account->of<CardRun>() = {.dungeon = row->id, .nextWave = 1};
    fightNextWave(session, request);
}

// He may have left before he heard of his victory.
void leaveCardDungeon(Session& session) {
    if (std::exchange(session.account->of<CardRun>(), {}).result) tellExpeditions(session);
}

void keepCardResult(Account& account, const s2c_dungeon_result& result) { account.of<CardRun>() = {.result = result}; }

void serveCardDungeons(Desk& desk) {
    desk.on<c2s_dungeon_next>([](Session& session, const auto& request) { fightNextWave(session, request); });
    desk.on<c2s_dungeon_chest_result>(openChest);
    desk.on<c2s_dungeon_result>(tellResult);
    desk.beforeLogin([](Session& session) { session.account->of<CardRun>() = {}; });
}

}  // namespace server
