/*
 * Holds the six slots of a formation. Slot n lies at index n - 1 and keeps pos n, so at, set and
 * swap check a position before they use it as an index.
 */
#include "player/card/card_formation.h"

#include <algorithm>
#include <utility>

CardFormation::CardFormation() {
    for (int pos = 1; pos <= MAX_FORMATION_POS_NUM; ++pos) slots_.push_back({.pos = pos});
}

const p_stance* CardFormation::at(int pos) const { return isFormationPos(pos) ? &slots_[pos - 1] : nullptr; }

bool CardFormation::set(const p_stance& slot) {
    if (!isFormationPos(slot.pos)) return false;
    slots_[slot.pos - 1] = slot;
    if (isLent(slot)) slots_[slot.pos - 1].hero_id = INVALID_FORMATION_HERO_ID;
    return true;
}

bool CardFormation::swap(int posA, int posB) {
    if (!isFormationPos(posA) || !isFormationPos(posB)) return false;
    // Only the contents trade places. Swapping whole slots would carry pos along and break its
    // match with the index.
    std::swap(slots_[posA - 1].hero_id, slots_[posB - 1].hero_id);
    std::swap(slots_[posA - 1].role_id, slots_[posB - 1].role_id);
    return true;
}

void CardFormation::fill(std::span<const std::int64_t> heroes) {
    *this = {};
    int pos = 0;
    // From the seventh hero on, set refuses the position and the hero is left out. An id of 0 uses
    // up a position but leaves it empty.
    for (const std::int64_t hero : heroes) set({.pos = ++pos, .hero_id = hero});
}

std::vector<std::int64_t> CardFormation::ownHeroes() const {
    std::vector<std::int64_t> heroes;
    for (const p_stance& slot : slots_)
        if (isOwn(slot)) heroes.push_back(slot.hero_id);
    return heroes;
}

std::int64_t CardFormation::lender() const {
    const auto slot = std::ranges::find_if(slots_, isLent);
    return slot == slots_.end() ? INVALID_FORMATION_ROLE_ID : slot->role_id;
}
