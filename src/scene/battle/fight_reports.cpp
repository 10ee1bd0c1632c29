/*
 * Follows a fight that the player leads, reports its steps to the server and keeps the player's
 * account in step with them. Events come in through follow: each performed operation is sent and
 * then taken from the army, and the end sends the result. An ordinary fight is booked at once and
 * can be undone, while an expedition waits for recv_fb_battle_result. Both fill the outcome that
 * takeOutcome hands out. Refusals, whether of a request or of an untracked message, meet in
 * refuse.
 */
#include "scene/battle/fight_reports.h"

#include "battle/battle_result.h"
#include "battle/rewards.h"
#include "battle/unit/soldier_base.h"
#include "common/constants_texts.h"
#include "game.h"
#include "game_manager.h"
#include "hero/hero_store.h"
#include "messages/base.h"
#include "messages/hero.h"
#include "messages/role.h"
#include "net/requests.h"
#include "player/army/army_camps.h"
#include "player/attributes.h"
#include "player/comparison.h"
#include "player/deed.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "player/user_steps.h"

// The server works in order: what it refuses from now on was said in this fight, not in an earlier one.
FightReports::FightReports(Game& game, Battle& battle, Subject subject)
    : server(game, subject.openSeconds), game_(game), battle_(battle), subject_(subject) {
    // Not every server names what it refuses. If it is none of the requests, it was said in the fight.
    listening_ += game.net->received.connect([this](auto) { noRequestIsDue_ = game_.requests->refusedBy({}).empty(); });
    // A refusal that names its type is judged by that name, one without by what was noted when the
    // message was received. Other messages, and errors that can't be decoded, are passed over.
    listening_ += game.net->handled.connect([this](std::string_view key, std::string_view data) {
        s2c_message_err error;
        if (key != keyOf<s2c_message_err>() || !decode(data, error)) return;
        if (error.type.empty() ? noRequestIsDue_ : isWordOfFight(error.type)) refuse();
    });
}

FightReports::~FightReports() {
    // Leaving an expedition is told however it went, even if no result was sent.
    if (isExpedition()) game_.net->SendMsg(c2s_dungeon_exit{subject_.key});
}

void FightReports::refuse() {
    server.refuse(ERROR_NOT_FOUND);
    doubtAccount(*game_.MyPlayer);  // its troops have left the camps and the castle
}

void FightReports::follow(const BattleEvent& event) {
    if (std::holds_alternative<Began>(event) && !isExpedition())
        game_.net->SendMsg(c2s_fight_begin{static_cast<int>(battle_.setup().seed), subject_.key});
    if (const auto* performed = std::get_if<Performed>(&event)) {
        sendBattleOp(performed->operation);
        takeFromArmy(performed->operation.deed);
    }
    // The third star ends the fight, and the result tells it.
    if (const auto* won = std::get_if<StarsWon>(&event); won && won->stars < 3 && !isExpedition())
        game_.net->SendMsg(synBattleInfo(battle_, subject_.key.value_or(0)));
    if (std::holds_alternative<Ended>(event)) battleEnd();
}

// Gives back what a refused deed has taken. Of the army in the camps the server tells by itself.
std::function<void(Player&)> FightReports::undoOf(const Deed& deed) const {
    // The undo works on the account as it is when the refusal comes, so the spell returns at the
    // level that the laboratory has by then.
    if (const auto* spell = std::get_if<CastSpell>(&deed))
        return [type = spell->type](Player& later) {
            addTroops(later.spellFactory.spellCompletedList, type, 1, getTechnologyLevelByType(later.labMgr, type));
            changed(later, Topic::Spells);
        };
    if (std::holds_alternative<PlaceClanTroops>(deed))
        return [troops = battle_.setup().attacker.clanTroops](Player& later) {
            for (const p_troop_info& troop : troops) recv_donate_soldier(later, troop.type, troop.level, troop.num);
        };
    // An empty function tells sendBattleOp that there is nothing to give back.
    return {};
}

void FightReports::sendBattleOp(const Operation& operation) {
    const auto tell = [&](const auto& message) {
        const auto undo = undoOf(operation.deed);
        // Without an undo the message goes out untracked, and a refusal of it is noticed by the
        // listener set up in the constructor.
        if (!undo) return game_.net->SendMsg(message);
        game_.requests->request(message).undo(undo).refused(life_, [this](int) { refuse(); });
    };
    if (isExpedition()) {
        // Some operations may have no message in an expedition, and then nothing is sent.
        if (const auto message = dungeonFightOp(operation, subject_.key)) tell(*message);
        return;
    }
    const c2s_fight_op message = fightOp(operation, subject_.key);
    game_.steps->pushUserStep(EnumUserStep::Operation, message.op);
    tell(message);
}

// A rescue or a sparring costs no troops. What has been donated since the fight was opened stays in the castle.
void FightReports::takeFromArmy(const Deed& deed) {
    Player& player = *game_.MyPlayer;
    // The exception covers troops alone: spells and clan troops are taken in every type of battle.
    if (const auto* troop = std::get_if<PlaceTroop>(&deed);
        troop && battle_.setup().battleType != BATTLE_TYPE::SecondRevolt)
        removeSoldier(player, troop->type, 1);
    if (const auto* spell = std::get_if<CastSpell>(&deed)) {
        takeTroops(player.spellFactory.spellCompletedList, spell->type, 1);
        changed(player, Topic::Spells);
    }
    if (std::holds_alternative<PlaceClanTroops>(deed)) costClanTroop(player, battle_.setup().attacker.clanTroops);
}

void FightReports::battleEnd() {
    // If nothing was deployed, no result is booked and no outcome is made, so takeOutcome stays
    // empty.
    if (battle_.deployed().isUntouched()) return giveUp();
    if (!isExpedition()) return sendBattleResult();
    awaitsRewards_ = true;
    game_.requests->request(dungeonFightResult(battle_, subject_.key))
        .answeredBy<s2c_dungeon_result>()
        .wantedBy(life_)
        .refused(life_, [this](int) { refuse(); });
}

void FightReports::giveUp() { game_.net->SendMsg(c2s_fight_result2{subject_.key}); }

// The player has at once what the fight has brought. If the server refuses the result, he loses it again and is told
// so, even when he has left the fight.
void FightReports::sendBattleResult() {
    server.report();
    Player& player = *game_.MyPlayer;
    // Purses, trophies and room must be read before the booking. With room for 300 gold and a loot
    // of 500, the outcome has to show 200 lost; measured afterwards, the storage would be full and
    // all 500 would seem lost.
    const PursesBefore purses(player);
    const int before = player.trophy;
    Purse room = roomIn(player);
    bookBattleResult();
    purses.spentOn(game_.requests->request(fightResult(battle_, subject_.key.value_or(0))))
        .undo([before, booked = player.trophy](Player& later) {
            // The trophies go back only if nothing else has changed them. With 1200 before and
            // 1230 booked, an account at 1230 returns to 1200, but one at 1215 is left alone.
            if (later.trophy == booked) later.trophy = before;
        })
        .refused(game_.life, [this, &game = game_, fight = life_.alive()](int) {
            // This handler lives as long as the game, so the reports may be gone when it runs.
            // That is why the game is captured by itself, and members are touched only after the
            // fight has proved to be alive.
            game.requests->request(c2s_fetch_heros{});  // the result has said which of them are hurt
            if (!fight.expired()) return refuse();      // its scene leads away
            doubtAccount(*game.MyPlayer);
            tellOfLostFight(game, ERROR_NOT_FOUND);
        });
    outcome_ = outcome(room);
}

void FightReports::recv_fb_battle_result(const s2c_dungeon_result& result) {
    // The flag is cleared first, so a second result, or one that comes unasked, is ignored. A
    // fight already lost at the server gets no outcome either.
    if (!std::exchange(awaitsRewards_, false) || server.isLost()) return;
    addEnterExpedition(*game_.MyPlayer, subject_.expedition, battle_.battleStar());
    countHeroData();
    server.decide();
    Purse& room = roomWhenAsked(*game_.MyPlayer);
    // The loot takes its room first, and the rewards below get what is left of it.
    outcome_ = outcome(room);
    outcome_->rewards = result;
    outcome_->lost = takeIn(room, outcome_->rewards.money, outcome_->rewards.item);
}

int FightReports::trophies() const { return trophiesWon(battle_.setup().stakes, battle_.battleStar()); }

void FightReports::bookBattleResult() {
    Player& player = *game_.MyPlayer;
    const Loot& loot = battle_.field().getResourseList;
    for (const Cost gain : {Cost{GOLD, loot.gold}, Cost{WATER, loot.water}, Cost{OIL, loot.oil}})
        allocResourse(player, gain);
    const int before = player.trophy;
    // The change depends on the trophies held so far, so it is worked out from the count before it
    // is added.
    player.trophy += trophyChange(trophies(), before);
    countHeroData();
    changed(player, Topic::Account, Topic::Buildings);
    player.events(AttributesChanged{{{ATTR_TROPHY, {before, player.trophy}}}});
}

void FightReports::countHeroData() {
    for (const std::int64_t id : battle_.deployed().sentHeroes()) {
        const SoldierBase* fighter = battle_.heroOnField(id);
        Hero* hero = GetHeroData(*game_.MyPlayer, id);
        // The mark is only ever taken away here. A hero who isn't on the field, or whom the
        // account doesn't know, is skipped.
        if (fighter && hero && fighter->curLife < fighter->allLife) hero->full_hp = false;
    }
    changed(*game_.MyPlayer, Topic::Heroes);
}

// Moving the value out would leave the optional filled, so it is exchanged for an empty one, and a
// second call gets nothing.
std::optional<BattleOutcome> FightReports::takeOutcome() { return std::exchange(outcome_, std::nullopt); }

BattleOutcome FightReports::outcome(Purse& room) const {
    const BattleSetup& setup = battle_.setup();
    const Player& player = *game_.MyPlayer;
    // Loot and bonus draw on the same room in turn and add to the same loss. With room for 100
    // gold, a loot of 80 and a bonus of 50, the loot arrives whole, 20 of the bonus fit, and 30
    // are lost.
    Purse lost{};
    const auto arrived = [&](const Loot& loot) {
        const auto take = [&](int resource, int amount) { return takeIn(room, {resource, amount}, lost); };
        return Loot{take(GOLD, loot.gold), take(WATER, loot.water), take(OIL, loot.oil)};
    };
    const Loot loot = arrived(battle_.field().getResourseList);
    const Loot bonus = arrived(leagueBonus(setup.battleType, player.trophy, battle_.battleStar()));
    std::vector<Hero> heroes;
    // The heroes are copied after countHeroData has run in both callers, so the outcome shows who
    // was hurt and doesn't change with the account.
    for (const std::int64_t id : battle_.deployed().sentHeroes())
        if (const Hero* hero = GetHeroData(player, id)) heroes.push_back(*hero);
    // The trophy change is reckoned from the attacker's count in the setup, because the player's
    // own may already include this fight.
    return {.type = setup.battleType,
            .forFriend = setup.battleType == BATTLE_TYPE::SecondRevolt && game_.Manager->entries.fightsForFriend(),
            .stars = battle_.battleStar(),
            .destroyed = battle_.battleBroke(),
            .loot = loot,
            .trophies = trophyChange(trophies(), setup.attacker.trophies),
            .leagueTrophies = player.trophy,
            .bonus = bonus,
            .lost = lost,
            .used = battle_.deployed().used(),
            .heroes = heroes};
}
