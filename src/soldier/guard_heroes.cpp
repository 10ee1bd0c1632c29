#include "soldier/guard_heroes.h"

#include "core/random.h"
#include "soldier/unit_rows.h"

GuardHeroes::GuardHeroes(VillageGround& ground) : ground_(ground) {
    for (const auto& [hall, hero] : ground_.player.defendHero) changeGuardHero(hall, hero);
    for (const p_guard_hero& hero : ground_.player.watchHeroList) post(hero.build_idx, hero.hero_typeid, hero.level);
}

void GuardHeroes::changeGuardHero(int hall, std::int64_t hero) {
    buildHeroList_.erase(hall);
    const auto known = ground_.player.heroes.find(hero);
    if (known != ground_.player.heroes.end()) post(hall, known->second.type_id, known->second.level);
}

void GuardHeroes::post(int hall, int type, int level) {
    if (!ground_.find(hall) || !isUnit(type, level)) return;
    auto& guard = buildHeroList_[hall] = makePerson<Walker>(ground_, type, level);
    guard->walker->putOn(ground_.cellIn(hall, 2, 2));
    guard->step(0);
}

void GuardHeroes::moved(const std::set<int>& buildings) {
    for (const auto& [hall, guard] : buildHeroList_)
        if (buildings.contains(hall)) guard->walker->stroll(hall);
}

void GuardHeroes::walkOne() {
    if (buildHeroList_.empty()) return;
    const auto& [hall, guard] = ground_.random.pick(buildHeroList_);
    if (guard->walker->state() == Walker::Standing) guard->walker->stroll(hall);
}

void GuardHeroes::step(double seconds) {
    for (const auto& [hall, guard] : buildHeroList_) guard->step(seconds);
}
