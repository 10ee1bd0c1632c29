/*
 * Helpers for the battle tests: they build setups and heroes, step a battle for some seconds and
 * pick events of one type.
 */
#pragma once

#include <gtest/gtest.h>

#include <vector>

#include "support/battle_village.h"
#include "support/design_tables.h"

/* The fixed seed makes every run of a test the same fight. */
inline BattleSetup setupOf(BuildList village, Troops troops) {
    loadDesignTables();
    BattleSetup setup{.seed = 7};
    setup.defender.buildings = std::move(village);
    setup.attacker.troops = std::move(troops);
    return setup;
}

inline p_battle_hero heroOf(int type, int hp = 3000) {
    return {.hero_id = type,
            .hero_typeid = type,
            .hp = hp,
            .attack = 60,
            .level = 1,
            .color = 1,
            .grade = 1,
            .move_speed = 16};
}

/* Rounds up to whole steps. */
inline void run(Battle& battle, double seconds) {
    for (double time = 0; time < seconds; time += battleStep) battle.step();
}

/* Keeps the order in which the events happened. */
template <class Event>
std::vector<Event> only(const std::vector<BattleEvent>& events) {
    std::vector<Event> found;
    for (const BattleEvent& event : events)
        if (const auto* it = std::get_if<Event>(&event)) found.push_back(*it);
    return found;
}
