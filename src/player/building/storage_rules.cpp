/*
 * Spreads amounts of gold, water and oil over the buildings, takes them out again, and reads from
 * the building table what a level holds, makes and yields. The functions that pay or store by
 * BuildList gather pointers to the stocks with collectStores() and hand them to their namesakes,
 * which write through them into the records. The totals read those records, and produce() adds to
 * a producer's own stock.
 */
#include "player/building/storage_rules.h"

#include <algorithm>

#include "common/constants_rules.h"
#include "common/level_row.h"
#include "common/sane.h"

namespace {

constexpr int secondsAnHour = 3600;

std::vector<Store> chosen(std::span<const Store> storages, auto&& condition) {
    std::vector<Store> stores;
    std::ranges::copy_if(storages, std::back_inserter(stores), condition);
    return stores;
}

// Without a town hall, its store points to `none` with capacity 0 and takes nothing in. That
// pointer leads into the struct itself and a copy would still point to the original, so
// collectStores() fills one in place.
struct Stores {
    int none = 0;
    Store townHall{&none, 0};
    std::vector<Store> storages;
};

int purseKind(int resource) { return GoldPurse + resource - GOLD; }

void collectStores(BuildList& buildings, int resource, Stores& stores) {
    for (auto& [id, record] : buildings) {
        const bool townHall = record.bId == TOWN_HALL;
        // Buildings below level 1 neither take in nor give.
        if (record.lev < 1 || !(townHall || resourceOfStorage(record.bId) == resource)) continue;
        const BuildRow* row = record.configData();
        if (!row) continue;
        const Store store{&record.stock(resource), functionValue(*row, purseKind(resource))};
        if (townHall)
            stores.townHall = store;
        else
            stores.storages.push_back(store);
    }
}

std::array<const std::vector<int>*, 4> functionsOf(const BuildRow& row) {
    return {&row.funtion1, &row.funtion2, &row.funtion3, &row.funtion4};
}

int firstValue(const BuildRow& row, int firstKind, int lastKind) {
    // An entry is a kind followed by its values; one without a value is passed over.
    for (const auto* entry : functionsOf(row))
        if (entry->size() > 1 && (*entry)[0] >= firstKind && (*entry)[0] <= lastKind) return (*entry)[1];
    return 0;
}

}  // namespace

int allocResourse(Store townHall, std::span<const Store> storages, int amount) {
    while (amount > 0) {
        // Space is negative when the stock exceeds the capacity. The clamp then gives 0, where a
        // plain minimum would drain the town hall.
        const int taken = std::clamp(townHall.space(), 0, amount);
        *townHall.stock += taken;
        amount -= taken;
        const auto open = chosen(storages, [](const Store& store) { return store.space() > 0; });
        if (amount == 0 || open.empty()) return amount;

        // Storages that fill up drop out, and the next round shares the rest. With 100 for spaces
        // of 10, 50 and 50, the share is 33 and they take 10, 33 and 33; the 24 left go as 12 and
        // 12 to the last two.
        const int count = static_cast<int>(open.size());
        const int share = amount < count ? amount : amount / count;  // too little for all: the first storages take it
        for (const auto& store : open) {
            const int put = std::min({share, store.space(), amount});
            *store.stock += put;
            amount -= put;
        }
    }
    return 0;
}

void payResourse(Store townHall, std::span<const Store> storages, int amount) {
    while (amount > 0) {
        const auto filled = chosen(storages, [](const Store& store) { return *store.stock > 0; });
        if (filled.empty()) {
            *townHall.stock -= amount;
            return;
        }
        const int count = static_cast<int>(filled.size());
        // The share is at least 1, so every round makes progress. Paying 10 from stocks of 3 and
        // 20 takes 3 and 5, then the remaining 2 from the second.
        const int share = amount < count ? amount : amount / count;
        for (const auto& store : filled) {
            const int taken = std::min({share, *store.stock, amount});
            *store.stock -= taken;
            amount -= taken;
        }
    }
}

int allocResourse(BuildList& buildings, int resource, int amount) {
    Stores stores;
    collectStores(buildings, resource, stores);
    return allocResourse(stores.townHall, stores.storages, amount);
}

void payResourse(BuildList& buildings, int resource, int amount) {
    Stores stores;
    collectStores(buildings, resource, stores);
    payResourse(stores.townHall, stores.storages, amount);
}

Purse getAllResourse(const BuildList& buildings) {
    Purse sums{};
    for (const auto& [id, record] : buildings) {
        const BuildRow* row = record.lev > 0 ? record.configData() : nullptr;
        if (!row) continue;
        for (const auto* entry : functionsOf(*row)) {
            if (entry->empty() || entry->front() < GoldPurse || entry->front() > OilPurse) continue;
            const int purse = entry->front() - GoldPurse;
            // The addition runs in 64 bits, so it can't overflow before saneAmount() gets the sum.
            sums[purse] = saneAmount(std::int64_t{sums[purse]} + record.stock(purse + GOLD));
        }
    }
    return sums;
}

Purse getAllRam(const BuildList& buildings) {
    // The base is jq_home_rom, while allocResourse() goes by the town hall's capacity in the
    // table, so the two may differ.
    Purse room = jq_home_rom;
    for (const auto& [id, record] : buildings) {
        const int resource = record.lev > 0 ? resourceOfStorage(record.bId) : 0;
        if (const BuildRow* row = resource ? record.configData() : nullptr)
            room[resource - GOLD] += functionValue(*row, purseKind(resource));
    }
    return room;
}

int functionValue(const BuildRow& row, int kind) { return firstValue(row, kind, kind); }
int holdingOf(const BuildRow& row) { return firstValue(row, GoldPurse, OilHeld); }
int outputAnHour(const BuildRow& row) { return firstValue(row, GoldAnHour, OilAnHour); }

std::span<const int> unitsMade(const BuildRow& row) {
    // The kind comes first and the unit types follow: {UnitsMade, 1, 2} gives 1 and 2. The span
    // points into the row and copies nothing.
    const bool any = !row.funtion2.empty() && row.funtion2.front() == UnitsMade;
    return any ? std::span(row.funtion2).subspan(1) : std::span<const int>{};
}
bool makes(const BuildRow& row, int unitType) {
    const auto units = unitsMade(row);
    return std::ranges::find(units, unitType) != units.end();
}

int levelThatMakes(int buildType, int unitType) {
    // The first missing row ends the walk, so the levels must follow one another from 1.
    for (int level = 1; const BuildRow* row = g_CSVHashConfig.build.find(levelRow(buildType, level)); ++level)
        if (makes(*row, unitType)) return level;
    return 0;
}

bool produce(BuildRecord& producer, long long seconds) {
    const BuildRow* row = producer.configData();
    if (!row || seconds <= 0) return false;
    const long long made = producer.unstocked + seconds * outputAnHour(*row);
    // The remainder is kept before any return, so short calls add up. At 1000 an hour, 10 seconds
    // make 10000: 2 units, and 2800 carried over to the next call.
    producer.unstocked = static_cast<int>(made % secondsAnHour);
    if (made < secondsAnHour) return false;

    int& stock = producer.stock(resourceOfProducer(producer.bId));
    // A stock at or above its limit leaves no room, and whole units beyond the room are lost.
    const long long room = std::max(holdingOf(*row) - stock, 0);
    const int kept = static_cast<int>(std::min(made / secondsAnHour, room));
    stock += kept;
    return kept > 0;
}
