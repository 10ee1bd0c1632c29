/*
 * Works out what a building shows from its record and its player, without changing either. The
 * measuring functions turn type and level into a plot side, heights above the foot and an outline
 * for hits. lookOf(record) fills in what the record alone tells; the longer lookOf adds the space
 * for troops or spells and, for the player's own base, job, tag, goods and clan. There the
 * production is found first, because job, tag and `working` all depend on it.
 */
#include "build/build_look.h"

#include <algorithm>
#include <cmath>

#include "common/constants_map.h"
#include "common/level_row.h"
#include "player/army/research.h"
#include "player/army/spells.h"
#include "player/army/training.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "player/player.h"
#include "ui/army/unit_sheet.h"

const BuildRow* buildRowOf(const BuildLook& look) {
    // A building of level 0 is measured by the figures of level 1.
    return g_CSVHashConfig.build.find(levelRow(look.type, std::max(1, look.level)));
}

int sideOf(const BuildLook& look) {
    const BuildRow* row = buildRowOf(look);
    return row ? std::max(1, row->CoverRect) : 1;
}

float nameHeight(const BuildLook& look) {
    const auto* place = g_CSVHashConfig.buildposition.find(levelRow(look.type, std::max(1, look.level)));
    return static_cast<float>(tilePngSize[1] * sideOf(look) + (place ? place->name_y : 0));
}

float tagHeight(const BuildLook& look) { return nameHeight(look) - 30; }

namespace {

bool isOnTag(const BuildLook& look, Vec2 fromFoot) {
    constexpr float width = 96, height = 46;  // of scene_tagitem1.json
    // The tag stands on tagHeight and is centred on the foot: with a width of 96 it reaches 48 to
    // either side.
    const float above = fromFoot.y - tagHeight(look);
    return look.tag != BuildLook::NoTag && above >= 0 && above < height && std::abs(fromFoot.x) < width / 2;
}

}  // namespace

// A house is taken for an outline that narrows from the middle of its plot up to its ridge.
bool risesOver(const BuildLook& look, Vec2 fromFoot) {
    constexpr float ridgeBelowName = 40, widthBelow = 0.7f, widthAbove = 0.3f;
    if (isOnTag(look, fromFoot)) return true;
    const int side = sideOf(look);
    const float middle = tilePngSize[1] * side / 2.0f, ridge = nameHeight(look) - ridgeBelowName;
    // One-cell buildings and army camps have no outline above their plot. The two height checks
    // also make sure that ridge - middle is above 0 for the division below.
    if (side < 2 || look.type == ARMY_CAMP || fromFoot.y < middle || fromFoot.y >= ridge) return false;
    // Falls evenly from 0.7 at the middle to 0.3 at the ridge. Halfway up it is 0.5, which for a
    // side of 4 allows one tile width to the left or right of the foot.
    const float width = std::lerp(widthBelow, widthAbove, (fromFoot.y - middle) / (ridge - middle));
    return std::abs(fromFoot.x) < width * tilePngSize[0] * side / 2;
}

namespace {

// Rounds down, and gives 0 where no whole time is known: 30 of 120 is 25, 1 of 3 is 33.
int percentOf(double part, double whole) { return whole > 0 ? static_cast<int>(100 * part / whole) : 0; }

std::optional<ProductionStatus> productionOf(const Player& player, const BuildRecord& record) {
    switch (record.bId) {
        case BARRACK:
        case DARK_BARRACKS: {
            const Barrack* barrack = player.barrackMgr.getBarrack(record.serverId);
            return barrack ? getCurTrainSoldier(player, *barrack) : std::nullopt;
        }
        case LABORATORY: return getCurUpgradeTech(player);
        case SPELL_FACTORY: return getCurCreatingSpell(player);
        default: return std::nullopt;
    }
}

// The job that a building shows. A removal or an upgrade stops its production, so these come first.
BuildJob jobOf(const BuildRecord& record, const std::optional<ProductionStatus>& production) {
    const int id = levelRow(record.bId, record.lev);
    if (record.isRemoving())
        return {BuildJob::Removal, *record.removeTime, percentOf(*record.removeTime, getBuildUpgradeTime(id))};
    // An upgrade is measured by the time of the next level's row, a removal by that of the present
    // one.
    if (record.isUpgrading())
        return {BuildJob::Upgrade, record.upgradeTime, percentOf(record.upgradeTime, getBuildUpgradeTime(id + 1))};
    // remainTime is in milliseconds, the job's time in whole seconds: 2500 becomes 2.
    if (production)
        return {BuildJob::Production, static_cast<int>(production->remainTime / 1000),
                static_cast<int>(production->progress), production->isCompleted};
    return {};
}

struct Space {
    int held = 0, room = 0;
};

// Reads configData unchecked for a castle, so the caller must have made sure that the record has
// figures. Buildings that hold neither troops nor spells get 0 of 0.
Space spaceIn(const Player& player, const BuildRecord& record) {
    switch (record.bId) {
        case ARMY_CAMP: return {getCurTroopCapacity(player), getTotalTroopCapacity(player)};
        case SPELL_FACTORY: {
            Space space{0, getTotalCapacity(player)};
            for (const p_troop_info& ready : player.spellFactory.spellCompletedList) space.held += ready.num;
            return space;
        }
        case CLAN_CASTLE: {
            if (!player.clanData) return {};
            Space space{0, functionValue(*record.configData(), CastleHousing)};
            // Troops count by the housing they take: five that need 4 each fill 20 places.
            for (const auto& [key, troops] : player.clanTroopList)
                space.held += housingOf(player, troops.type) * troops.num;
            return space;
        }
        default: return {};
    }
}

// Takes the production and the space already worked out, so the tag agrees with the rest of the
// look.
BuildLook::Tag tagOf(const Player& player, const BuildRecord& record, bool makes, Space space) {
    if (record.isUpgrading()) return BuildLook::NoTag;
    switch (record.bId) {
        case BARRACK:
        case DARK_BARRACKS: return makes || record.lev < 1 ? BuildLook::NoTag : BuildLook::NoTraining;
        case ARMY_CAMP: return space.held >= space.room ? BuildLook::CampFull : BuildLook::NoTag;
        case LABORATORY: return makes ? BuildLook::NoTag : BuildLook::NoResearch;
        case SPELL_FACTORY: return makes || space.held == space.room ? BuildLook::NoTag : BuildLook::NoSpell;
        case CLAN_CASTLE:
            // Has to come first: without a clan both numbers are 0, and the next line would call
            // the castle full.
            if (space.room == 0) return BuildLook::NoTag;
            if (space.held >= space.room) return BuildLook::CastleFull;
            return player.requestCDTime > 0 ? BuildLook::CoolingDown : BuildLook::MayRequest;
        default: return BuildLook::NoTag;
    }
}

BuildLook::Goods goodsIn(const Player& player, const BuildRecord& record) {
    const int resource = resourceOfProducer(record.bId);
    if (!resource || record.lev < 1) return BuildLook::Little;
    const int stock = record.stock(resource);
    // With a holding of 1000, a stock of 5 is still little and 6 is not. With a holding of 100 the
    // limit is 0.5, and then the second test keeps a single piece from counting, except for water.
    if (stock <= holdingOf(*record.configData()) * 0.005 || (resource != WATER && stock <= 1)) return BuildLook::Little;
    return isPurseFull(player, resource) ? BuildLook::NoRoom : BuildLook::Ready;
}

bool isVacant(const Player& player, const BuildRecord& record) {
    const auto guard = player.defendHero.find(record.serverId);
    // Vacant means no entry for this hall or an entry of 0; a hall of level 0 doesn't count.
    return record.bId == HERO_HALL && record.lev > 0 && (guard == player.defendHero.end() || !guard->second);
}

int fillOf(const BuildRecord& record) {
    const int resource = resourceOfStorage(record.bId);
    if (!resource || record.lev < 1 || !record.configData()) return 0;
    // Relies on the purses being numbered in the same order as the resources, starting with gold.
    const int capacity = functionValue(*record.configData(), GoldPurse + resource - GOLD);
    // Five steps from 0 to 4: 450 of 1000 gives 2, and a full store would give 5 but is held at 4.
    return capacity > 0 ? std::clamp(5 * record.stock(resource) / capacity, 0, 4) : 0;
}

}  // namespace

BuildLook lookOf(const BuildRecord& record) {
    return {.type = record.bId, .level = record.lev, .broken = record.isBroke(), .fill = fillOf(record)};
}

BuildLook lookOf(const Player& player, const BuildRecord& record, bool own) {
    BuildLook look = lookOf(record);
    // The steps below read configData without a check, so a record without figures ends here with
    // the plain look.
    if (!record.configData()) return look;
    look.weaponType = record.weaponType();
    const Space space = spaceIn(player, record);
    look.held = space.held;
    look.room = space.room;
    // Another player's base shows the space but none of the jobs, tags and goods.
    if (!own) return look;
    const auto production = productionOf(player, record);
    look.job = jobOf(record, production);
    // A job of this kind arises only from a production, so `production` is set here.
    if (look.job.kind == BuildJob::Production) look.job.icon = unitFacts(player.labMgr, production->type)->icon;
    look.boosted = boostOf(player.accelerateTimerList, record.serverId) != nullptr;
    look.vacant = isVacant(player, record);
    if (record.bId == CLAN_CASTLE && player.clanData) {
        look.clanFlag = player.clanData->clan_flag;
        look.clanName = player.clanData->clan_name;
    }
    look.tag = tagOf(player, record, production.has_value(), space);
    look.goods = goodsIn(player, record);
    const int resource = resourceOfProducer(record.bId);
    // A producer works as long as it has a level, isn't being upgraded and its stock is below what
    // it can hold.
    look.working = production || (resource && record.lev > 0 && !record.isUpgrading() &&
                                  record.stock(resource) < holdingOf(*record.configData()));
    return look;
}
