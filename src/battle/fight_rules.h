#pragma once

#include <cstdint>

// All states that the great fight of tests/battle/replay_test.cpp goes through. They change with the rules and figures
// of fights, never with the machine, its compiler or its libraries: those would play other devices' recordings wrongly.
constexpr std::uint64_t greatFight = 10442472333906772212u;

// Stands for the rules and figures by which fights are played now. A recording from under others ends differently.
std::uint32_t fightRules();
