#include "net/deciders.h"

#include <algorithm>
#include <array>

namespace {

// Requests each of which decides what the next one costs or brings.
struct Trade {
    std::array<std::string_view, 5> spenders;
    std::string_view other{};  // the spenders wait for its answer, too, but it waits for none of theirs
};

constexpr Trade trades[] = {
    {{"shop_resource"}},  // how much the storages lack, and whether a shield can be had
    {{"card_pvp_shopbuy", "card_pvp_shoprefresh"}, "card_pvp_shop"},
    {{"hero_promote", "hero_promote_star", "hero_promote_potential", "hero_wash_potential", "hero_save_potential"},
     "shop_resource"},  // a step that lacked something is repeated by itself after the purchase
    {{"equip_promote", "equip_strengthen"}},
    // The first ones are free, or each costs more than the last.
    {{"dungeon_shop_energy"}},
    {{"dungeon_trust"}},
    {{"daily_sign"}},
    {{"roulette_lottery"}},
    {{"lottery"}},
    {{"clan_request_troops"}},
    {{"card_pvp_match"}},
    // Nobody wants a second one, however it is paid or named.
    {{"dungeon_boss_revive", "dungeon_world_enter"}},
    {{"clan_create"}},
};

constexpr std::string_view wantedOnce[] = {"vip_take_award",
                                           "get_attach",
                                           "achieve_take_award",
                                           "task_take_award",
                                           "mission_take_award",
                                           "activity_reward",
                                           "activity_vip_award",
                                           "activity_monthcard_award",
                                           "activity_first_recharge",
                                           "activity_operations",
                                           "daily_sign_acc",
                                           "dungeon_section_reward",
                                           "hero_guard",
                                           "equip_load",
                                           "equip_unload",
                                           "building_layout",
                                           "clan_deal"};

}  // namespace

bool decides(std::string_view earlier, std::string_view next) {
    return std::ranges::any_of(trades, [&](const Trade& trade) {
        const auto spends = [&](std::string_view key) { return std::ranges::count(trade.spenders, key) > 0; };
        return spends(next) && (spends(earlier) || earlier == trade.other);
    });
}

bool isWantedOnce(std::string_view key) { return std::ranges::count(wantedOnce, key) > 0; }
