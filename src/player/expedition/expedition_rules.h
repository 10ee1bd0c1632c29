#pragma once

#include <vector>

#include "common/game_types.h"
#include "config/tables.h"
#include "player/expedition/expedition_state.h"

struct Village;

// Which expeditions are open, how often they may be entered or swept, and for how much.

enum class CAN_ENTER_DUNGEON {
    CAN_ENTER,
    COUNT_LIMIT,  // today's entries are used up
    ENERGY_NOT_ENOUGH,
    UNLOCK,        // the expedition is still locked
    ERROR_CONFIG,  // no row has this id
    UNPASS,        // never passed, so it can't be swept
    GEM_NOT_ENOUGH
};

enum TrustType { TRUST_FOR_GOLD = 1, TRUST_FOR_GEMS };  // only the card mode sweeps for coins

constexpr int firstExpedition = 101;
constexpr int unlimitedEntries = 999;

const ExpeditionRow* getDungeonCSVConfig(int id);
const ExpeditionPageRow* expeditionPageOf(int kind, int page);
const ExpeditionPageRow* pageOfChest(int chapterId);
const HeroRow* heroWonAt(int expedition);  // who joins after its first victory; null: nobody

// What a player's expeditions allow. Make it anew for each question: expeditions(player).isDungeonPassed(101).
struct ExpeditionRules {
    const DungeonMgr& state;
    const Village& village;
    int vipLevel = 0;

    int getDungeonStar(int id) const;
    bool isDungeonPassed(int id) const { return getDungeonStar(id) > 0; }
    bool isDungeonUnlock(int id) const;
    bool isDungeonPageUnlock(int kind, int page) const;
    int getNewestUnlockDungeonPage(int kind) const;  // the id of its row

    struct Current {
        int id = firstExpedition, page = 1;
    };
    Current getCurCanEnterDungeonId(int kind) const;  // the last one that is open, and its page

    struct MapEntry {
        const ExpeditionRow* config = nullptr;
        bool bUnlock = false;
        int starCount = 0;
        bool isFirst = false;  // of its chapter
    };
    std::vector<MapEntry> getShowDungeonListByType(int kind) const;

    int getEnterDungeonCount(int id) const;  // today
    int getRemainEnterDungeonCount(int id) const;
    int getEliteExpeditionRemainCount() const;
    CAN_ENTER_DUNGEON canEnterDungeon(int id, int times) const;

    struct SweepBounds {
        int usual = 1, most = 1;
        bool isFree = false;
        bool operator==(const SweepBounds&) const = default;
    };
    SweepBounds getTrustCountInfo(int id) const;
    CAN_ENTER_DUNGEON canTrust(int id, int times, TrustType type = TRUST_FOR_GEMS) const;  // checks gems, but not coins
    Cost trustPrice(int times, TrustType type) const;  // of the runs beyond the free ones

    struct ChapterStars {
        int gathered = 0, total = 0;
    };
    ChapterStars starsOf(const ExpeditionPageRow& page) const;
    bool isSectionAwardTaken(int chapterId) const;
    bool canTakenSectionAward(int chapterId) const;
};
