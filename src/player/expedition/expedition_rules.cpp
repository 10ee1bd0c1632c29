/*
 * Answers what a player's expeditions allow by comparing his record and village with the
 * configuration tables, and changes neither. Chapters are found through page ids made of kind and
 * number. Most answers rest on two lookups, the stars and the entries booked for an expedition,
 * where a missing entry counts as zero. canTrust builds on canEnterDungeon, which in turn asks
 * isDungeonUnlock and the remaining entries, so a rule changed lower down also changes the answers
 * above it.
 */
#include "player/expedition/expedition_rules.h"

#include <algorithm>

#include "config/design_config.h"
#include "core/log.h"
#include "player/village.h"

namespace {

constexpr int pagesOfAKind = 1000;     // a page's id is its kind times this, plus its number
constexpr int lastNormalChapter = 10;  // elite chests are numbered on from here
constexpr int usualSweeps = 10;
constexpr int coinsASweep = 2000;

int valueOf(const std::map<int, int>& byExpedition, int id) {
    const auto found = byExpedition.find(id);
    return found == byExpedition.end() ? 0 : found->second;
}

}  // namespace

const ExpeditionRow* getDungeonCSVConfig(int id) { return g_CSVHashConfig.expedition.find(id); }

// Kind 2 and page 3 give the id 2003. The result is null when the table has no such page.
const ExpeditionPageRow* expeditionPageOf(int kind, int page) {
    return g_CSVHashConfig.expeditionPage.find(kind * pagesOfAKind + page);
}

const ExpeditionPageRow* pageOfChest(int chapterId) {
    const int kind = chapterId > lastNormalChapter ? DungeonType::Elite : DungeonType::Normal;
    // Chest 13 is above 10, so it is an elite one, and 13 % 10 leaves page 3: the row with id
    // 2003.
    return expeditionPageOf(kind, chapterId % lastNormalChapter);
}

const HeroRow* heroWonAt(int expedition) {
    for (const HeroRow& hero : g_CSVConfig.hero)
        if (expedition && hero.join_dungeon == expedition && hero.color == 1) return &hero;
    return nullptr;
}

int ExpeditionRules::getDungeonStar(int id) const { return valueOf(state.passedDungeonList, id); }

// An expedition that was passed stays open, even when the tables now ask for another one before it.
bool ExpeditionRules::isDungeonUnlock(int id) const {
    const ExpeditionRow* row = getDungeonCSVConfig(id);
    // The town hall level is required in any case. Having passed the expedition itself only stands
    // in for having passed the one before it.
    return row && village.buildModel.townHallLevel() >= row->require_halltown &&
           (!row->require_dungeon || isDungeonPassed(row->require_dungeon) || isDungeonPassed(id));
}

bool ExpeditionRules::isDungeonPageUnlock(int kind, int page) const {
    const ExpeditionPageRow* row = expeditionPageOf(kind, page);
    // One open expedition is enough to open its page, and an id without a row counts as locked.
    return row && std::ranges::any_of(row->dungeon, [this](int id) { return isDungeonUnlock(id); });
}

int ExpeditionRules::getNewestUnlockDungeonPage(int kind) const {
    // Counts up to the first locked page, so an open page behind a locked one isn't found. With
    // pages 1 to 3 of kind 2 open the result is 2003, and with none open it is still 2001.
    int unlocked = 0;
    while (unlocked + 1 < pagesOfAKind && isDungeonPageUnlock(kind, unlocked + 1)) ++unlocked;
    return kind * pagesOfAKind + std::max(unlocked, 1);
}

ExpeditionRules::Current ExpeditionRules::getCurCanEnterDungeonId(int kind) const {
    const int key = getNewestUnlockDungeonPage(kind);
    const ExpeditionPageRow* page = g_CSVHashConfig.expeditionPage.find(key);
    if (!page) {
        devLog("dungeonPage is nil. id: {}", key);
        return {};
    }
    Current current{.page = key % pagesOfAKind};
    for (const int id : page->dungeon) {
        // Stops at the first locked expedition even if a later one is open. If the very first is
        // locked, the id stays at firstExpedition.
        if (!isDungeonUnlock(id)) break;
        current.id = id;
    }
    return current;
}

std::vector<ExpeditionRules::MapEntry> ExpeditionRules::getShowDungeonListByType(int kind) const {
    std::vector<MapEntry> entries;
    for (int number = 1; number <= g_DesignConfig.expedition_normal_chapter_count; ++number) {
        const ExpeditionPageRow* page = expeditionPageOf(kind, number);
        if (!page) continue;
        for (const int id : page->dungeon)
            if (const ExpeditionRow* row = getDungeonCSVConfig(id))
                entries.push_back({row, isDungeonUnlock(id), getDungeonStar(id), id == page->dungeon.front()});
    }
    return entries;
}

int ExpeditionRules::getEnterDungeonCount(int id) const { return valueOf(state.dungeonCountList, id); }

int ExpeditionRules::getRemainEnterDungeonCount(int id) const {
    const ExpeditionRow* row = getDungeonCSVConfig(id);
    if (!row) return 0;
    // A max_count of zero means no limit. With a limit of 3 and 5 entries booked, the result is 0,
    // not -2.
    return row->max_count ? std::max(row->max_count - getEnterDungeonCount(id), 0) : unlimitedEntries;
}

int ExpeditionRules::getEliteExpeditionRemainCount() const {
    int left = 0;
    for (const MapEntry& entry : getShowDungeonListByType(DungeonType::Elite))
        if (entry.bUnlock) left += getRemainEnterDungeonCount(entry.config->id);
    return left;
}

CAN_ENTER_DUNGEON ExpeditionRules::canEnterDungeon(int id, int times) const {
    using enum CAN_ENTER_DUNGEON;
    const ExpeditionRow* row = getDungeonCSVConfig(id);
    if (!row) return ERROR_CONFIG;
    if (!isDungeonUnlock(id)) return UNLOCK;
    // The product is formed in 64 bits, so a large number of runs can't overflow and pass as
    // affordable.
    if (state.curEnergy < std::int64_t{row->need_energy} * times) return ENERGY_NOT_ENOUGH;
    return !row->max_count || times <= getRemainEnterDungeonCount(id) ? CAN_ENTER : COUNT_LIMIT;
}

// Counts with a full bar of energy, not with the present energy: the player is offered to buy what he lacks.
ExpeditionRules::SweepBounds ExpeditionRules::getTrustCountInfo(int id) const {
    const ExpeditionRow* row = getDungeonCSVConfig(id);
    if (!row) return {};
    int most = getRemainEnterDungeonCount(id);
    // The check for a cost above zero also prevents a division by zero. With a maximum of 100
    // energy and a cost of 6, at most 16 runs fit.
    if (row->need_energy > 0) most = std::min(most, maxEnergy(vipLevel) / row->need_energy);
    const int free = freeSweepsLeft(state, vipLevel);
    // While free sweeps are left, the bound stays within them, so one order is either wholly free
    // or wholly paid: 16 possible runs with 3 free ones give 3.
    if (free > 0) most = std::min(most, free);
    return {.usual = std::min(most, usualSweeps), .most = most, .isFree = free > 0};
}

CAN_ENTER_DUNGEON ExpeditionRules::canTrust(int id, int times, TrustType type) const {
    using enum CAN_ENTER_DUNGEON;
    if (!isDungeonPassed(id)) return UNPASS;
    if (const CAN_ENTER_DUNGEON entry = canEnterDungeon(id, times); entry != CAN_ENTER) return entry;
    // The price covers paid runs alone, so a sweep within the free ones passes even without gems.
    return type == TRUST_FOR_GEMS && village.gem < trustPrice(times, type).amount ? GEM_NOT_ENOUGH : CAN_ENTER;
}

Cost ExpeditionRules::trustPrice(int times, TrustType type) const {
    // Ten runs with 4 free ones left make 6 paid runs, which is 12000 in coins.
    const int paid = std::max(times - freeSweepsLeft(state, vipLevel), 0);
    return type == TRUST_FOR_GEMS ? Cost{GEM, paid * g_DesignConfig.trust_cost_value} : Cost{WATER, paid * coinsASweep};
}

ExpeditionRules::ChapterStars ExpeditionRules::starsOf(const ExpeditionPageRow& page) const {
    ChapterStars stars;
    for (const int id : page.dungeon) {
        // A zero is an empty place on the page. Counted, it would add 3 stars to the total that
        // nobody can gather.
        if (!id) continue;
        stars.gathered += getDungeonStar(id);
        stars.total += mostExpeditionStars;
    }
    return stars;
}

bool ExpeditionRules::isSectionAwardTaken(int chapterId) const {
    return std::ranges::find(state.sectionList, chapterId) != state.sectionList.end();
}

bool ExpeditionRules::canTakenSectionAward(int chapterId) const {
    const ExpeditionPageRow* page = pageOfChest(chapterId);
    // The row's own chapter_id is looked up among the taken chests, not the number passed in.
    if (!page || isSectionAwardTaken(page->chapter_id)) return false;
    const ChapterStars stars = starsOf(*page);
    return stars.gathered >= stars.total;
}
