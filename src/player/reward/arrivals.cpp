/*
 * Works out how much of a gain fits into the village's storages and how much is lost, then
 * announces either part. A purse of free room goes by reference through the takeIn overloads,
 * which lower it as they go, so goods that come together, or one after another, share one room.
 * Which room a gain uses is up to the caller: the one of the last request, the one for claims, or
 * a fresh one from roomIn.
 */
#include "player/reward/arrivals.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/sane.h"
#include "player/player.h"

namespace {
struct Room {
    Purse whenAsked{}, forClaims{};
};
}  // namespace

Purse roomIn(const Village& village) {
    Purse room = getAllRam(village.buildModel.buildList);
    // A storage holding more than its limit has room 0, not less: takeIn hands the room to
    // std::clamp as the upper bound, which must not fall below 0.
    for (const int resource : {GOLD, WATER, OIL})
        room[resource - GOLD] = std::max(room[resource - GOLD] - held(village, resource), 0);
    return room;
}

Purse lossOf(const Village& village, Cost gain) {
    Purse room = roomIn(village), lost{};
    takeIn(room, gain, lost);
    return lost;
}

Purse& roomWhenAsked(Player& player) { return player.of<Room>().whenAsked; }

Purse& roomForClaims(Player& player) { return player.of<Room>().forClaims; }

// Goods that no storage limits come whole and leave `room` and `lost` alone. With room for 100, a
// gain of 150 returns 100, leaves room 0 and adds 50 to `lost`.
int takeIn(Purse& room, Cost gain, Purse& lost) {
    if (gain.type < GOLD || gain.type > OIL) return gain.amount;
    const int purse = gain.type - GOLD, taken = std::clamp(gain.amount, 0, room[purse]);
    room[purse] -= taken;
    // Summed in 64 bits, so that adding up losses can't overflow before saneAmount gets the
    // result.
    lost[purse] = saneAmount(std::int64_t{lost[purse]} + gain.amount - taken);
    return taken;
}

Arrival takeIn(Purse& room, std::span<const p_goods> goods) {
    Arrival arrival;
    for (const auto [item, count] : goods)
        if (const int taken = takeIn(room, {item, count}, arrival.lost)) arrival.came.push_back({item, taken});
    return arrival;
}

Purse takeIn(Purse& room, std::vector<p_id_num>& money, std::vector<p_id_num>& items) {
    Purse lost{};
    for (auto* gain : {&money, &items}) {
        for (p_id_num& entry : *gain) entry.num = takeIn(room, {entry.id, entry.num}, lost);
        // Entries of which nothing came are dropped, so the lists name only what arrived.
        std::erase_if(*gain, [](const p_id_num& entry) { return entry.num == 0; });
    }
    return lost;
}

void gain(Player& player, std::span<const p_goods> goods) {
    if (const Gained gained{takeIn(roomWhenAsked(player), goods).came}; !gained.goods.empty()) player.events(gained);
}

void tellLoss(Player& player, const Purse& lost) {
    if (lost != Purse{}) player.events(Spilled{lost});
}

std::string wordsOfLoss(const Purse& lost) { return lost == Purse{} ? "" : "资源已满，损失了" + wordsOf(lost); }

std::string wordsOf(const Purse& purse) {
    std::string words;
    for (const int resource : {GOLD, WATER, OIL}) {
        const int amount = purse[resource - GOLD];
        // Amounts of 0 get no row and so no words.
        const EquipRow* row = amount ? GetItem(resource) : nullptr;
        if (row) words += fmt::format("{}{}{}", words.empty() ? "" : "、", amount, row->name);
    }
    return words;
}
