#pragma once

#include <optional>

#include "common/missing.h"
#include "player/army/army.h"

struct BuildRecord;

// Spells are brewed one after the other. Queued and ready spells share the room of the factory.
const BuildRecord* spellFactoryOf(const Village& village);
int getTotalCapacity(const Village& village);
int getCurCapacity(const SpellFactory& factory);
Missing canCreateSpell(const Village& village, int type, int count);
Missing queueSpells(Village& village, int type, int count);
void unqueueSpells(Village& village, int type, int count);  // pays the price back
std::optional<ProductionStatus> getCurCreatingSpell(const Village& village);
bool brewStep(Village& village);            // true when a spell became ready
int getRemainTime(const Village& village);  // seconds of brewing left
void finishSpellQueue(Village& village);
