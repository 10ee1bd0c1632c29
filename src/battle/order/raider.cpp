#include "battle/order/raider.h"

#include <algorithm>
#include <vector>

#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"

namespace {

constexpr int stepsBetweenDrops = 3, stepsBetweenSpells = 150, stepsBeforeSpells = 300;

// `along` runs beside the edge, `inward` away from it; both count village cells from 1.
MapPoint cellFrom(int edge, int along, int inward) {
    const int across = edge % 2 ? gridWidth + 1 - inward : inward;
    return edge < 2 ? MapPoint{along, across} : MapPoint{across, along};
}

// The path cells right before the village, along the middle half of its front.
std::vector<MapPoint> dropLine(const DropZone& zone, int edge) {
    std::vector<MapPoint> front;
    for (int along = 1; along <= gridWidth; ++along) {
        int inward = 1;
        while (inward <= gridWidth && !zone.isBorder(cellFrom(edge, along, inward)) &&
               zone.takesTap(cellFrom(edge, along, inward)))
            ++inward;
        if (inward == 1 || inward > gridWidth) continue;
        const MapPoint cell = cellFrom(edge, along, inward - 1);
        front.push_back({2 * cell.x, 2 * cell.y});
    }
    const auto quarter = std::ssize(front) / 4;
    return {front.begin() + quarter, front.end() - quarter};
}

// When the village reaches up to that edge, there is no such line, and any open cell must do.
std::vector<MapPoint> openCells(const DropZone& zone) {
    std::vector<MapPoint> cells;
    for (int y = 1; y <= gridWidth && cells.empty(); ++y)
        for (int x = 1; x <= gridWidth; ++x)
            if (zone.takesTap({x, y})) cells.push_back({2 * x, 2 * y});
    return cells;
}

enum Wave { Sturdy, Breakers, Main, Healers };

Wave waveOf(const p_troop_info& troop) {
    switch (troop.type) {
        case GIANT:
        case IRON_KNIGHT:
        case SPLITTER:
        case TOWER_HUNTER: return Sturdy;
        case WALL_BREAKER: return Breakers;
        case HEALER: return Healers;
        default: return Main;
    }
}

class Raider {
public:
    Raider(Battle& battle, int edge) : battle_(battle), line_(dropLine(battle.army().dropZone(), edge)) {
        if (line_.empty()) line_ = openCells(battle.army().dropZone());
    }

    void act() {
        const int step = battle_.steps();
        if (step % stepsBetweenDrops == 0) dropNext();
        if (step >= stepsBeforeSpells && step % stepsBetweenSpells == 0) castNext();
        useSkills();
        if (step > stepsBeforeSpells && isBeaten()) battle_.leave();
    }

private:
    bool give(Deed deed) { return battle_.add({deed}) == Forbidden::No; }

    void dropNext() {
        constexpr std::size_t stride = 7;  // neighbours in the queue land apart
        if (line_.empty()) return;
        const std::size_t middle = line_.size() / 2;
        const MapPoint cell = line_[(middle + dropped_++ * stride) % line_.size()];
        const Troops& left = battle_.army().troopsLeft();
        if (const auto next = std::ranges::min_element(left, {}, waveOf); next != left.end()) {
            const bool staysClose = waveOf(*next) == Breakers;  // one blast alone rarely fells a wall
            give(PlaceTroop{.type = next->type, .cell = staysClose ? line_[middle] : cell});
            return;
        }
        if (give(PlaceClanTroops{cell}) || battle_.army().nextHeroPrice() > 0) return;
        for (const auto& [id, hero] : battle_.setup().attacker.heroes)
            if (give(PlaceHero{id, cell})) return;
    }

    // Lightning and frost go on a defence that shoots, the others on whom it shoots at.
    void castNext() {
        constexpr int lightning = firstSpell, frost = firstSpell + 4;
        if (battle_.army().spellsLeft().empty()) return;
        const Build_Class* strongest = nullptr;
        for (const auto& [id, building] : battle_.field().buildItemList) {
            const bool shoots = building->isCategory(DEFENCE_CATEGORY) && building->lives() && building->targetSoldier;
            if (shoots && (!strongest || building->buildId > strongest->buildId)) strongest = building.get();
        }
        if (!strongest) return;
        const int type = battle_.army().spellsLeft().front().type;
        const bool hurts = type == lightning || type == frost;
        give(CastSpell{.type = type,
                       .point = hurts ? strongest->getBuildCenterPos() : strongest->targetSoldier->position});
    }

    void useSkills() {
        for (const std::int64_t id : battle_.deployed().sentHeroes()) {
            const SoldierBase* hero = battle_.heroOnField(id);
            if (hero && hero->curLife < hero->allLife && battle_.skillIsReady(id)) give(PlayHeroSkill{id});
        }
    }

    // The battle itself would wait for the clock while a healer lives or a spell is left.
    bool isBeaten() const {
        const auto fights = [](const SoldierBase* unit) { return unit->sId != HEALER; };
        return battle_.army().troopsLeft().empty() && std::ranges::none_of(battle_.field().soldierList, fights);
    }

    Battle& battle_;
    std::vector<MapPoint> line_;
    std::size_t dropped_ = 0;
};

}  // namespace

void raidFrom(Battle& battle, int edge) {
    Raider raider(battle, edge);
    while (battle.battleState() != Battle::Over) {
        raider.act();
        battle.step();
        battle.takeEvents();
    }
}
