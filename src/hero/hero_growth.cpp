/*
 * Decides which steps of development are open to a hero, what they cost and how the finished step
 * changes him. developPrices first asks isOpen and then the price function of the step; canDevelop
 * holds the result against what the village has, and heroesToDevelop does so for all its heroes.
 * The functions that change a hero neither check nor charge anything, so that has to happen before
 * they are called.
 */
#include "hero/hero_growth.h"

#include "common/game_types.h"
#include "config/design_config.h"
#include "hero/hero_config.h"
#include "player/village.h"

namespace {

// Whether a step leads anywhere for this hero.
bool isOpen(const Hero& hero, EnumHeroDevelopType step) {
    // The limits are exclusive: a hero who has reached the maximum has no further step. A value
    // outside the enumeration falls through to false.
    switch (step) {
        case EDT_Evolution: return hero.color < g_DesignConfig.hero_max_color_num;
        case EDT_StarUp: return hero.grade < g_DesignConfig.hero_max_star_num;
        case EDT_AptitudeAdd: return hero.potentials.total < g_DesignConfig.hero_max_aptitude_num;
        case EDT_AptitudeRnd: return hero.potentials.total > 0;
        case EDT_AptitudeSave: return isAptutideChange(hero);
    }
    return false;
}

std::optional<Prices> evolutionPrices(const Hero& hero) {
    // `type_id` stands for hero and colour together, so the row found is already the one for his
    // present colour.
    const HeroEvolutionRow* row = GetEvolutionMaterial(hero.type_id);
    if (!row) return std::nullopt;
    Prices prices;
    for (const auto& [resource, amount] : {row->price, row->price2}) add(prices, resource, amount);
    for (const auto& [item, count] : row->item) addItem(prices, item, count);
    return prices;
}

std::optional<Prices> starPrices(const Hero& hero) {
    // The price is in the row of the star to be won: a hero with 2 stars pays by row 3.
    const HeroStarUpRow* row = g_CSVHashConfig.heroStarUp.find(hero.grade + 1);
    if (!row) return std::nullopt;
    Prices prices;
    add(prices, WATER, row->gold);
    add(prices, OIL, row->mithril);
    addItem(prices, row->material_id, row->material_num);
    return prices;
}

std::optional<Prices> feedPrices(const Hero& hero, int feed) {
    // The band follows from the total before feeding, so the price can change from one feeding to
    // the next.
    const HeroAptAddRow* row = GetAptitudInfo(hero.potentials.total, feed);
    if (!row) return std::nullopt;
    Prices prices;
    add(prices, row->cost_type, row->cost_num);
    addItem(prices, row->material_id, row->material_num);
    return prices;
}

std::optional<Prices> splitPrices(const Hero& hero) {
    const HeroAptDisRow* row = GetAptitudDisInfo(hero.potentials.total);
    if (!row) return std::nullopt;
    Prices prices;
    add(prices, row->dis_cost_type, row->dis_cost_num);
    addItem(prices, row->dis_material_id, row->dis_material_num);
    return prices;
}

}  // namespace

std::optional<Prices> developPrices(const Hero& hero, EnumHeroDevelopType step, int feed) {
    if (!isOpen(hero, step)) return std::nullopt;
    switch (step) {
        case EDT_Evolution: return evolutionPrices(hero);
        case EDT_StarUp: return starPrices(hero);
        case EDT_AptitudeAdd: return feedPrices(hero, feed);
        case EDT_AptitudeRnd: return splitPrices(hero);
        // Accepting a split costs nothing more, as it was paid for when it was proposed. An empty
        // list of prices means free, while no list at all means that the step is closed.
        default: return Prices{};
    }
}

Missing canDevelop(const Village& village, const Hero& hero, EnumHeroDevelopType step, int feed) {
    return canPay(village, developPrices(hero, step, feed));
}

std::vector<std::int64_t> heroesToDevelop(const Village& village, EnumHeroDevelopType step) {
    std::vector<std::int64_t> heroes;
    for (const auto& [id, hero] : village.heroes) {
        // A new split is open to any hero with aptitudes, but he is listed only while some are
        // left over: total 100 with 100 assigned is passed over, with 80 assigned he is listed.
        const bool useful = step != EDT_AptitudeRnd || hero.potentials.total > hero.potentials.assigned();
        if (useful && !canDevelop(village, hero, step)) heroes.push_back(id);
    }
    return heroes;
}

bool isAptutideChange(const Hero& hero) {
    const auto& [total, damage, hp, speed] = hero.potentials;
    // The proposal's own total is put on both sides, so only the split is compared. A proposal
    // equal to the present split is no change.
    return hero.proposal && *hero.proposal != Potentials{hero.proposal->total, damage, hp, speed};
}

bool evolve(Hero& hero) {
    const HeroEvolutionRow* row = GetEvolutionMaterial(hero.type_id);
    if (!row) return false;
    // Type and colour must move together, since each colour of a hero has its own row.
    hero.type_id = row->next_id;
    ++hero.color;
    return true;
}

void takeSplit(Hero& hero, const Potentials& split) {
    // The hero keeps his own total; the one in `split` is ignored. The proposal is cleared last
    // because `split` may refer to it.
    hero.potentials = {hero.potentials.total, split.damage, split.hp, split.speed};
    hero.proposal.reset();
}

void gainExperience(Hero& hero, int amount) {
    const int top = g_DesignConfig.hero_max_level_num;
    hero.exp += amount;
    // One amount can carry him over several levels, and the need is looked up anew for each: 250
    // experience with needs of 100 and 120 gives two levels and leaves 30. Without the test for
    // `whole > 0`, an empty table would lift him straight to the top.
    for (int whole = GetUpgradeExperience(hero.level, hero.color); hero.level < top && whole > 0 && hero.exp >= whole;
         whole = GetUpgradeExperience(hero.level, hero.color)) {
        hero.exp -= whole;
        ++hero.level;
    }
    // At the top level nothing is gathered, so the rest is dropped, also for a hero who was there
    // before.
    if (hero.level >= top) hero.exp = 0;
}
