/*
 * Makes up a clan war and feeds it to the player through the handlers that take the server's
 * messages. Two rosters are invented first; the attacks, castles and donations are then drawn from
 * them, so the role ids in the messages agree. The war has to be registered and made current
 * before the messages are handed over, since they refer to it by its id. The time now seeds the
 * random numbers, so each second gives another war.
 */
#include "devtools/test_war.h"

#include <fmt/core.h>

#include <utility>

#include "core/random.h"
#include "guild/clan_rules.h"
#include "guild/war/war_messages.h"
#include "player/player.h"

namespace {

using Roster = std::vector<p_war_member>;

Roster testRoster(Random& random, int size, std::int64_t firstId, const char* prefix) {
    constexpr int idsEach = 100;
    Roster roster;
    for (int idx = 1; idx <= size; ++idx) {
        // Each place has a block of 100 ids, which keeps them unique: place 3 from 900,000 lies
        // within 900,300 to 900,399. Up to 499 members, the first side stays below the 950,000
        // where the enemies begin.
        const std::int64_t id = firstId + idx * idsEach + random.between(0, idsEach - 1);
        roster.push_back({id, idx, fmt::format("{}{}", prefix, id), random.between(1, 4), random.between(200, 2000)});
    }
    return roster;
}

// Each member attacks the enemy at his own place.
s2c_clan_war_event_info testEvents(Random& random, const s2c_clan_war_map& map, std::int64_t now) {
    s2c_clan_war_event_info push{.battle_id = testWarId};
    const auto attack = [&](const Roster& from, const Roster& against, int idx, int seconds) {
        // Places beyond a small roster are skipped. Only the attackers are checked, so both
        // rosters must be equally long.
        if (idx > std::ssize(from)) return;
        const p_war_member &attacker = from[idx - 1], &defender = against[idx - 1];
        // Numbered through both sides: with ten or more members, our attacks are 1 to 13 and the
        // enemies' 14 to 18.
        const std::int64_t id = std::ssize(push.event_lst) + 1;
        push.event_lst.push_back({.id = id,
                                  .attacker_id = attacker.role_id,
                                  .attacker_name = attacker.name,
                                  .defender_id = defender.role_id,
                                  .defender_name = defender.name,
                                  .star = random.between(1, mostStarsOfAnAttack),
                                  .damage = random.between(50, 100),
                                  .end_time = now + id * seconds,
                                  .duration = seconds,
                                  .fight_power_delta = random.between(-200, 200),
                                  .attack_power = random.between(200, 2000)});
    };
    // Places 1, 3, 4 and 5 attack twice, while place 2 does not attack at all.
    for (const int idx : {1, 3, 4, 5, 6, 7, 8, 9, 10, 1, 3, 4, 5})
        attack(map.member_lst, map.enemy_member_lst, idx, 150);
    for (const int idx : {2, 3, 4, 5, 6}) attack(map.enemy_member_lst, map.member_lst, idx, 120);
    return push;
}

// The donor comes from the given roster, which must not be empty; the owner of the castle may be
// picked too.
p_donated_troop testTroop(Random& random, const Roster& donors) {
    return {.donate_role_id = random.pick(donors).role_id, .type = random.between(1, 3), .num = 1, .level = 1};
}

// War castles for the members at the places 2 to 9.
void addTestCastles(Random& random, const Roster& roster, s2c_clan_war_donate_troop_info& castles,
                    std::vector<s2c_clan_update_donate>& donations) {
    for (const p_war_member& owner : roster) {
        if (owner.idx < 2 || owner.idx > 9) continue;
        castles.donate_info.push_back(
            {.role_id = owner.role_id,
             .capacity = random.between(6, 15),
             .request_msg = fmt::format("test{}", owner.idx - 1),
             .castle_troops = {testTroop(random, roster), testTroop(random, roster), testTroop(random, roster)}});
        // Kept apart to arrive later as an update. With the three troops above that makes four,
        // within the smallest capacity of 6.
        donations.push_back({WAR_CASTLE, owner.role_id, testTroop(random, roster)});
    }
}

}  // namespace

void feedTestWar(Player& player, int membersEachSide) {
    constexpr int joinNum = 25;
    const std::int64_t now = player.clock.unixSeconds();
    Random random(static_cast<std::uint64_t>(now));
    const s2c_clan_war_map map{testWarId, testRoster(random, membersEachSide, 900'000, "我方"),
                               testRoster(random, membersEachSide, 950'000, "敌方")};
    s2c_clan_war_donate_troop_info castles{.battle_id = testWarId};
    std::vector<s2c_clan_update_donate> donations;
    addTestCastles(random, map.member_lst, castles, donations);
    addTestCastles(random, map.enemy_member_lst, castles, donations);

    QorGuildWarData war(testWarId);
    // Dates the matching back so that the battle day starts now, in agreement with the fighting
    // state sent at the end.
    war.SetTimestampMatched(now - battleDayStart(0));
    war.myClan.info = {.clan_name = "我方联盟", .clan_flag = 1};
    war.enemyClan.info = {.clan_name = "敌方联盟", .clan_flag = 2};
    auto& wars = player.of<QorClanWarDataManager>();
    wars.AddClanWarData(std::move(war));
    wars.SetCurClanWarID(testWarId);

    // The members come first, as the events and castles name them by role id. Each donation adds
    // to a castle, so the castles go before the donations.
    receive_clan_war_map(player, map);
    receive_clan_war_event_info(player, testEvents(random, map, now));
    receive_clan_war_donate_troop_info(player, castles);
    for (const s2c_clan_update_donate& donation : donations) receive_clan_war_update_donate(player, donation);
    receive_clan_war_state(player, {stateFighting, testWarId, joinNum});
}
