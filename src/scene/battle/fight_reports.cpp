#include "scene/battle/fight_reports.h"

#include <algorithm>

#include "battle/battle_result.h"
#include "battle/rewards.h"
#include "battle/unit/soldier_base.h"
#include "game.h"
#include "game_manager.h"
#include "hero/hero_store.h"
#include "net/requests.h"
#include "player/army/army_camps.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "player/user_steps.h"

FightReports::~FightReports() {
    if (isExpedition()) game_.net->SendMsg(c2s_dungeon_exit{});
}

void FightReports::follow(const BattleEvent& event) {
    if (std::holds_alternative<Began>(event) && !isExpedition()) {
        game_.net->SendMsg(c2s_fight_begin{static_cast<int>(battle_.setup().seed)});
        // The server ends the shield without saying so. Before a raid, the search has dropped it already.
        if (battle_.setup().battleType == BATTLE_TYPE::Revenge) resetShieldTime(*game_.MyPlayer);
    }
    if (const auto* performed = std::get_if<Performed>(&event)) {
        sendBattleOp(performed->operation);
        takeFromArmy(performed->operation.deed);
    }
    // The third star ends the fight, and the result tells it.
    if (const auto* won = std::get_if<StarsWon>(&event); won && won->stars < 3 && !isExpedition())
        game_.net->SendMsg(synBattleInfo(battle_, subject_.key));
    if (std::holds_alternative<Ended>(event)) battleEnd();
}

void FightReports::sendBattleOp(const Operation& operation) {
    if (isExpedition()) {
        if (const auto message = dungeonFightOp(operation)) game_.net->SendMsg(*message);
        return;
    }
    const c2s_fight_op message = fightOp(operation);
    game_.steps->pushUserStep(EnumUserStep::Operation, message.op);
    game_.net->SendMsg(message);
}

// A rescue or a sparring costs no troops.
void FightReports::takeFromArmy(const Deed& deed) {
    Player& player = *game_.MyPlayer;
    if (const auto* troop = std::get_if<PlaceTroop>(&deed);
        troop && battle_.setup().battleType != BATTLE_TYPE::SecondRevolt)
        removeSoldier(player, troop->type, 1);
    if (const auto* spell = std::get_if<CastSpell>(&deed)) {
        takeTroops(player.spellFactory.spellCompletedList, spell->type, 1);
        changed(player, Topic::Spells);
    }
    if (std::holds_alternative<PlaceClanTroops>(deed)) removeClanTroop(player);
}

void FightReports::battleEnd() {
    if (battle_.deployed().isUntouched()) return game_.net->SendMsg(c2s_fight_result2{});
    countHeroData();
    if (!isExpedition()) return sendBattleResult();
    game_.net->SendMsg(dungeonFightResult(battle_));
    addEnterExpedition(*game_.MyPlayer, subject_.expedition, battle_.battleStar());
}

int FightReports::trophies() const { return trophiesWon(battle_.setup().stakes, battle_.battleStar()); }

void FightReports::sendBattleResult() {
    Player& player = *game_.MyPlayer;
    const Loot& loot = battle_.field().getResourseList;
    auto request = game_.requests->request(fightResult(battle_, subject_.key));
    for (const Cost gain : {Cost{GOLD, loot.gold}, Cost{WATER, loot.water}, Cost{OIL, loot.oil}}) {
        const int before = held(player, gain.type);
        allocResourse(player, gain);
        request.hasSpent({gain.type, before - held(player, gain.type)});
    }
    const int change = std::max(trophies(), -player.trophy);
    player.trophy += change;
    request.undo([change](Player& later) { later.trophy -= change; });
    changed(player, Topic::Account, Topic::Buildings);
}

void FightReports::countHeroData() {
    for (const std::int64_t id : battle_.deployed().sentHeroes()) {
        const SoldierBase* fighter = battle_.heroOnField(id);
        Hero* hero = GetHeroData(*game_.MyPlayer, id);
        if (fighter && hero && fighter->curLife < fighter->allLife) hero->full_hp = false;
    }
    changed(*game_.MyPlayer, Topic::Heroes);
}

BattleOutcome FightReports::outcome() const {
    const BattleSetup& setup = battle_.setup();
    std::vector<Hero> heroes;
    for (const std::int64_t id : battle_.deployed().sentHeroes())
        if (const Hero* hero = GetHeroData(*game_.MyPlayer, id)) heroes.push_back(*hero);
    return {.type = setup.battleType,
            .forFriend = setup.battleType == BATTLE_TYPE::SecondRevolt && game_.Manager->entries.fightsForFriend(),
            .stars = battle_.battleStar(),
            .destroyed = battle_.battleBroke(),
            .loot = battle_.field().getResourseList,
            .trophies = trophies(),
            .leagueTrophies = game_.MyPlayer->trophy,
            .bonus = leagueBonus(setup.battleType, game_.MyPlayer->trophy, battle_.battleStar()),
            .used = battle_.deployed().used(),
            .heroes = heroes};
}
