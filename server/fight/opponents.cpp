/*
 * Decides who may be attacked and finds such a player. `whyNotAttack` holds the rules, and
 * `pickOpponent` runs the nearest players through them before it draws one by chance.
 * `payDirectSearch` charges for naming an opponent instead, and keeps its wait among the account's
 * cooldowns.
 */
#include "server/fight/opponents.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>

#include "common/direct_search.h"
#include "server/clan/clan.h"
#include "server/fight/fight.h"

namespace server {

std::optional<ErrorCode> whyNotAttack(World& world, const Account& attacker, const Account* defender) {
    if (!defender || defender->id == attacker.id) return ERROR_NO_PLAYER;
    if (areClanMates(attacker, *defender)) return ERROR_CLAN_MATE;
    const bool isBeginner = defender->guideStep <= raidLesson && !defender->of<FirstRaid>().isOver;
    if (defender->shield_time > world.now() || isBeginner) return ERROR_SHIELD;
    const Fight* own = openFightOf(world, attacker.id);
    // The attacker's own open fight doesn't count against him, or he couldn't attack the same
    // defender again; `openFight` breaks the old one off first.
    const bool holdsHimself = own && own->defender == defender->id && fightKindOf(*own).holdsDefender;
    if (world.isOnline(defender->id) || world.isQueued(*defender)) return ERROR_ONLINE;
    if (isUnderAttack(world, defender->id) && !holdsHimself) return ERROR_UNDER_ATTACK;
    return std::nullopt;
}

std::int64_t pickOpponent(Session& attacker, const std::function<bool(const Account&)>& suits) {
    const Account& self = *attacker.account;
    const int townHall = self.village.buildModel.townHallLevel();
    std::vector<std::tuple<int, int, std::int64_t>> byNearness;
    for (const Account* other : attacker.accounts.all())
        if (!attacker.world.isOnline(other->id))
            byNearness.emplace_back(std::abs(other->village.buildModel.townHallLevel() - townHall),
                                    std::abs(other->trophy - self.trophy), other->id);
    std::ranges::sort(byNearness);

    const Fight* shown = openFightOf(attacker.world, self.id);
    std::vector<std::int64_t> nearest;
    for (const auto& [halls, trophies, id] : byNearness) {
        // Stops as soon as enough are found, so the rules and `suits` are asked for the nearest
        // few and not for everybody.
        if (nearest.size() == opponentsToPickFrom) break;
        const Account* other = attacker.accounts.find(id);
        if ((shown && shown->defender == id) || whyNotAttack(attacker.world, self, other)) continue;
        if (!suits || suits(*other)) nearest.push_back(id);
    }
    if (nearest.empty()) return 0;
    return nearest[static_cast<std::size_t>(attacker.random.between(0, static_cast<int>(nearest.size()) - 1))];
}

Missing payDirectSearch(Session& session, const char* cooldown) {
    Account& account = *session.account;
    if (const auto last = std::ranges::find(account.cooldowns, cooldown, &p_cooldown::type);
        last != account.cooldowns.end()) {
        // The clamp keeps the price within one full wait, also when the saved start lies in the
        // future.
        const auto left =
            std::clamp<std::int64_t>(last->begtime + directSearchSeconds - session.now(), 0, directSearchSeconds);
        if (const Missing missing = spend(account.village, {GEM, directSearchPrice(static_cast<int>(left))}))
            return missing;
        // Erased only once the gems are paid, so a refused search leaves the wait as it was. The
        // new entry then replaces the old one instead of standing beside it.
        account.cooldowns.erase(last);
    }
    account.cooldowns.push_back({.type = cooldown, .begtime = session.now()});
    session.push(s2c_cd_reset{account.cooldowns.back()});
    return {};
}

}  // namespace server
