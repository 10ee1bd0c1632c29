#pragma once

#include <array>
#include <vector>

#include "config/rows_item.h"
#include "hero/hero.h"
#include "hero/prices.h"

// Equipment pieces: who wears them, what they add, and how they get better.

constexpr int firstPiece = 4000, lastPiece = 6000;  // rows of equip.csv that are pieces
constexpr bool isPiece(int item) { return item >= firstPiece && item <= lastPiece; }

bool AddEquip(EquipMgr& equips, const p_equip& record);  // adds the piece or brings it up to date
const p_equip* GetEquip(const EquipMgr& equips, std::int64_t piece);
const p_equip* wornPiece(const EquipMgr& equips, std::int64_t hero, int slot);
std::array<const p_equip*, 3> wornPieces(const EquipMgr& equips, std::int64_t hero);  // null for an empty slot

void EquipItem(EquipMgr& equips, std::int64_t hero, std::int64_t piece);    // what the slot held goes into the bag
void UnEquipItem(EquipMgr& equips, std::int64_t hero, std::int64_t piece);  // empties the slot of this kind of piece
Missing canWear(const Village& village, std::int64_t hero, std::int64_t piece);
bool PromoteEquip(p_equip& piece);  // turns it into the next better one
bool DemoteEquip(p_equip& piece);   // into the one before

// No prices where a piece can't get any better.
std::optional<Prices> evolutionPrices(const p_equip& piece, bool surely = false);
std::optional<Prices> strengthenPrices(const p_equip& piece);
constexpr int sureEvolutionFactor = 2;  // times the gold, for an evolution that can't fail

bool isEquipEvolvable(const Village& village, const p_equip& piece);
bool isEquipUpgradable(const Village& village, const p_equip& piece);
int GetEvolvableEquip(const Village& village);  // how many pieces
int GetUpgradableEquip(const Village& village);

// What a piece adds to an attribute, with the bonus of its grade.
int bonusOf(const EquipRow& row, int grade, int property, int value);

// Pieces for a grid, as ids: equal ones from the bag lie in one stack, worn ones by themselves. The best come first.
using EquipStack = std::vector<std::int64_t>;
std::vector<EquipStack> equipStacks(const EquipMgr& equips, bool includeWorn);

const char* getEquipNameByType(int item);
int getEquipColorByType(int item);
int colorOfAward(int id, bool isHero);  // of a kind of hero, or of an item
int getEquipPropValueByType(int item, int property);
std::string getEquipBackgroundImage(int color);
std::string getEquipFrameImage(int color);
