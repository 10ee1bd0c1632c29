/*
 * Keeps the grid of a battle and finds, for one unit, the way to a cell it can strike from and the
 * cell to strike. Changes of ground and soldiers raise counters; `fieldFor` compares them with the
 * stamp of a stored field and refills it only when they differ, so that searches with equal
 * queries share the work. `floodFill` leaves its result in `points_` and `attackPoint_`, where the
 * next search overwrites it. `init` must come first: it lays out the cells and the border around
 * them.
 */
#include "pather/battle_map.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "common/game_types.h"

void BattleMap::init(int width, int height) {
    width_ = width;
    height_ = height;
    // One border cell on each side lets the code step to a neighbour without asking for the map's
    // edge. A map of 10 by 8 has a stride of 12 and 120 cells.
    stride_ = width + 2;
    cells_.assign(static_cast<std::size_t>(stride_ * (height + 2)), {});
    places_.clear();
    // Row by row from the border's corner, in step with the cell indices: with a width of 3, the
    // point (0, 0) is entry 6.
    for (int y = -1; y <= height; ++y)
        for (int x = -1; x <= width; ++x) places_.push_back({x, y});
    fields_.clear();
    nearest_.clear();
    for (auto& cells : occupied_) cells.clear();
}

void BattleMap::setCellInfo(MapPoint cell, Kind kind, int buildType, int category, int weight) {
    if (!inside(cell)) return;
    Cell& its = at(indexOf(cell));
    its.kind = kind;
    its.buildType = buildType;
    its.category = category;
    its.weight = weight;
    // Outdates every stored field, as walls and buildings decide both targets and ways.
    ++groundChanges_;
}

void BattleMap::addSoldier(MapPoint cell, int change, bool defender, bool flying) {
    if (!inside(cell)) return;
    const int index = indexOf(cell);
    auto& its = at(index).soldiers[defender];
    // Ground and air soldiers are counted apart, but the cell is listed once for its side: a flyer
    // that joins a walker adds no second entry, and the cell leaves the list when both counts are
    // gone.
    const bool wasThere = its[false] + its[true] > 0;
    its[flying] += change;
    const bool isThere = its[false] + its[true] > 0;
    if (isThere && !wasThere) occupied_[defender].push_back(index);
    if (wasThere && !isThere) std::erase(occupied_[defender], index);
    ++moves_[defender];
}

// Raises no counter, because no field depends on it: `avoidTheCrowd` reads the number afresh.
void BattleMap::addAttacker(MapPoint cell, int change) {
    if (inside(cell)) at(indexOf(cell)).attackers += change;
}

void BattleMap::floodFill(const TargetSearch& search) {
    points_.clear();
    attackPoint_ = {-1, -1};
    if (!inside(search.from)) return;
    const int start = indexOf(search.from);
    if (search.wallBreaker && !search.defender && findBreach(start)) return;
    Query query{.reach = std::max(1, search.reach), .wallsBlock = search.wallsBlock, .flying = search.flying};

    // The preferred kind of target wins even over nearer ones; only when no way leads to it does
    // the search go on with any building.
    if (!search.defender && search.targetCode) {
        query.code = search.targetCode;
        Field& preferred = fieldFor(query);
        if (follow(preferred, start)) return avoidTheCrowd(preferred, search.attackerFactor);
        query.code = 0;
    }

    // This pointer is used after `fieldFor` may have added the units' field, so `fields_` must be
    // a container whose elements stay in place when it grows.
    Field* buildings = search.defender ? nullptr : &fieldFor(query);
    const int toBuilding = buildings ? lengthFrom(*buildings, start) : FlowField::unreachable;
    query.defender = search.defender;
    if (mayBeNearer(query, start, toBuilding)) {
        query.prey = Prey::Units;
        // Set only now, so that the search for buildings doesn't get separate fields for units
        // that differ in this alone.
        query.hitsAir = search.hitsAir;
        Field& units = fieldFor(query);
        // At equal length the unit is preferred to the building.
        if (lengthFrom(units, start) <= toBuilding && follow(units, start)) return;
    }
    if (buildings && follow(*buildings, start)) avoidTheCrowd(*buildings, search.attackerFactor);
}

// Whether a unit of the other side may be nearer than `length`, going by the straight distance.
bool BattleMap::mayBeNearer(const Query& query, int start, int length) const {
    // Spares the filling of a units' field that can't win. No way is shorter than the larger of
    // the two offsets less the reach: a unit 10 columns and 4 rows off, with a reach of 3, is at
    // least 7 straight steps away.
    return std::ranges::any_of(occupied_[!query.defender], [&](int cell) {
        const int x = std::abs(cell % stride_ - start % stride_), y = std::abs(cell / stride_ - start / stride_);
        return (std::max(x, y) - query.reach) * FlowField::straight <= length;
    });
}

BattleMap::Field& BattleMap::fieldFor(const Query& query) {
    // Both counters only go up, so their sum changes with either. With 7 ground changes and 12
    // moves the stamp is 19; a soldier's step, out of one cell and into another, makes it 21,
    // while fields for buildings stay at 7.
    const unsigned now = query.prey == Prey::Units ? groundChanges_ + moves_[!query.defender] : groundChanges_;
    auto known = std::ranges::find(fields_, query, &Field::query);
    // The stamp just before the present one makes the new field be filled below.
    if (known == fields_.end()) known = fields_.insert(fields_.end(), Field{.query = query, .madeAt = now - 1});
    if (known->madeAt != now) {
        known->madeAt = now;
        fill(*known);
    }
    return *known;
}

void BattleMap::fill(Field& field) {
    switch (field.query.prey) {
        case Prey::Units: findUnitsInReach(field); break;
        case Prey::Buildings: findNearestTargets(field); break;
        case Prey::ShutInGround: findShutInGround(field); break;
    }
    // The ways keep their old content here, so `hasTargets` must be asked before they are used.
    if (!field.hasTargets) return;
    field.ways.reset(groundFor(field.query), stride_);
    // With a reach of 2 the limit is 5: a target 2 columns and 1 row away is in reach, one 2
    // columns and 2 rows away (8) isn't.
    const int farthest = field.query.reach * field.query.reach + 1;  // a reach of 1 covers the diagonals
    for (int y = 0; y < height_; ++y)
        for (int x = 0; x < width_; ++x) {
            const int cell = indexOf({x, y});
            int& target = field.targets[static_cast<std::size_t>(cell)];
            if (squaredDistance(cell, target) > farthest || !mayStand(cell, field.query))
                target = -1;
            else
                field.ways.addGoal(cell);
        }
}

bool BattleMap::isTarget(const Cell& cell, const Query& query) const {
    if (query.prey == Prey::Units) {
        const auto& enemies = cell.soldiers[!query.defender];
        return enemies[false] > 0 || (query.hitsAir && enemies[true] > 0);
    }
    // Code 0 means any building but no wall, whereas another code can also match a wall. Codes for
    // categories must lie above all those for build types, as the comparison below tells them
    // apart.
    if (cell.kind == Free) return false;
    if (query.code == 0) return cell.kind == Building;
    return query.code >= categoryCode ? cell.category == query.code - categoryCode
                                      : cell.buildType == query.code - buildTypeCode;
}

bool BattleMap::mayStand(int index, const Query& query) const { return query.flying || at(index).kind == Free; }

FlowField::Ground BattleMap::groundFor(const Query& query) const {
    FlowField::Ground ground(cells_.size(), FlowField::border);
    for (int y = 0; y < height_; ++y)
        for (int x = 0; x < width_; ++x) {
            const int index = indexOf({x, y});
            const Cell& cell = at(index);
            std::int8_t& cost = ground[static_cast<std::size_t>(index)];
            cost = 0;
            if (query.flying) continue;
            if (cell.kind == Building) cost = FlowField::blocked;
            if (cell.kind != Wall) continue;
            // A short walk beats a long hammering, and a jump leads across a wall, not along its top.
            const int price = query.wallsBlock ? 2 * cell.weight : 1;
            // The cost has to fit into 8 bits, and a wall always costs something extra: a weight
            // of 5 gives 10 when walls block, a weight of 0 gives 1.
            cost = static_cast<std::int8_t>(std::clamp(price, 1, FlowField::dearest));
        }
    return ground;
}

int BattleMap::squaredDistance(int a, int b) const {
    // No target counts as farther than any real one, so comparisons need no case of their own.
    if (b < 0) return FlowField::unreachable;
    const int x = pointOf(a).x - pointOf(b).x, y = pointOf(a).y - pointOf(b).y;
    return x * x + y * y;
}

void BattleMap::findNearestTargets(Field& field) {
    auto known = std::ranges::find(nearest_, field.query.code, &Nearest::code);
    if (known == nearest_.end()) known = nearest_.insert(nearest_.end(), {.code = field.query.code});
    std::vector<int> sources;
    for (int index = 0; index < static_cast<int>(cells_.size()); ++index)
        if (isTarget(at(index), field.query)) sources.push_back(index);
    field.hasTargets = !sources.empty();
    if (!field.hasTargets) return;
    // The sources are gathered in rising order, so equal lists mean equal targets and the sweep
    // can be spared.
    if (sources != known->sources) {
        known->sources = std::move(sources);
        sweep(*known);
    }
    // A copy, because `fill` strikes out the cells beyond this query's reach, while the stored
    // targets serve every reach.
    field.targets = known->targets;
}

// Two sweeps over the map hand every cell the target that is nearest to its neighbours: as good as measuring each
// target, at a price that doesn't grow with reach or targets.
void BattleMap::sweep(Nearest& nearest) const {
    std::vector<int>& targets = nearest.targets;
    targets.assign(cells_.size(), -1);
    for (const int source : nearest.sources) targets[static_cast<std::size_t>(source)] = source;
    const auto learn = [&](int cell, const std::array<int, 4>& steps) {
        int own = targets[static_cast<std::size_t>(cell)], least = squaredDistance(cell, own);
        for (const int step : steps) {
            const int its = targets[static_cast<std::size_t>(cell + step)];
            if (its == own) continue;
            if (const int length = squaredDistance(cell, its); length < least) {
                least = length;
                own = its;
            }
        }
        targets[static_cast<std::size_t>(cell)] = own;
    };
    // Downwards, each cell learns from its left neighbour and the three above, which are done
    // already. The border has no targets, so it passes none on.
    for (int y = 0; y < height_; ++y)
        for (int x = 0; x < width_; ++x) learn(indexOf({x, y}), {-1, -stride_, -stride_ - 1, -stride_ + 1});
    // Upwards, from the right and from below, for targets that lie on that side.
    for (int y = height_ - 1; y >= 0; --y)
        for (int x = width_ - 1; x >= 0; --x) learn(indexOf({x, y}), {1, stride_, stride_ + 1, stride_ - 1});
}

// Units are few but always on the move: only the cells around them are looked at.
void BattleMap::findUnitsInReach(Field& field) {
    field.targets.assign(cells_.size(), -1);
    field.hasTargets = false;
    const int reach = field.query.reach;
    for (const int unit : occupied_[!field.query.defender]) {
        if (!isTarget(at(unit), field.query)) continue;
        field.hasTargets = true;
        const MapPoint middle = pointOf(unit);
        for (int y = std::max(0, middle.y - reach); y <= std::min(height_ - 1, middle.y + reach); ++y)
            for (int x = std::max(0, middle.x - reach); x <= std::min(width_ - 1, middle.x + reach); ++x) {
                int& target = field.targets[static_cast<std::size_t>(indexOf({x, y}))];
                // Where several units are in reach, the nearest is kept; at equal distance, the
                // one listed first.
                if (squaredDistance(indexOf({x, y}), unit) < squaredDistance(indexOf({x, y}), target)) target = unit;
            }
    }
}

// The cells that nobody reaches from the map's edge before a wall falls.
void BattleMap::findShutInGround(Field& field) const {
    std::vector<int>& targets = field.targets;
    targets.resize(cells_.size());
    // Each free cell is its own target until the flood below reaches it.
    for (int cell = 0; cell < std::ssize(cells_); ++cell)
        targets[static_cast<std::size_t>(cell)] = at(cell).kind == Free ? cell : -1;
    for (std::vector<int> reached{0}; !reached.empty();) {  // from a corner of the border, which runs around the map
        const int cell = reached.back();
        reached.pop_back();
        // Only straight steps count, so walls that touch at their corners shut ground in. From the
        // border's left side, `cell - 1` is the end of the row above, which is border too.
        for (const int next : {cell - 1, cell + 1, cell - stride_, cell + stride_}) {
            if (next < 0 || next >= std::ssize(targets) || targets[static_cast<std::size_t>(next)] < 0) continue;
            targets[static_cast<std::size_t>(next)] = -1;
            reached.push_back(next);
        }
    }
    field.hasTargets = std::ranges::any_of(targets, [](int target) { return target >= 0; });
}

// The first wall on the way to ground that is shut in.
bool BattleMap::findBreach(int start) {
    // If there is no way, `points_` stays empty and no wall is found.
    follow(fieldFor({.prey = Prey::ShutInGround}), start);
    const auto wall = std::ranges::find_if(points_, [this](MapPoint cell) { return at(indexOf(cell)).kind == Wall; });
    const bool isFound = wall != points_.end();
    attackPoint_ = isFound ? *wall : MapPoint{-1, -1};
    // The unit stops on the cell before the wall. Without a wall the whole way is dropped, so that
    // `floodFill` can go on with an empty list.
    points_.erase(isFound ? wall : points_.begin(), points_.end());
    return isFound;
}

bool BattleMap::follow(Field& field, int start) {
    if (lengthFrom(field, start) == FlowField::unreachable) return false;
    // The way includes both the start and the goal, so a unit that already stands in reach gets
    // one point.
    for (int cell = start; cell >= 0; cell = field.ways.next(cell)) points_.push_back(pointOf(cell));
    attackPoint_ = pointOf(field.targets[static_cast<std::size_t>(indexOf(points_.back()))]);
    return true;
}

// A unit that arrives where others strike already walks on around the target, as long as that is worth the steps.
void BattleMap::avoidTheCrowd(const Field& field, int attackerFactor) {
    struct Stand {
        int cell = 0, from = 0, steps = 0;
    };
    std::array<Stand, 40> stands;
    std::size_t known = 1, best = 0;
    stands[0].cell = indexOf(points_.back());
    const auto targetOf = [&](int cell) { return field.targets[static_cast<std::size_t>(cell)]; };
    // With a factor of 3, two attackers at the nearest target make 6; a free target 4 steps
    // further on costs 4 and wins.
    const auto effort = [&](const Stand& stand) {
        return stand.steps + attackerFactor * std::max(0, at(targetOf(stand.cell)).attackers);
    };
    // A breadth-first walk over cells that have a target in reach; `known` grows as it goes, up to
    // 40 stands. At equal effort the earlier stand is kept, so nobody walks on for nothing.
    for (std::size_t i = 0; i < known; ++i) {
        if (effort(stands[i]) < effort(stands[best])) best = i;
        for (const int step : {-1, 1, -stride_, stride_}) {
            const int next = stands[i].cell + step;
            const auto end = stands.begin() + static_cast<std::ptrdiff_t>(known);
            if (known == stands.size() || targetOf(next) < 0 ||
                std::ranges::find(stands.begin(), end, next, &Stand::cell) != end)
                continue;
            stands[known++] = {next, static_cast<int>(i), stands[i].steps + 1};
        }
    }
    const auto arrived = static_cast<std::ptrdiff_t>(points_.size());
    // `from` leads backwards from the best stand to the first, which is in `points_` already;
    // hence the stop at 0 and the reversal of the new part alone.
    for (std::size_t i = best; i != 0; i = static_cast<std::size_t>(stands[i].from))
        points_.push_back(pointOf(stands[i].cell));
    std::reverse(points_.begin() + arrived, points_.end());
    attackPoint_ = pointOf(targetOf(stands[best].cell));
}
