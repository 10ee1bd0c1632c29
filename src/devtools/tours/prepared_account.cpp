/*
 * Changes a server account in place until it matches the wish. The village grows first, because
 * research, army, spells and heroes all read its buildings or its town hall level. Troops and
 * spells are then added one at a time until the village's own capacity rules refuse more. The
 * caller's function runs last and can overrule everything before it.
 */
#include "devtools/tours/prepared_account.h"

#include <algorithm>
#include <set>
#include <utility>

#include "hero/hero_store.h"
#include "player/army/spells.h"
#include "player/building/grown_village.h"
#include "player/building/storage_rules.h"

namespace {

// Town hall 5 gives level 30 and 1300 trophies.
constexpr int levelsEachTownHall = 6, trophiesEachTownHall = 260;

// The troops or spells that the standing buildings of these types make.
std::set<int> madeBy(const Village& village, std::initializer_list<int> buildTypes) {
    // A set, so that several barracks of one type add a troop once, and fillUp meets the kinds in
    // a fixed order.
    std::set<int> units;
    for (const auto& [id, record] : village.buildModel.buildList)
        if (std::ranges::count(buildTypes, record.bId) > 0)
            for (const int unit : unitsMade(*record.configData()))
                if (isTroop(unit) || isSpell(unit)) units.insert(unit);
    return units;
}

// A level for every three town halls leaves something to research.
void research(Village& village, int townHall) {
    // Only what the standing buildings make is researched. Town halls 1 to 5 give level 1, 6 gives
    // 2 and 9 gives 3.
    const std::set<int> made = madeBy(village, {BARRACK, DARK_BARRACKS, SPELL_FACTORY});
    for (p_technology& technology : village.labMgr.technologyList)
        if (made.contains(technology.type)) technology.level = std::max(townHall / 3, 1);
    // Troops that are already in the camps carry their own level, so they follow after the
    // laboratory has changed.
    for (p_troop_info& troop : village.armyCampMgr.troopList)
        troop.level = getTechnologyLevelByType(village.labMgr, troop.type);
}

// One of each kind in turn, for as long as one more fits.
void fillUp(const Village& village, Troops& troops, const std::set<int>& kinds, auto&& fits) {
    // Each round clears the flag, and a round that adds nothing is the last. With room for 10 and
    // kinds of size 1 and 5, this adds 1, 5, then 1 four times: the large kind no longer fits, but
    // the small one fills the rest.
    for (bool added = true; std::exchange(added, false);)
        for (const int type : kinds) {
            if (!fits(type)) continue;
            addTroops(troops, type, 1, std::max(getTechnologyLevelByType(village.labMgr, type), 1));
            added = true;
        }
}

void raiseArmy(server::Account& account) {
    Village& village = account.village;
    const int room = getTotalTroopCapacity(village);
    // Cleared first, or the old troops would take up room. The check below measures the same list
    // that fillUp extends, so it sees every addition.
    village.armyCampMgr.troopList.clear();
    fillUp(village, village.armyCampMgr.troopList, madeBy(village, {BARRACK, DARK_BARRACKS}),
           [&](int type) { return getCurTroopCapacity(village) + housingOf(village, type) <= room; });
    const BuildRecord* castle = village.buildModel.firstOf(CLAN_CASTLE);
    // Without a castle, or with a broken one, the account keeps the clan troops it had.
    if (castle && !castle->isBroke())
        account.clan_troop = {{.type = 1, .num = 4, .level = 2}, {.type = 2, .num = 4, .level = 1}};
}

// Adds to the spells that are already there. Room is measured for the factory as a whole, so the
// kind plays no part in the check.
void brewSpells(Village& village) {
    fillUp(village, village.spellFactory.spellCompletedList, madeBy(village, {SPELL_FACTORY}),
           [&](int) { return getCurCapacity(village.spellFactory) < getTotalCapacity(village); });
}

void gatherHeroes(Village& village) {
    const auto owns = [&](int type) {
        return std::ranges::any_of(village.heroes, [&](const auto& entry) { return entry.second.type_id == type; });
    };
    for (const HeroRow& row : g_CSVConfig.hero)
        if (row.color == 1 && !owns(row.id)) joinHero(village, row.id);
    // Heroes that the account had before are set to this level, too.
    for (auto& [id, hero] : village.heroes) hero.level = village.buildModel.townHallLevel();
    // Taken after all heroes have joined, so the walk starts at the first. Heroes and halls
    // advance together, and whichever are left over stay unpaired.
    auto guard = village.heroes.begin();
    for (const auto& [id, record] : village.buildModel.buildList)
        if (record.bId == HERO_HALL && guard != village.heroes.end()) (guard++)->second.build_idx = id;
}

}  // namespace

void prepare(server::Account& account, const PreparedAccount& wanted) {
    account.guideStep = server::pastTheTutorial;
    if (!wanted.name.empty()) account.name = wanted.name;
    // With 0 the village, level and trophies stay as they were, but the wishes below still apply
    // to what stands there.
    if (wanted.townHall) {
        growVillage(account.village, wanted.townHall);
        research(account.village, wanted.townHall);
        account.level = levelsEachTownHall * wanted.townHall;
        account.trophy = trophiesEachTownHall * wanted.townHall;
    }
    if (wanted.army) raiseArmy(account);
    if (wanted.spells) brewSpells(account.village);
    if (wanted.heroes) gatherHeroes(account.village);
    // An optional, so that 0 gems can be asked for and differs from no wish.
    if (wanted.gems) account.village.gem = *wanted.gems;
    if (wanted.then) wanted.then(account);
}
