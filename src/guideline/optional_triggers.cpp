#include "guideline/optional_triggers.h"

#include <algorithm>
#include <ranges>

#include "game.h"
#include "guideline/guide_line.h"
#include "hero/equipment.h"
#include "hero/hero_growth.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"

namespace {

constexpr int guideHero = 50, guideWeapons = 40;

// The answer of a trigger whose lesson the player has outgrown.
bool outgrown(Game& game, EnumGuildType preparation) {
    for (const EnumGuildType type : {preparation, lessonAfter(preparation)})
        if (!game.g_GuideLine->IsFinish(type)) game.g_GuideLine->FinishStep(true, type);
    return false;
}

bool isUpgrading(const Player& player, int type) {
    return std::ranges::any_of(std::views::values(player.buildModel.buildList), [type](const BuildRecord& record) {
        return record.bId == type && record.isUpgrading();
    });
}

}  // namespace

const p_equip* guidePiece(Game& game) {
    const p_equip* found = nullptr;
    for (const auto& [id, hero] : game.MyPlayer->heroes) {
        const p_equip* weapon = wornPiece(game.MyPlayer->equips, id, WEAPON);
        if (weapon && weapon->type_id / 100 == guideWeapons) found = weapon;
    }
    return found;
}

bool funCheckOptionalGuild_ArmyActive(Game& game) {
    const Player& player = *game.MyPlayer;
    if (getTechnologyLevelByType(player.labMgr, guideTechnology) > 0)
        return outgrown(game, EnumGuildType::ArmyActivePrepare);
    const bool isPassed = expeditions(player).isDungeonPassed(activationDungeon(player.labMgr, guideTechnology));
    return !canActive(player, guideTechnology, isPassed) && !isUpgrading(player, LABORATORY);
}

bool funCheckOptionalGuild_ArmyUpgrade(Game& game) {
    const Player& player = *game.MyPlayer;
    const int level = getTechnologyLevelByType(player.labMgr, guideTechnology);
    if (level > 1) return outgrown(game, EnumGuildType::ArmyUpgradePrepare);
    return level == 1 && !canUpgradeTech(player, guideTechnology) && !isUpgrading(player, LABORATORY);
}

bool funCheckOptionalGuild_HeroEvolve(Game& game) {
    const Player& player = *game.MyPlayer;
    if (isUpgrading(player, HERO_HALL)) return false;
    std::int64_t pupil = 0;
    for (const auto& [id, hero] : player.heroes)
        if (hero.type_id == guideHero && hero.color == 1) pupil = id;
    if (!pupil) return outgrown(game, EnumGuildType::HeroEvolvePrepare);
    return std::ranges::count(heroesToDevelop(player, EDT_Evolution), pupil) > 0;
}

bool funCheckOptionalGuild_EquipEvolve(Game& game) {
    const p_equip* piece = guidePiece(game);
    if (piece && piece->color > 1) return outgrown(game, EnumGuildType::EquipEvolvePrepare);
    return piece && !canPay(*game.MyPlayer, evolutionPrices(*piece));
}

bool funCheckOptionalGuild_EquipUpgrade(Game& game) {
    const p_equip* piece = guidePiece(game);
    if (piece && piece->grade > 1) return outgrown(game, EnumGuildType::EquipUpgradePrepare);
    return piece && !canPay(*game.MyPlayer, strengthenPrices(*piece));
}

bool funCheckOptionalGuild_OpenDungeon(Game&) { return false; }
