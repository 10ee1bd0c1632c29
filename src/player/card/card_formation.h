#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "messages/dungeon.h"

// The six slots in which cards stand: in dungeons, against the world boss and in the arena.

constexpr int MAX_FORMATION_POS_NUM = 6;
constexpr int INVALID_FORMATION_POS = 0, INVALID_FORMATION_CARD_ID = 0;
constexpr std::int64_t INVALID_FORMATION_HERO_ID = 0, INVALID_FORMATION_ROLE_ID = 0;

constexpr bool isFormationPos(int pos) { return pos >= 1 && pos <= MAX_FORMATION_POS_NUM; }

// A slot is empty, holds an own hero, or a card that another player lends. One that names both is lent.
inline bool isLent(const p_stance& slot) { return slot.role_id != INVALID_FORMATION_ROLE_ID; }
inline bool isOwn(const p_stance& slot) { return !isLent(slot) && slot.hero_id != INVALID_FORMATION_HERO_ID; }

class CardFormation {
public:
    CardFormation();  // six empty slots

    const p_stance* at(int pos) const;  // null outside 1 to 6
    // Each is false, and changes nothing, for a slot outside 1 to 6.
    bool set(const p_stance& slot);
    bool swap(int posA, int posB);

    void fill(std::span<const std::int64_t> heroes);               // empties all; the first six stand from slot 1 on
    std::vector<std::int64_t> ownHeroes() const;                   // in the order of their slots
    std::int64_t lender() const;                                   // of the first lent card; 0: there is none
    const std::vector<p_stance>& slots() const { return slots_; }  // all six, as messages carry them

    friend bool operator==(const CardFormation&, const CardFormation&) = default;

private:
    std::vector<p_stance> slots_;
};

// A formation as the battle scene gets it. A hero's card is his type x 1000 + his level, a monster's is its row.
using CardIds = std::array<int, MAX_FORMATION_POS_NUM>;
constexpr int cardIdOf(int heroType, int level) { return heroType * 1000 + level; }
constexpr int heroTypeOfCard(int cardId) { return cardId / 1000; }

// An event: the dungeon's formation has changed. A card battle takes it over between two waves.
struct CardsRearranged {
    CardIds cards{};
};
