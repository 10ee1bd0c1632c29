/*
 * Lays out a village for a given town hall and number from the plans of the expeditions. It picks
 * a plan with the same town hall and turns it so that neighbours don't look alike, then removes
 * surplus defences, sets the levels of walls and defences, and finally adds what is lacking on
 * free ground near the middle. The order matters: the builder notes which cells are taken from the
 * buildings as they stand when it is made. Nothing is left to chance, so the same arguments give
 * the same village.
 */
#include "server/neighbour/village_plan.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <map>
#include <stdexcept>

#include "battle/battle_setup.h"
#include "common/level_row.h"
#include "player/expedition/expedition_rules.h"
#include "server/store/account.h"

namespace server {
namespace {

std::vector<int> plansOf(int townHallLevel) {
    std::vector<int> plans;
    const int townHall = levelRow(TOWN_HALL, townHallLevel);
    for (const ExpeditionVillageRow& row : g_CSVConfig.jq_fb_map) {
        if (row.id < firstExpedition || isTutorialTarget(row.id)) continue;  // scenery for other uses
        // A building's first number is its type times 100 plus its level, so the division leaves
        // the type.
        const auto hall =
            std::ranges::find_if(row.buildInfo, [](const auto& building) { return building[0] / 100 == TOWN_HALL; });
        if (hall != row.buildInfo.end() && (*hall)[0] == townHall) plans.push_back(row.id);
    }
    return plans;
}

// A building without a row in the table is taken to cover one cell.
int sideOf(const BuildRecord& record) {
    const BuildRow* row = record.configData();
    return row ? row->CoverRect : 1;
}

// The anchor of a building is its corner with the largest x and y.
void mirror(BuildList& buildings, bool acrossDiagonal, bool leftForRight) {
    for (auto& [id, record] : buildings) {
        MapPoint at = getMapPointByNum(record.pos);
        // Buildings are square, so swapping the axes leaves the anchor at the largest corner.
        if (acrossDiagonal) std::swap(at.x, at.y);
        // Mirrored, the smallest x becomes the largest, so the side has to be added. On a grid 40
        // wide, a building of side 3 anchored at 10 covers 8 to 10; it then covers 31 to 33, and
        // 40 - 10 + 3 is 33.
        if (leftForRight) at.x = gridWidth - at.x + sideOf(record);
        record.pos = getNumByMapPoint(at.x, at.y);
    }
}

class Builder {
public:
    explicit Builder(BuildList& buildings) : buildings_(buildings) {
        for (const auto& [id, record] : buildings) cover(record);
    }

    // Counts what stands, whatever its level, and builds only the difference. When no place is
    // left it stops, and the village has fewer than wanted.
    void fillUp(const BuildRow& row, int type, int wanted) {
        int standing = 0;
        for (const auto& [id, record] : buildings_) standing += record.bId == type;
        for (; standing < wanted; ++standing) {
            const int id = buildings_.rbegin()->first + 1, pos = freePlace(row.CoverRect);
            if (pos == noCell) return;
            // The new building is covered at once, so that the next search doesn't choose the same
            // place.
            cover(buildings_[id] = {.serverId = id, .bId = type, .pos = pos, .lev = row.Level});
        }
    }

private:
    using Row = std::uint64_t;  // a bit for each x
    // Side 3 anchored at 10 sets the bits 8, 9 and 10. The lower bound keeps the shift from being
    // negative at the edge.
    static Row span(int anchorX, int side) { return ((Row{1} << side) - 1) << std::max(anchorX - side + 1, 0); }

    void cover(const BuildRecord& record) {
        const MapPoint at = getMapPointByNum(record.pos);
        const int side = sideOf(record);
        for (int y = std::max(at.y - side + 1, 0); y <= at.y; ++y) taken_[y] |= span(at.x, side);
    }
    int freePlace(int side) const {  // as near to the middle as it goes
        // More than any distance on the grid, so the first free place is always taken.
        int best = noCell, nearest = gridWidth * 4;
        for (int y = side; y <= gridWidth; ++y) {
            Row blocked = 0;
            // With the rows of the whole square joined, one comparison for each x tests all its
            // cells.
            for (int below = 0; below < side; ++below) blocked |= taken_[y - below];
            for (int x = side; x <= gridWidth; ++x) {
                // Measured from middle to middle along both axes, and doubled so that odd sides
                // need no halves. Of equally near places the first found stays, the one with the
                // smallest y and then x.
                const int distance = std::abs(2 * x - side - gridWidth) + std::abs(2 * y - side - gridWidth);
                if (distance >= nearest || (blocked & span(x, side))) continue;
                nearest = distance;
                best = getNumByMapPoint(x, y);
            }
        }
        return best;
    }

    BuildList& buildings_;
    std::array<Row, gridWidth + 1> taken_{};
};

// By type. Of those that a town hall allows, the first village has three tenths, the last has all, the others lie
// evenly between them: so everybody finds one that he can beat, and one that he can't.
std::map<int, int> defencesOf(int townHallLevel, int which) {
    constexpr int leastPercent = 30;
    // The six villages get 30, 44, 58, 72, 86 and 100 percent. The 50 below rounds to the nearest:
    // of 5 allowed, 44 percent are 2, and a single one is missing in the first two villages.
    const int percent = leastPercent + (100 - leastPercent) * which / (neighboursEachLevel - 1);
    std::map<int, int> defences;
    for (const BuildLimitRow& limit : g_CSVConfig.buildlimit)
        if (const BuildRow* row = bestRow(limit.id, townHallLevel); row && row->Type == DEFENCE_CATEGORY)
            defences[limit.id] = (limit.at(townHallLevel) * percent + 50) / 100;
    return defences;
}

}  // namespace

// Climbs until a level is missing or asks for a higher town hall, and doesn't look beyond it. Null
// if even the first level is out of reach.
const BuildRow* bestRow(int buildType, int townHallLevel) {
    const BuildRow* best = nullptr;
    for (int level = 1;; ++level) {
        const BuildRow* row = g_CSVHashConfig.build.find(levelRow(buildType, level));
        if (!row || row->NeedCampLevel > townHallLevel) return best;
        best = row;
    }
}

BuildList plannedVillage(int townHallLevel, int which) {
    const std::vector<int> plans = plansOf(townHallLevel);
    if (plans.empty()) throw std::runtime_error("no expedition has a town hall " + std::to_string(townHallLevel));
    const int count = static_cast<int>(plans.size()), round = which / count;
    BuildList buildings = expeditionVillage(plans[which % count]);
    // Each further round through the plans turns them differently. A single plan appears as it is,
    // then across the diagonal, then left for right, then both; only the fifth village looks like
    // the first again.
    mirror(buildings, (which % count + round) % 2, round / 2 % 2);

    const std::map<int, int> defences = defencesOf(townHallLevel, which);
    std::map<int, int> standing;
    // The counter rises with each defence met, so the first ones in the list stay and those beyond
    // the number go. Other kinds of building aren't touched.
    std::erase_if(buildings, [&](const auto& entry) {
        const auto allowed = defences.find(entry.second.bId);
        return allowed != defences.end() && ++standing[allowed->first] > allowed->second;
    });
    for (auto& [id, record] : buildings) {
        // An expedition may hold what its town hall wouldn't allow a player; that stays as it is planned.
        const BuildRow* row = bestRow(record.bId, townHallLevel);
        if (row && (record.bId == WALL || defences.contains(record.bId))) record.lev = row->Level;
    }

    // Made only now, because a building's side is read from the row of its level, which has just
    // been set.
    Builder builder(buildings);
    // Defences go before the rest and so get the places nearer to the middle. Their row is never
    // null, since defencesOf lists only types that have one.
    for (const auto& [type, wanted] : defences) builder.fillUp(*bestRow(type, townHallLevel), type, wanted);
    for (const int type : {CLAN_CASTLE, HERO_HALL, GOLD_MINE, WATER_COLLECTOR, BARRACK, ARMY_CAMP}) {
        const BuildRow* row = bestRow(type, townHallLevel);
        // What the town hall doesn't permit yet is still built, at its first level.
        if (!row) row = g_CSVHashConfig.build.find(levelRow(type, 1));
        const BuildLimitRow* limit = g_CSVHashConfig.buildlimit.find(type);
        const bool takesAll = limit && (type == ARMY_CAMP || type == HERO_HALL);
        if (row) builder.fillUp(*row, type, takesAll ? limit->at(townHallLevel) : 1);
    }
    return buildings;
}

}  // namespace server
