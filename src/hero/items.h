#pragma once

#include <map>

#include "config/tables.h"

// How many of each item an account holds; an item that it has none of isn't listed.
using GoodsMgr = std::map<int, int>;

int GetItemNum(const GoodsMgr& items, int item);
bool AddItemByID(GoodsMgr& items, int item, int count);  // false and no change for a count below 1
bool SetItemCountByID(GoodsMgr& items, int item, int count);
void takeItems(GoodsMgr& items, int item, int count);
const EquipRow* GetItem(int item);  // what the item is, held or not
