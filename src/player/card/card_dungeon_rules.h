#pragma once

#include <vector>

#include "messages/dungeon.h"
#include "player/expedition/expedition_rules.h"

// The pages of the checkpoint map. Each kind of dungeon counts its pages from 1.
std::vector<ExpeditionRules::MapEntry> getShowDungeonListByPage(const ExpeditionRules& rules, int kind, int page);
int getNextUnlockDungeonPage(const ExpeditionRules& rules, int kind, int page);  // never past the newest
int getLastUnlockDungeonPage(int page);

// The number of runs in the sweep window: at first, and after a tap on its plus.
int getDefaultTrustCount(const ExpeditionRules& rules, const ExpeditionRow& dungeon);
int raisedTrustCount(const ExpeditionRules& rules, const ExpeditionRow& dungeon, int count);

// What a battle, its chest or a sweep has brought: each thing once, in the order in which it is shown.
struct CardAward {
    int id = 0;  // of an item, or the type of a hero
    int num = 1;
    bool isHero = false, isChest = false;
    int color = 1;
    friend bool operator==(const CardAward&, const CardAward&) = default;
};
std::vector<CardAward> awardsOf(const s2c_dungeon_result& result);
std::vector<CardAward> awardsOf(const s2c_dungeon_chest_result& chest);
std::vector<CardAward> awardsOf(const s2c_dungeon_trust& sweep, const Village& sweeper);
