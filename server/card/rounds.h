#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "hero/hero.h"
#include "messages/dungeon.h"

struct Village;

// How every card battle is decided: in the arena, in a dungeon and against the world boss.
namespace server {

struct Card {
    int pos = 0;      // slot
    int type_id = 0;  // row of hero.csv or monster.csv
    int hp = 0, max_hp = 0;
    int damage = 0;
    int blow = 0;                    // the skill of its ordinary action
    int skill = 0, skill_level = 1;  // of every third round; a monster has none
};
using CardTeam = std::vector<Card>;

// `beside` names the owner's heroes in the same formation: their combinations count.
Card heroCard(const Village& owner, const Hero& hero, int pos, std::span<const std::int64_t> beside = {});
CardTeam monsterCards(std::span<const int> wave);  // ids by slot, 0 an empty one; each at full life

std::vector<p_card_unit> unitsOf(const CardTeam& team);  // the living ones

struct CardFight {
    std::vector<p_card_round> rounds;
    bool isWon = false;             // by the attackers
    CardTeam attackers, defenders;  // with the life that they have left
    std::int64_t damage = 0;        // life that the defenders have lost
};

// The sides take turns, slot by slot, and hit the first living enemy. Attackers who haven't won after 30 rounds have
// lost. The same teams and seed give the same fight.
CardFight fightCards(CardTeam attackers, CardTeam defenders, std::uint64_t seed);
int outcomeOf(const CardFight& wave, bool isLast);  // the `result` of its record

}  // namespace server
