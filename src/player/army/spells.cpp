/*
 * Brews spells one after the other and keeps the finished ones. queueSpells checks, queues and
 * takes the price; brewStep moves a finished spell to the completed list, and unqueueSpells pays
 * back what it takes out. Status and remaining time come from the functions that barracks use too.
 * Queued spells already count against the capacity, so a finished one has its place and needn't
 * wait for room.
 */
#include "player/army/spells.h"

#include "player/army/training.h"
#include "player/building/storage_rules.h"
#include "player/village.h"

namespace {

int numberOf(const auto& entries) {
    int number = 0;
    for (const auto& entry : entries) number += entry.num;
    return number;
}

void addSpellToCompletedList(Village& village, int count) {
    auto& factory = village.spellFactory;
    // Needs a queue that isn't empty. The type is copied before finishHead changes the entry it
    // comes from.
    const int type = factory.spellCreatingList.entries.front().type;
    factory.spellCreatingList.finishHead(count, village.milliseconds());
    // The level is the one at completion, not the one at queueing.
    addTroops(factory.spellCompletedList, type, count, getTechnologyLevelByType(village.labMgr, type));
}

}  // namespace

const BuildRecord* spellFactoryOf(const Village& village) { return village.buildModel.firstOf(SPELL_FACTORY); }

int getTotalCapacity(const Village& village) {
    const BuildRecord* factory = spellFactoryOf(village);
    const BuildRow* row = factory ? factory->configData() : nullptr;
    return row ? functionValue(*row, SpellsHeld) : 0;
}

int getCurCapacity(const SpellFactory& factory) {
    // Each spell takes one place whatever its type: 3 ready and 2 queued make 5.
    return numberOf(factory.spellCompletedList) + numberOf(factory.spellCreatingList.entries);
}

Missing canCreateSpell(const Village& village, int type, int count) {
    const BuildRecord* factory = spellFactoryOf(village);
    const BuildRow* row = factory ? factory->configData() : nullptr;
    const SpellRow* spell = getSpellConfigInfo(village.labMgr, type);
    if (!row || !spell || count < 1) return {Missing::Unknown};
    if (factory->isUpgrading()) return {Missing::Busy};
    if (spell->level == 0) return {Missing::Research, type};
    if (!makes(*row, type)) return {Missing::Level, SPELL_FACTORY, levelThatMakes(SPELL_FACTORY, type)};
    // With a capacity of 5 and 4 places taken, one more passes and two give Place.
    if (getTotalCapacity(village) - getCurCapacity(village.spellFactory) < count) return {Missing::Place};
    return checkResourseEnough(village, {spell->cost_type, spell->cost_value * count});
}

Missing queueSpells(Village& village, int type, int count) {
    if (const auto missing = canCreateSpell(village, type, count)) return missing;
    const SpellRow& spell = *getSpellConfigInfo(village.labMgr, type);
    village.spellFactory.spellCreatingList.add(type, count, village.milliseconds());
    costResourse(village, {spell.cost_type, spell.cost_value * count});
    return {};
}

void unqueueSpells(Village& village, int type, int count) {
    const int taken = village.spellFactory.spellCreatingList.take(type, count);
    // Pays for the number really taken out, which may be less than `count`.
    allocResourse(village, priceOfUnits(village, type, taken));
}

std::optional<ProductionStatus> getCurCreatingSpell(const Village& village) {
    const BuildRecord* factory = spellFactoryOf(village);
    if (!factory) return {};
    return currentWork(village, village.spellFactory.spellCreatingList, factory->serverId);
}

// Moves at most one spell a call. The next one starts at the time of the call, so time that passed
// after the first was done isn't credited to it.
bool brewStep(Village& village) {
    const auto head = getCurCreatingSpell(village);
    if (!head || !head->isCompleted) return false;
    addSpellToCompletedList(village, 1);
    return true;
}

int getRemainTime(const Village& village) {
    const BuildRecord* factory = spellFactoryOf(village);
    return factory ? secondsOfWork(village, village.spellFactory.spellCreatingList, factory->serverId) : 0;
}

void finishSpellQueue(Village& village) {
    // Takes a whole entry a turn, whatever time it has left, and relies on finishHead to drop an
    // entry whose units are all done.
    auto& queue = village.spellFactory.spellCreatingList;
    while (!queue.entries.empty()) addSpellToCompletedList(village, queue.entries.front().num);
}
