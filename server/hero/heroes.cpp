// The growth of heroes, their halls and their health.
#include <algorithm>

#include "config/design_config.h"
#include "hero/hero_config.h"
#include "hero/hero_growth.h"
#include "hero/hero_store.h"
#include "messages/hero.h"
#include "server/reward/tallies.h"
#include "server/world.h"

namespace server {
namespace {

enum StarOutcome { PROGRESS, RISEN_BY_LUCK, RISEN_BY_PROGRESS };

StarOutcome tryForStar(Hero& hero, Random& random) {
    const HeroStarUpRow& next = *g_CSVHashConfig.heroStarUp.find(hero.grade + 1);
    hero.star_exp += next.progress_add;
    const bool luck = random.between(1, 100) <= next.luck_rate;
    if (!luck && hero.star_exp < next.progress_limit) return PROGRESS;
    ++hero.grade;
    hero.star_exp = 0;
    return luck ? RISEN_BY_LUCK : RISEN_BY_PROGRESS;
}

void feed(Hero& hero, int feedType, Random& random) {
    const HeroAptAddRow& row = *GetAptitudInfo(hero.potentials.total, feedType);
    hero.potentials.total = std::min(hero.potentials.total + random.between(row.add_min, row.add_max),
                                     g_DesignConfig.hero_max_aptitude_num);
}

// Every way to part the total is as likely as any other.
Potentials drawSplit(int total, Random& random) {
    const auto [first, second] = std::minmax({random.between(0, total), random.between(0, total)});
    return {total, first, second - first, total - second};
}

// Serves a step of growth that the hero may take and the account can pay: it is paid, and `grow` does the rest.
template <class Request>
auto step(EnumHeroDevelopType type, auto grow) {
    return [=](Session& session, const Request& request) {
        Village& village = session.account->village;
        Hero* hero = GetHeroData(village, request.hero_id);
        int food = FEED_NORMAL;
        if constexpr (requires { request.feed_type; }) food = request.feed_type;
        if (session.refuses(request, hero ? canDevelop(village, *hero, type, food) : Missing{Missing::Unknown})) return;
        pay(village, *developPrices(*hero, type, food));
        if (type <= EDT_AptitudeAdd) count(*session.account, MissionType::HeroStep);
        session.reply(grow(*hero, request, session.random));
    };
}

// The hall's former guard moves into the hall that this hero leaves, if there is one.
void guard(Session& session, const c2s_hero_guard& request) {
    Village& village = session.account->village;
    Hero* hero = GetHeroData(village, request.hero_id);
    const BuildRecord* hall = village.buildModel.find(request.build_idx);
    const bool leaves = !request.build_idx;
    if (!hero || hero->build_idx == request.build_idx ||
        (!leaves && !(hall && hall->bId == HERO_HALL && hall->lev > 0)))
        return session.refuse(request, ERROR_NOT_FOUND);
    const auto last = std::ranges::find_if(
        village.heroes, [&](const auto& entry) { return !leaves && entry.second.build_idx == request.build_idx; });
    const int former = std::exchange(hero->build_idx, request.build_idx);
    if (last != village.heroes.end()) last->second.build_idx = former;
    session.reply(s2c_hero_guard{hero->id, hero->build_idx, last == village.heroes.end() ? 0 : last->first, former});
}

void heal(Session& session, const c2s_hero_heal& request) {
    Hero* hero = GetHeroData(session.account->village, request.hero_id);
    if (!hero || hero->full_hp) return session.refuse(request, ERROR_NOT_FOUND);
    hero->full_hp = true;
    session.reply(s2c_hero_heal{hero->id});
}

void sendAll(Session& session, const c2s_fetch_heros&) {
    s2c_fetch_heros all;
    for (const auto& [id, hero] : session.account->village.heroes)
        all.hero_lst.push_back(recordOf(session.account->village, hero));
    session.reply(all);
}

}  // namespace

void serveHeroes(Desk& desk) {
    desk.on<c2s_fetch_heros>(sendAll);
    desk.on<c2s_hero_promote>(step<c2s_hero_promote>(EDT_Evolution, [](Hero& hero, const auto&, Random&) {
        evolve(hero);
        return s2c_hero_promote{hero.id};
    }));
    desk.on<c2s_hero_promote_star>(step<c2s_hero_promote_star>(EDT_StarUp, [](Hero& hero, const auto&, Random& random) {
        const StarOutcome outcome = tryForStar(hero, random);
        return s2c_hero_promote_star{hero.id, hero.grade, hero.star_exp, outcome};
    }));
    desk.on<c2s_hero_promote_potential>(
        step<c2s_hero_promote_potential>(EDT_AptitudeAdd, [](Hero& hero, const auto& request, Random& random) {
            feed(hero, request.feed_type, random);
            return s2c_hero_promote_potential{hero.id, hero.potentials.total};
        }));
    desk.on<c2s_hero_wash_potential>(
        step<c2s_hero_wash_potential>(EDT_AptitudeRnd, [](Hero& hero, const auto&, Random& random) {
            const Potentials& split = hero.proposal.emplace(drawSplit(hero.potentials.total, random));
            return s2c_hero_wash_potential{hero.id, split.damage, split.hp, split.speed};
        }));
    desk.on<c2s_hero_save_potential>(
        step<c2s_hero_save_potential>(EDT_AptitudeSave, [](Hero& hero, const auto&, Random&) {
            takeSplit(hero, *hero.proposal);
            return s2c_hero_save_potential{hero.id};
        }));
    desk.on<c2s_hero_guard>(guard);
    desk.on<c2s_hero_heal>(heal);
}

}  // namespace server
