/*
 * Decides card battles from two teams and a seed, and records each action. heroCard and
 * monsterCards turn heroes and table rows into cards; fightCards then lets playRound give the
 * living cards their acts, round after round, until a side is dead or the rounds run out. The acts
 * change the life in the teams that fightCards holds, so a blow counts at once for the cards that
 * follow. Random numbers are drawn in the order of the acts, so another order changes the fight
 * that a seed gives.
 */
#include "server/card/rounds.h"

#include <algorithm>
#include <array>

#include "common/constants_card.h"
#include "core/random.h"
#include "hero/hero_attributes.h"
#include "player/card/card_formation.h"
#include "player/village.h"
#include "server/figures.h"

namespace server {
namespace {

constexpr int strikeSkill = 5010, shotSkill = 5012, healingSkill = 5005;
constexpr int shortestShot = 30;  // a hero with at least this reach shoots
constexpr std::array shootingMonsters{1002, 2002, 3002, 3003, 3004, 4002, 4003, 5002, 6002, 6003, 6004, 6005};

bool lives(const Card& card) { return card.hp > 0; }

std::int64_t lifeOf(const CardTeam& team) {
    std::int64_t life = 0;
    for (const Card& card : team) life += card.hp;
    return life;
}

Card* mostWounded(CardTeam& team) {
    // Dead cards count as missing nothing, so they aren't healed back to life; null means that
    // nobody living is hurt.
    const auto missing = [](const Card& card) { return lives(card) ? card.max_hp - card.hp : 0; };
    const auto found = std::ranges::max_element(team, {}, missing);
    return found != team.end() && missing(*found) > 0 ? &*found : nullptr;
}

struct Side {
    CardTeam& cards;
    int number;
};

// A healer whose side is unhurt strikes like anybody else.
p_card_action act(const Card& actor, Side own, Side other, int round, Random& random) {
    const bool isSkillRound = actor.skill && round % roundsASkill == 0;
    const bool heals = actor.skill == healingSkill;
    Card* patient = isSkillRound && heals ? mostWounded(own.cards) : nullptr;
    const bool usesSkill = isSkillRound && (!heals || patient);
    const int spread = actor.damage * cardSpreadPercent / 100;
    // With a damage of 100 and a spread of 10 percent, the draw lies between 90 and 110. The floor
    // of 1 keeps weak cards from striking for nothing.
    const int amount = std::max(1, actor.damage + random.between(-spread, spread)) * (usesSkill ? skillFactor : 1);

    // find_if finds somebody here, because playRound lets a card act only while the other side has
    // life.
    Card& target = patient ? *patient : *std::ranges::find_if(other.cards, lives);
    target.hp = std::clamp(target.hp + (patient ? amount : -amount), 0, target.max_hp);
    // effect_val is the whole amount, even where the life was clamped: a blow of 50 on a card with
    // 30 left takes 30 and reports 50.
    return {.atk_pos = actor.pos,
            .atk_type = own.number,
            .skill_id = usesSkill ? actor.skill : actor.blow,
            .skill_lvl = usesSkill ? actor.skill_level : 1,
            .list = {{.def_pos = target.pos, .def_type = patient ? own.number : other.number, .effect_val = amount}}};
}

p_card_round playRound(Side attackers, Side defenders, int number, Random& random) {
    p_card_round round;
    for (int pos = 1; pos <= MAX_FORMATION_POS_NUM; ++pos)
        for (const auto& [own, other] : {std::pair{attackers, defenders}, std::pair{defenders, attackers}}) {
            // Looked up at its turn, so a card that fell earlier in the round acts no more. The
            // pairs copy the Sides, but these hold references, so the blows reach the real teams.
            const auto actor = std::ranges::find(own.cards, pos, &Card::pos);
            if (actor != own.cards.end() && lives(*actor) && lifeOf(other.cards) > 0)
                round.list.push_back(act(*actor, own, other, number, random));
        }
    return round;
}

}  // namespace

Card heroCard(const Village& owner, const Hero& hero, int pos, std::span<const std::int64_t> beside) {
    const HeroAttributes attributes = GetHeroAttributeData(owner.equips, hero);
    auto bonus = GetCombinationAttributeData(owner.heroes, hero, beside);
    const HeroRow* row = g_CSVHashConfig.hero.find(hero.type_id);
    const int life = std::max(1, attributes.hp + bonus[PROPERTY_HP]);
    return {.pos = pos,
            .type_id = hero.type_id,
            .hp = life,
            .max_hp = life,
            .damage = attributes.damage + bonus[PROPERTY_DAMAGE],
            .blow = attributes.attack_range >= shortestShot ? shotSkill : strikeSkill,
            .skill = row ? row->skill2 : 0,
            .skill_level = row ? row->color : 1};
}

CardTeam monsterCards(std::span<const int> wave) {
    CardTeam team;
    int pos = 0;
    for (const int id : wave) {
        // Counted before the lookup, so that a gap keeps its place: in a wave of 1002, 0 and 2002
        // the monsters stand in slots 1 and 3.
        ++pos;
        if (const MonsterRow* row = g_CSVHashConfig.monster.find(id))
            team.push_back({.pos = pos,
                            .type_id = id,
                            .hp = row->hp,
                            .max_hp = row->hp,
                            .damage = row->hp / blowsInAMonstersLife,
                            .blow = std::ranges::count(shootingMonsters, id) ? shotSkill : strikeSkill});
    }
    return team;
}

std::vector<p_card_unit> unitsOf(const CardTeam& team) {
    std::vector<p_card_unit> units;
    for (const Card& card : team)
        if (lives(card)) units.push_back({card.pos, card.type_id, card.hp, card.max_hp});
    return units;
}

CardFight fightCards(CardTeam attackers, CardTeam defenders, std::uint64_t seed) {
    // act hits the first living card in list order, which is sure to be the lowest slot only after
    // this sort.
    for (CardTeam* team : {&attackers, &defenders}) std::ranges::sort(*team, {}, &Card::pos);
    Random random(seed);
    CardFight fight{.damage = lifeOf(defenders)};
    for (int round = 1; round <= mostCardRounds && lifeOf(attackers) > 0 && lifeOf(defenders) > 0; ++round)
        fight.rounds.push_back(playRound({attackers, ownCamp}, {defenders, opposingCamp}, round, random));
    fight.isWon = lifeOf(attackers) > 0 && lifeOf(defenders) == 0;
    // Defenders who came in wounded may be healed above the life they started with; the damage is
    // then 0, not negative.
    fight.damage = std::max<std::int64_t>(0, fight.damage - lifeOf(defenders));
    fight.attackers = std::move(attackers);
    fight.defenders = std::move(defenders);
    return fight;
}

int outcomeOf(const CardFight& wave, bool isLast) {
    if (!wave.isWon) return cardBattleLost;
    return isLast ? cardBattleWon : waveWon;
}

}  // namespace server
