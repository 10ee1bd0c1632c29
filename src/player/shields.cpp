/*
 * Keeps the shield's end as a time on the server's clock, but the waits before buying as seconds
 * left, which go down as coolShields is called.
 */
#include "player/shields.h"

#include <algorithm>

#include "common/calendar.h"
#include "common/constants_rules.h"
#include "player/player.h"

int cooldownOf(const Shields& shields, int shieldKind) {
    const auto cooldown = shields.shiele_buy_cd.find(shieldKind);
    return cooldown == shields.shiele_buy_cd.end() ? 0 : cooldown->second;
}

void add_shield_time(Player& player, std::int64_t seconds) {
    std::int64_t& end = player.of<Shields>().shield_time;
    // Counts from the later of the old end and now, so a running shield is prolonged and an
    // expired one starts afresh: at 400, adding 100 turns an end of 500 into 600 and one of 300
    // into 500.
    end = std::max(end, player.serverTick) + seconds;
    changed(player, Topic::Account);
}

void resetShieldTime(Player& player) {
    player.of<Shields>().shield_time = noShield;
    changed(player, Topic::Account);
}

int shieldSecondsLeft(const Player& player) {
    const std::int64_t left = player.of<Shields>().shield_time - player.serverTick;
    return left > 0 ? static_cast<int>(left) : -1;
}

void setShieleBuyCd(Player& player, int shieldKind) {
    player.of<Shields>().shiele_buy_cd[shieldKind] = jq_shield_cd_value[shieldKind] * secondsADay;
}

void coolShields(Player& player, int seconds) {
    Shields& shields = player.of<Shields>();
    for (auto& [kind, left] : shields.shiele_buy_cd) left = std::max(left - seconds, 0);
    if (shields.shield_time != noShield && shields.shield_time <= player.serverTick) resetShieldTime(player);
}
