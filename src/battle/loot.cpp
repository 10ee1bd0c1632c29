/*
 * Works out what a building holds for the taking and how much of it a hit carries off, keeping the
 * remainder in the Loot passed by reference.
 */
#include "battle/loot.h"

#include <algorithm>
#include <cmath>

#include "common/game_types.h"
#include "player/building/building.h"

Loot& Loot::operator+=(const Loot& more) {
    gold += more.gold;
    water += more.water;
    oil += more.oil;
    return *this;
}

Loot lootOf(const BuildRecord& record) {
    const int resource = resourceOfProducer(record.bId) + resourceOfStorage(record.bId);
    const auto held = [&](int kind, int amount) {
        return record.bId == TOWN_HALL || resource == kind ? std::max(0, amount) : 0;
    };
    return {held(GOLD, record.gold), held(WATER, record.water), held(OIL, record.oil)};
}

Loot takeLoot(Loot& left, double damage, double life) {
    const auto take = [&](int& amount) {
        // With 100 gold, a hit of 30 against a life of 90 takes 34, the next at life 60 takes 33
        // of 66, and the last at life 30 takes the 33 left. The first case also keeps a life of 0
        // from being a divisor.
        const int taken =
            damage >= life ? amount : std::min(amount, static_cast<int>(std::ceil(amount * damage / life)));
        amount -= taken;
        return taken;
    };
    const int gold = take(left.gold), water = take(left.water), oil = take(left.oil);
    return {gold, water, oil};
}
