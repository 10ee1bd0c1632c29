// A followed player's fights. Heroes cost nothing, so they go alone where that is enough.
#include <algorithm>

#include "battle/battle_result.h"
#include "battle/order/raider.h"
#include "battle/rewards.h"
#include "hero/hero_config.h"
#include "messages/dungeon.h"
#include "messages/fight.h"
#include "server/balance/armies.h"
#include "server/balance/followed_player.h"
#include "server/expedition/expeditions.h"

namespace server::balance {
namespace {

enum class Army { Heroes, All };

BattleSetup with(Army army, BattleSetup setup) {
    keepBestHeroes(setup.attacker, setup.heroes.halls);
    if (army == Army::Heroes) {
        setup.attacker.troops.clear();
        setup.attacker.spells.clear();
        setup.attacker.clanTroops.clear();
    }
    return setup;
}

HeroAllowance halls(const FollowedPlayer& player) { return heroAllowance(player.village().buildModel.buildList, 0); }

bool campsAreFull(const Village& village) {
    return getCurTroopCapacity(village) * 10 >= getTotalTroopCapacity(village) * 9;
}

int defeatsAt(const FollowedPlayer& player, int id) {
    const auto found = player.defeats.find(id);
    return found == player.defeats.end() ? 0 : found->second;
}

// The first of these items that can be won in an expedition which he has passed names the expedition.
int sourceOf(const FollowedPlayer& player, const std::vector<int>& items) {
    const ExpeditionRules rules = expeditionsOf(player.account());
    for (const int item : items)
        for (const HeroMaterialRow* source : GetPromptList(item))
            if (rules.isDungeonPassed(source->dungeon_id) &&
                rules.canEnterDungeon(source->dungeon_id, 1) == CAN_ENTER_DUNGEON::CAN_ENTER &&
                defeatsAt(player, source->dungeon_id) == 0)
                return source->dungeon_id;
    return 0;
}

// The next one that he has never passed, unless he has lost there before and has no army now. Else one that holds what
// he lacks, or the last one that he has passed.
int nextExpedition(const FollowedPlayer& player) {
    constexpr int mostDefeats = 2;
    const ExpeditionRules rules = expeditionsOf(player.account());
    int last = 0;
    for (const ExpeditionRow& row : g_CSVConfig.expedition) {
        if (!isOnTheMap(row) || rules.canEnterDungeon(row.id, 1) != CAN_ENTER_DUNGEON::CAN_ENTER) continue;
        const int defeats = defeatsAt(player, row.id);
        if (rules.isDungeonPassed(row.id))
            last = defeats == 0 ? row.id : last;
        else if (defeats < mostDefeats && (defeats == 0 || campsAreFull(player.village())))
            return row.id;
    }
    std::vector<int> wanted{itemForResearch(player)};
    std::ranges::copy(itemsForHeroes(player), std::back_inserter(wanted));
    const int source = sourceOf(player, wanted);
    return source ? source : last;
}

std::vector<p_goods> goodsOf(const Loot& loot) { return {{GOLD, loot.gold}, {WATER, loot.water}}; }

// Gems that no builder waits for save him fights where he has won before.
bool sweep(FollowedPlayer& player, int id) {
    constexpr int enoughGems = 2000;
    if (player.village().gem < enoughGems || !expeditionsOf(player.account()).isDungeonPassed(id)) return false;
    const int before = player.purse();
    const auto swept = player.ask(c2s_dungeon_trust{.dungeon_id = id, .count = 1, .trust_type = TRUST_FOR_GEMS})
                           .find<s2c_dungeon_trust>();
    if (swept) player.book("expeditions", goodsIn(swept->result), before);
    return swept.has_value();
}

}  // namespace

bool goOnExpedition(FollowedPlayer& player) {
    const int id = nextExpedition(player);
    if (id && sweep(player, id)) return true;
    const auto opened = id ? player.ask(c2s_dungeon_enter{id}).find<s2c_dungeon_fight>() : std::nullopt;
    if (!opened) return false;
    const Army army = player.defeats[id] ? Army::All : Army::Heroes;
    Battle battle(with(army, battleSetupOf(*opened, 1, halls(player))));
    raidFrom(battle, player.defeats[id] % mapEdges);
    player.pass(battle.duration());
    for (const Operation& operation : battle.log())
        if (const auto told = dungeonFightOp(operation, opened->key)) player.ask(*told);
    const int before = player.purse();
    const auto result = player.ask(dungeonFightResult(battle, opened->key)).find<s2c_dungeon_result>();
    player.defeats[id] = battle.battleStar() > 0 ? 0 : player.defeats[id] + 1;
    if (!result) return false;
    player.book("expeditions", goodsIn({.money = result->money, .item = result->item}), before);
    return true;
}

bool raidSomebody(FollowedPlayer& player) {
    const auto opened = player.ask(c2s_role_find_match{.is_start = true}).find<s2c_fight_data>();
    if (!opened) return false;
    constexpr int seed = 1;
    const BattleData sides = battleOf(*opened);
    const Army army = campsAreFull(player.village()) ? Army::All : Army::Heroes;
    Battle battle(with(army, battleSetupOf(sides, seed, halls(player))));
    raidFrom(battle, 0);
    player.pass(battle.duration());
    player.ask(c2s_fight_begin{seed, opened->key});
    for (const Operation& operation : battle.log()) player.ask(fightOp(operation, opened->key));
    const int before = player.purse();
    const bool settled = static_cast<bool>(player.ask(fightResult(battle, opened->key)));
    Loot won = battle.field().getResourseList;
    won += leagueBonus(BATTLE_TYPE::Raid, player.account().trophy, battle.battleStar());
    player.book("raids", goodsOf(won), before);
    return settled;
}

}  // namespace server::balance
