#pragma once

#include <string>

struct SoldierRow;

// What a soldier, hero or villager looks like and how fast he walks, from the design tables.
constexpr int builderType = 31, villagerType = 32;

const SoldierRow* soldierRow(int type, int level);  // heroes have one for all levels; null for an unknown type
bool isUnit(int type, int level);                   // false, and a line in the log, for what the tables don't know
std::string unitFigure(int type, int level);
double walkingSpeed(int type, int level);  // pixels of the map a second
bool flies(int type, int level);
