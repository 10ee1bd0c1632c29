/*
 * Counts items by id in a map where writing a count of zero or less removes the entry.
 */
#include "hero/items.h"

int GetItemNum(const GoodsMgr& items, int item) {
    const auto held = items.find(item);
    return held == items.end() ? 0 : held->second;
}

bool AddItemByID(GoodsMgr& items, int item, int count) {
    if (!item || count <= 0) return false;
    items[item] += count;
    return true;
}

bool SetItemCountByID(GoodsMgr& items, int item, int count) {
    if (!item) return false;
    if (count > 0)
        items[item] = count;
    else
        items.erase(item);
    return true;
}

// Taking more than is held empties the entry: 3 held less 5 gives -2, which erases it.
void takeItems(GoodsMgr& items, int item, int count) { SetItemCountByID(items, item, GetItemNum(items, item) - count); }

const EquipRow* GetItem(int item) { return g_CSVHashConfig.equip.find(item); }
