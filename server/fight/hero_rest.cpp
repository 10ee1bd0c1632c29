/*
 * Turns the life that heroes bring back from a fight into a time of rest. `restHeroes` clears
 * `full_hp` and saves the end of the rest with the account, and `wake` sets the mark again once
 * that time has come.
 */
#include "server/fight/hero_rest.h"

#include <algorithm>

#include "battle/rewards.h"
#include "hero/hero_store.h"
#include "server/world.h"

namespace server {
namespace {

struct HeroRest {
    static constexpr const char* savedAs = "heroRest";
    std::map<std::int64_t, std::int64_t> until;  // by hero
    static void each(auto& self, auto&& field) { field("until", self.until); }
};

void wake(Session& session, Span span) {
    const Account& account = *session.account;
    for (auto& [id, hero] : session.account->village.heroes) {
        if (hero.full_hp) continue;
        const auto& until = account.of<HeroRest>().until;
        // A hurt hero without a saved end wakes at once, or he would stay hurt for ever.
        if (const auto end = until.find(id); end == until.end() || end->second <= span.now) hero.full_hp = true;
    }
}

}  // namespace

void restHeroes(Account& account, const BattleRecord& army, const std::vector<p_hero_life>& lives, std::int64_t now) {
    for (const p_hero_life& life : lives) {
        Hero* hero = GetHeroData(account.village, life.hero_id);
        if (!hero) continue;
        const p_battle_hero& fought = army.heroes.at(life.hero_id);
        const int seconds =
            heroHealTime(fought.level, life.hp, fought.hp, account.village.buildModel.find(hero->build_idx));
        if (seconds == 0) continue;
        std::int64_t& until = account.of<HeroRest>().until[hero->id];
        // A second wound never shortens a rest: with an end at 500, 100 seconds more at time 300
        // leave it at 500. Ends stay in the map after waking, so that of a healthy hero is
        // ignored.
        until = std::max(hero->full_hp ? 0 : until, now + seconds);
        hero->full_hp = false;
    }
}

void serveHeroRest(Desk& desk) { desk.asTimePasses(wake); }

}  // namespace server
