// What tours call buildings and the buttons under them: "building:town_hall", "action:upgrade".
#include <fmt/format.h>

#include <utility>

#include "common/game_types.h"
#include "devtools/tours/game_tour.h"
#include "scene/village/build_action.h"

namespace {

// The left side is the word that tours write after "building:", the right side the type whose
// number the game's own target name ends in. A new building needs a row here before tours can call
// it by a word. The order of the rows has no meaning, but a word must stand here only once, as
// each row registers an alias of its own.
constexpr std::pair<const char*, ENUM_BUILD_TYPE> buildings[] = {
    {"town_hall", TOWN_HALL},
    {"clan_castle", CLAN_CASTLE},
    {"gold_mine", GOLD_MINE},
    {"water_collector", WATER_COLLECTOR},
    {"gold_storage", GOLD_STORAGE},
    {"water_storage", WATER_STORAGE},
    {"oil_drill", OIL_DRILL},
    {"oil_storage", OIL_STORAGE},
    {"army_camp", ARMY_CAMP},
    {"barrack", BARRACK},
    {"dark_barracks", DARK_BARRACKS},
    {"laboratory", LABORATORY},
    {"spell_factory", SPELL_FACTORY},
    {"hero_hall", HERO_HALL},
    {"smithy", SMITHY},
    {"cannon", CANNON},
    {"mortar", MORTAR},
    {"wall", WALL},
    {"arrow_tower", ARROW_TOWER},
    {"air_defense", AIR_DEFENSE},
    {"mage_tower", MAGE_TOWER},
    {"hidden_tower", HIDDEN_TOWER},
    {"crossbow_tower", CROSSBOW_TOWER},
    {"fire_tower", FIRE_TOWER},
    {"bomb", BOMB},
    {"large_bomb", LARGE_BOMB},
    {"air_bomb", AIR_BOMB},
    {"homing_air_mine", HOMING_AIR_MINE},
    {"fling_trap", FLING_TRAP},
    {"open_trap", OPEN_TRAP},
    {"builder_hut", BUILDER_HUT},
};

// Actions that look alike have separate numbers and so separate rows: "upgrade",
// "upgrade_with_gold" and "upgrade_row_with_gold" lead to three different targets, and a tour must
// name the one that is shown. "smithy" is in both tables, which is no clash, as the aliases begin
// with "action:" and "building:".
constexpr std::pair<const char*, BuildAction> actions[] = {
    {"info", BuildAction::Info},
    {"boost", BuildAction::Boost},
    {"boost_all", BuildAction::BoostAll},
    {"upgrade", BuildAction::Upgrade},
    {"collect", BuildAction::Collect},
    {"remove", BuildAction::Remove},
    {"clan", BuildAction::Clan},
    {"research", BuildAction::Research},
    {"train", BuildAction::Train},
    {"choose_row", BuildAction::ChooseRow},
    {"finish_now", BuildAction::FinishNow},
    {"cancel_upgrade", BuildAction::CancelUpgrade},
    {"sell", BuildAction::Sell},
    {"cancel_removal", BuildAction::CancelRemoval},
    {"boost_left", BuildAction::BoostLeft},
    {"spells", BuildAction::Spells},
    {"rearm", BuildAction::Rearm},
    {"rearm_all", BuildAction::RearmAll},
    {"request_troops", BuildAction::RequestTroops},
    {"reload", BuildAction::Reload},
    {"switch_attack", BuildAction::SwitchAttack},
    {"upgrade_with_water", BuildAction::UpgradeWithWater},
    {"rotate_row", BuildAction::RotateRow},
    {"upgrade_row_with_gold", BuildAction::UpgradeRowWithGold},
    {"upgrade_row_with_water", BuildAction::UpgradeRowWithWater},
    {"upgrade_with_gold", BuildAction::UpgradeWithGold},
    {"repair", BuildAction::Repair},
    {"garrison", BuildAction::Garrison},
    {"smithy", BuildAction::Smithy},
    {"upgrade_equipment", BuildAction::UpgradeEquipment},
    {"develop_hero", BuildAction::DevelopHero},
    {"put_away", BuildAction::PutAway},
    {"end_removing", BuildAction::EndRemoving},
};

}  // namespace

// Called once for a tour, before its steps use these names.
void addVillageNames(GameTour& tour) {
    // The number comes from the enumerator, so tours stay valid if the enumeration is renumbered.
    // A type with the value 7 would turn its word into "building_7".
    for (const auto& [name, type] : buildings)
        tour.addAlias(fmt::format("building:{}", name), fmt::format("building_{}", static_cast<int>(type)));
    // The same for the buttons, with "operation_" before the number.
    for (const auto& [name, action] : actions)
        tour.addAlias(fmt::format("action:{}", name), fmt::format("operation_{}", static_cast<int>(action)));
}
