#pragma once

#include <array>
#include <span>

#include "player/building/building.h"

// Gold, water and oil lie in the buildings: the purse is what the town hall and the storages hold. Producers keep their
// own stock until it is collected. Client and server spread and take every amount by the same rules, so both know what
// lies where.

struct Store {
    int* stock = nullptr;
    int capacity = 0;
    int space() const { return capacity - *stock; }
};

// The town hall is filled first and emptied last; the storages share the rest evenly.
int allocResourse(Store townHall, std::span<const Store> storages, int amount);  // returns what didn't fit
// Paying more than there is takes the town hall's stock below 0.
void payResourse(Store townHall, std::span<const Store> storages, int amount);

int allocResourse(BuildList& buildings, int resource, int amount);
void payResourse(BuildList& buildings, int resource, int amount);

using Purse = std::array<int, 3>;  // gold, water, oil
Purse getAllResourse(const BuildList& buildings);
Purse getAllRam(const BuildList& buildings);  // what the purse may hold, as players see it

int functionValue(const BuildRow& row, int kind);  // of the first function entry of this kind, else 0
int holdingOf(const BuildRow& row);                // what a producer or the clan castle keeps at most
int outputAnHour(const BuildRow& row);
std::span<const int> unitsMade(const BuildRow& row);  // types that barracks and the spell factory make
bool makes(const BuildRow& row, int unitType);
int levelThatMakes(int buildType, int unitType);  // the first one; 0 if none does

// `seconds` of production, in which a boosted second counts several times. True when the stock has grown.
bool produce(BuildRecord& producer, long long seconds);
