// A followed player raises the heroes whom he takes along, as long as a step costs little of what he has.
#include <algorithm>
#include <vector>

#include "battle/battle_setup.h"
#include "hero/equipment.h"
#include "hero/hero_attributes.h"
#include "hero/hero_growth.h"
#include "messages/equip.h"
#include "messages/hero.h"
#include "server/balance/followed_player.h"

namespace server::balance {
namespace {

// canPay tells what stands in the way, so its negation means that he can pay, and it is asked
// before prices is dereferenced. Items need only be there, while any other price may take a
// quarter at most: of 1,000 gold a step may cost 250, but not 251.
bool isCheap(const Village& village, const std::optional<Prices>& prices) {
    constexpr int shareOfPurse = 4;
    return !canPay(village, prices) && std::ranges::all_of(*prices, [&](const Price& price) {
        return price.kind == Price::Item || price.amount <= held(village, price.id) / shareOfPurse;
    });
}

// Strength is hit points times damage: 300 by 20 comes before 500 by 10. Equal heroes keep the
// order of the village's list.
std::vector<std::int64_t> bestHeroes(const Village& village) {
    std::vector<std::int64_t> heroes;
    for (const auto& [id, hero] : village.heroes) heroes.push_back(id);
    std::ranges::stable_sort(heroes, std::greater{}, [&](std::int64_t id) {
        const HeroAttributes figures = GetHeroAttributeData(village.equips, village.heroes.at(id));
        return double(figures.hp) * figures.damage;
    });
    // Without the minimum, resize would add heroes with the id 0 when he has more halls than
    // heroes.
    const auto halls = static_cast<std::size_t>(heroAllowance(village.buildModel.buildList, 0).halls);
    heroes.resize(std::min(heroes.size(), halls));
    return heroes;
}

// They stand in the halls, so that sweeps teach them too.
void guardHalls(FollowedPlayer& player, const std::vector<std::int64_t>& heroes) {
    // A hall counts as free when none of the chosen heroes stands in it, even if a weaker hero
    // does.
    std::vector<int> free;
    for (const auto& [id, record] : player.village().buildModel.buildList)
        if (record.bId == HERO_HALL && record.lev > 0 &&
            std::ranges::none_of(heroes, [&](auto hero) { return player.village().heroes.at(hero).build_idx == id; }))
            free.push_back(id);
    for (const std::int64_t hero : heroes) {
        // A chosen hero who has a hall keeps it. The others take halls from the end of the list
        // until it is empty.
        if (player.village().heroes.at(hero).build_idx || free.empty()) continue;
        player.ask(c2s_hero_guard{hero, free.back()});
        free.pop_back();
    }
}

template <class Request>
void repeat(FollowedPlayer& player, std::int64_t id, EnumHeroDevelopType step, const Request& request) {
    // The price is looked up anew each round, since a step changes both the hero and the purse. A
    // refused request ends the loop, which would otherwise ask the same again for ever.
    while (isCheap(player.village(), developPrices(player.village().heroes.at(id), step)) && player.ask(request)) {
    }
}

// Only items are listed, not gold or the like. No prices at all add nothing, and an item wanted
// twice is listed twice.
void addLacking(const Village& village, const std::optional<Prices>& prices, std::vector<int>& items) {
    for (const Price& price : prices.value_or(Prices{}))
        if (price.kind == Price::Item && lacking(village, price)) items.push_back(price.id);
}

// Stars may wait: what the next colour needs isn't spent on them.
bool sparesColour(const Village& village, const Hero& hero) {
    // If the colour needs 10 of an item and the star 5 of the same, the star waits until he has
    // 15. A hero without a next colour or star has nothing to compare, so the answer is true.
    const auto stars = developPrices(hero, EDT_StarUp).value_or(Prices{});
    for (const Price& needed : developPrices(hero, EDT_Evolution).value_or(Prices{}))
        for (const Price& price : stars)
            if (needed.kind == Price::Item && price.kind == Price::Item && needed.id == price.id &&
                GetItemNum(village.items, price.id) < needed.amount + price.amount)
                return false;
    return true;
}

// Colour goes first, and whether stars leave enough for the next one is asked again before each
// star, as each star spends items.
void develop(FollowedPlayer& player, std::int64_t id) {
    repeat(player, id, EDT_Evolution, c2s_hero_promote{id});
    while (sparesColour(player.village(), player.village().heroes.at(id)) &&
           isCheap(player.village(), developPrices(player.village().heroes.at(id), EDT_StarUp)) &&
           player.ask(c2s_hero_promote_star{id})) {
    }
    repeat(player, id, EDT_AptitudeAdd, c2s_hero_promote_potential{id, FEED_NORMAL});
    constexpr int pointsWorthASplit = 50;
    const Hero& hero = player.village().heroes.at(id);
    // With 120 points in all and 70 assigned, 50 are open, which is just enough. The new split is
    // saved only if the wash was accepted.
    if (hero.potentials.total - hero.potentials.assigned() >= pointsWorthASplit &&
        isCheap(player.village(), developPrices(hero, EDT_AptitudeRnd)) && player.ask(c2s_hero_wash_potential{id}))
        player.ask(c2s_hero_save_potential{id});
}

void improvePieces(FollowedPlayer& player, std::int64_t hero) {
    for (const int slot : {WEAPON, ARMOUR, ACCESSORY}) {
        // Looked up afresh at each use, because a request may change the list of equipment. It is
        // null when the slot is empty.
        const auto piece = [&] { return wornPiece(player.village().equips, hero, slot); };
        while (piece() && isCheap(player.village(), strengthenPrices(*piece())) &&
               player.ask(c2s_equip_strengthen{.equip_id = piece()->id})) {
        }
        // The answer isn't looked at here, so the five tries are what bounds the loop.
        for (int tries = 0; tries < 5 && piece() && isCheap(player.village(), evolutionPrices(*piece())); ++tries)
            player.ask(c2s_equip_promote{.equip_id = piece()->id});
    }
}

}  // namespace

std::vector<int> itemsForHeroes(const FollowedPlayer& player) {
    const Village& village = player.village();
    std::vector<int> items;
    // Callers rely on the order: first the next colour of all chosen heroes, then hero by hero the
    // pieces they wear, and their stars last.
    const auto heroes = bestHeroes(village);
    for (const std::int64_t id : heroes)
        addLacking(village, developPrices(village.heroes.at(id), EDT_Evolution), items);
    for (const std::int64_t id : heroes) {
        for (const p_equip* piece : wornPieces(village.equips, id)) {
            if (!piece) continue;
            addLacking(village, evolutionPrices(*piece), items);
            addLacking(village, strengthenPrices(*piece), items);
        }
        addLacking(village, developPrices(village.heroes.at(id), EDT_StarUp), items);
    }
    return items;
}

void developHeroes(FollowedPlayer& player) {
    // The heroes are chosen once, so that growing stronger during the visit doesn't change who is
    // developed.
    const auto heroes = bestHeroes(player.village());
    guardHalls(player, heroes);
    for (const std::int64_t hero : heroes) {
        develop(player, hero);
        improvePieces(player, hero);
    }
}

}  // namespace server::balance
