#pragma once

#include <cstdint>
#include <memory>

#include "common/game_types.h"

class Ui;
class Widget;
struct p_battle_hero;
struct p_troop_info;

// What a cell of an army stands for: a troop type, a spell type, the clan's troops, or a hero. 0: nothing.
using ArmyTag = std::int64_t;
constexpr ArmyTag clanTroopsTag = 9999, firstHeroTag = 100000;

constexpr bool isTroopTag(ArmyTag tag) { return tag > 0 && tag < firstSpell; }
constexpr bool isSpellTag(ArmyTag tag) { return tag >= firstSpell && tag < clanTroopsTag; }
constexpr bool isHeroTag(ArmyTag tag) { return tag >= firstHeroTag; }
constexpr ArmyTag tagOfHero(std::int64_t hero) { return firstHeroTag + hero; }
constexpr std::int64_t heroOfTag(ArmyTag tag) { return tag - firstHeroTag; }

std::shared_ptr<Widget> getSoldierItemUI(Ui& ui, const p_troop_info& troopOrSpell);
std::shared_ptr<Widget> getClanTroopItemUI(Ui& ui, int clanFlag);
std::shared_ptr<Widget> getHeroItemUI(Ui& ui, const p_battle_hero& hero);
void showCount(Widget& cell, int count);  // of troops or spells
void showClanTroops(Widget& cell, int clanFlag);
