#include "server/fight/sides.h"

#include <algorithm>

#include "battle/building/build_class.h"
#include "hero/hero_attributes.h"
#include "server/neighbour/neighbours.h"

namespace server {
namespace {

p_role_battle_info sideOf(const Account& account) {
    const p_clan_brief clan = account.clan.value_or(p_clan_brief{});
    return {.role_id = account.id,
            .role_name = account.name,
            .clan_id = clan.clan_id,
            .clan_name = clan.clan_name,
            .clan_flag = clan.clan_flag,
            .trophies = account.trophy,
            .house_level = account.village.buildModel.townHallLevel(),
            .clan_troop_lst = account.clan_troop};
}

p_battle_hero fighterOf(const Village& village, const Hero& hero) {
    const HeroAttributes figures = GetHeroAttributeData(village.equips, hero);
    return {.hero_id = hero.id,
            .hero_typeid = hero.type_id,
            .build_idx = hero.build_idx,
            .hp = figures.hp,
            .attack = figures.damage,
            .level = hero.level,
            .color = hero.color,
            .grade = hero.grade,
            .move_speed = figures.move_speed};
}

// In a fight a building holds only what can be taken from it.
p_building_info targetOf(BuildRecord record, Offers offers) {
    const int percent = offers == Offers::Nothing        ? 0
                        : resourceOfProducer(record.bId) ? lootPercentOfMines
                                                         : lootPercentOfStores;
    const auto share = [percent](int amount) { return static_cast<int>(std::int64_t{amount} * percent / 100); };
    const Loot held = lootOf(record);
    record.gold = share(held.gold);
    record.water = share(held.water);
    record.oil = share(held.oil);
    return x_cf_encode_p_building_info(record);
}

void ravage(BuildRecord& record, const Loot& offered, const Build_Class& building) {
    const auto lose = [](int& stock, int taken) { stock -= std::clamp(taken, 0, std::max(stock, 0)); };
    lose(record.gold, offered.gold - building.lastResourse.gold);
    lose(record.water, offered.water - building.lastResourse.water);
    lose(record.oil, offered.oil - building.lastResourse.oil);
    record.bulletCount = std::min(record.bulletCount, building.bulletCount);
    const bool isSprung = building.isCategory(TRAP_CATEGORY) && isHidden(building.buildId) && !building.hidden;
    if (isSprung) record.state = withBit(record.state, brokenBit, true);
}

}  // namespace

p_role_battle_info attackerSide(const Account& account) {
    const Village& village = account.village;
    p_role_battle_info side = sideOf(account);
    side.troop_lst = village.armyCampMgr.troopList;
    for (const p_troop_info& spell : village.spellFactory.spellCompletedList) side.troop_lst.push_back(spell);
    for (const auto& [id, hero] : village.heroes) side.hero_lst.push_back(fighterOf(village, hero));
    return side;
}

void keepPart(p_role_battle_info& army, int percent) {
    const auto part = [percent](auto all) { return (all * percent + 50) / 100; };
    for (p_troop_info& troop : army.troop_lst) troop.num = part(troop.num);
    std::erase_if(army.troop_lst, [](const p_troop_info& troop) { return troop.num == 0; });
    army.hero_lst.resize(part(army.hero_lst.size()));
}

bool hasArmy(const Account& account) {
    const Village& village = account.village;
    const bool hasHero = !village.heroes.empty() && heroAllowance(village.buildModel.buildList, 0).halls > 0;
    return hasHero || !village.armyCampMgr.troopList.empty() || !village.spellFactory.spellCompletedList.empty() ||
           !account.clan_troop.empty();
}

p_role_battle_info defenderSide(const Account& account, Offers offers) {
    const Village& village = account.village;
    p_role_battle_info side = sideOf(account);
    for (const auto& [id, record] : village.buildModel.buildList) side.buildings.push_back(targetOf(record, offers));
    side.tombstone_lst = village.buildModel.tombList;
    for (const auto& [id, hero] : village.heroes)
        if (hero.build_idx)
            side.hero_lst.push_back(
                fighterOf(village, isNeighbour(account.id) ? neighboursGuard(village, hero) : hero));
    return side;
}

void takeClanTroops(Account& account, const std::vector<p_troop_info>& troops) {
    for (p_troop_info gone : troops)
        for (p_troop_info& held : account.clan_troop) {
            const int taken = held.type == gone.type && held.level == gone.level ? std::min(held.num, gone.num) : 0;
            held.num -= taken;
            gone.num -= taken;
        }
    std::erase_if(account.clan_troop, [](const p_troop_info& troop) { return troop.num <= 0; });
}

void ravage(Account& defender, const Battle& battle) {
    Build_Model& model = defender.village.buildModel;
    for (const auto& [id, building] : battle.field().buildItemList)
        if (BuildRecord* record = model.find(id))
            ravage(*record, lootOf(battle.setup().defender.buildings.at(id)), *building);
    resetPlayerResourse(defender.village);
    for (const auto& [row, fallen] : battle.tally.lostCampList) takeClanTroops(defender, {fallen});
    for (const p_tombstone& tomb : battle.tally.tombList) {
        const auto isThere = [&](const p_tombstone& old) { return old.pos_x == tomb.pos_x && old.pos_y == tomb.pos_y; };
        if (std::ranges::none_of(model.tombList, isThere)) model.tombList.push_back(tomb);
    }
}

}  // namespace server
