#pragma once

struct BuildRecord;

struct Loot {
    int gold = 0, water = 0, oil = 0;

    bool any() const { return gold > 0 || water > 0 || oil > 0; }
    Loot& operator+=(const Loot& more);
    friend bool operator==(const Loot&, const Loot&) = default;
};

Loot lootOf(const BuildRecord& record);  // only the town hall, producers and storages can be looted

// A hit takes the same share of the loot that is left as of the life that is left, rounded up.
Loot takeLoot(Loot& left, double damage, double life);
