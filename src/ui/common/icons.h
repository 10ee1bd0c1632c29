#pragma once

#include <string>

// The pictures of what the design tables list; empty for what they don't.
std::string getBuildingIcon(int type, int level);  // level 0: still being built
std::string getSoldierIcon(int rowId);             // troop type x 100 + level
std::string getMagicIcon(int spellId);
std::string getUnitIcon(int type, int level);  // a troop or a spell
std::string getClanFlagIcon(int flag);
std::string getMonsterIcon(int monsterId);
std::string getResourceIcon(int resource);  // RESOURCE_TYPE
