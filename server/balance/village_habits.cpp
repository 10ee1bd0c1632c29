// How a followed player runs his village: whatever is cheapest comes next, and what the town hall waits for first.
#include <algorithm>
#include <array>
#include <cstdlib>

#include "common/level_row.h"
#include "messages/building.h"
#include "player/army/spells.h"
#include "player/army/training.h"
#include "player/building/building_deeds.h"
#include "server/balance/armies.h"
#include "server/balance/followed_player.h"
#include "server/expedition/expeditions.h"

namespace server::balance {
namespace {

void collectAll(FollowedPlayer& player) {
    // A copy, because each request acts on the village whose list is being walked.
    const BuildList buildings = player.village().buildModel.buildList;
    for (const auto& [id, record] : buildings)
        if (record.lev > 0 && (resourceOfProducer(record.bId) || record.bId == CLAN_CASTLE) &&
            record.gold + record.water + record.oil > 0)
            player.ask(c2s_operate_building{.type = "operate_building_gather", .index = {id}});
}

void mendAll(FollowedPlayer& player) {
    const BuildList buildings = player.village().buildModel.buildList;
    // checkResourseEnough returns what is lacking, so its negation means that he can pay. It looks
    // at the village as it is now, so what earlier repairs cost is already gone from the purse.
    for (const auto& [id, record] : buildings)
        if (const Cost price = repairPriceOf(record); price.amount > 0 && !checkResourseEnough(player.village(), price))
            player.ask(c2s_operate_building{.type = "operate_building_mend", .index = {id}});
}

struct Project {
    int serverId = 0;  // 0: a new building
    int type = 0, level = 0;
    Cost price;
    int rank = 0;  // the lowest comes first
};

// Missing is true when something is in the way. A project that waits for nothing but a builder
// still counts, so that ranks and storages are judged with it in view; buildNext counts the free
// builders itself.
bool onlyLacksABuilder(Missing missing) { return !missing || missing.what == Missing::Builder; }

int highestLevel(const Village& village, int type) {
    int highest = 0;
    for (const auto& [id, record] : village.buildModel.buildList)
        if (record.bId == type) highest = std::max(highest, record.lev);
    return highest;
}

// If the next town hall asks for level 5 of a type and the highest is 4, a step to 5 is needed.
// Raising a second one from 3 to 4 isn't, because the village already has a 4. The village must
// have a town hall, as firstOf is dereferenced; at its last level nothing is needed.
bool isNeededForTownHall(const Village& village, const Project& project) {
    const BuildRow* next = nextRow(*village.buildModel.firstOf(TOWN_HALL));
    return next && project.level > highestLevel(village, project.type) &&
           std::ranges::any_of(next->NeedOtherBuild,
                               [&](const auto& need) { return need[0] == project.type && project.level <= need[1]; });
}

// Everything that may be built now. First come camps, what the town hall waits for, and storages when they
// can't hold a price; then the cheapest.
std::vector<Project> projectsOf(const Village& village) {
    constexpr int patience = 20'000;  // the town hall waits for whatever costs less
    constexpr int urgency = 10;
    std::vector<Project> projects;
    // Upgrades of what stands are gathered here and new buildings below. Walls are left to
    // raiseAWall in both.
    for (const auto& [id, record] : village.buildModel.buildList)
        if (record.bId != WALL && onlyLacksABuilder(checkBuildUpgrade(village.buildModel, record)))
            projects.push_back({id, record.bId, record.lev + 1, priceOf(*nextRow(record))});
    // The range ends before BUILDER_HUT, since huts cost gems and are bought in hireBuilders.
    for (int type = TOWN_HALL; type < BUILDER_HUT; ++type)
        if (type != WALL && onlyLacksABuilder(checkBuild(village.buildModel, type)))
            projects.push_back({0, type, 1, priceOf(*g_CSVHashConfig.build.find(levelRow(type, 1)))});

    const Purse room = getAllRam(village.buildModel.buildList);
    const BuildRow* nextHall = nextRow(*village.buildModel.firstOf(TOWN_HALL));
    const auto isTooSmall = [&](int resource) {
        // Purse starts with gold, hence the index. A type that stores nothing has resource 0 and
        // drops out before the index is used. If the stores hold 100,000 gold and a project costs
        // 120,000, a gold storage is urgent.
        const auto exceeds = [&](Cost price) { return price.type == resource && price.amount > room[resource - GOLD]; };
        return resource &&
               ((nextHall && exceeds(priceOf(*nextHall))) || std::ranges::any_of(projects, exceeds, &Project::price));
    };
    for (Project& project : projects) {
        // Ranks compare bare amounts, whatever the resource. A town hall for 500,000 ranks as
        // 20,000, so a house for 15,000 still goes first, and so does a camp for 150,000, which
        // ranks as 15,000.
        project.rank = project.price.amount;
        if (project.type == TOWN_HALL) project.rank = std::min(project.rank, patience);
        if (project.type == ARMY_CAMP || isNeededForTownHall(village, project) ||
            isTooSmall(resourceOfStorage(project.type)))
            project.rank /= urgency;
    }
    // The sort is stable, so at equal rank upgrades come before new buildings, in the order they
    // were gathered.
    std::ranges::stable_sort(projects, {}, &Project::rank);
    return projects;
}

// Finds the fitting cell nearest to the middle. Coordinates are doubled so that the middle needs
// no fractions: on a grid 40 wide, the cell at 22 and 20 has distance 4. The start value is larger
// than any real distance, and noCell is returned if nothing fits. Ties go to the cell found first.
int freePlace(const Village& village, int type) {
    const BuildRow& row = *g_CSVHashConfig.build.find(levelRow(type, 1));
    int best = noCell, nearest = gridWidth * 4;
    for (int y = row.CoverRect; y <= gridWidth; ++y)
        for (int x = row.CoverRect; x <= gridWidth; ++x) {
            const int distance = std::abs(2 * x - gridWidth) + std::abs(2 * y - gridWidth);
            if (distance >= nearest || !fits(village.buildModel.buildList, row, getNumByMapPoint(x, y))) continue;
            nearest = distance;
            best = getNumByMapPoint(x, y);
        }
    return best;
}

bool place(FollowedPlayer& player, int type) {
    const int pos = freePlace(player.village(), type);
    const MapPoint at = getMapPointByNum(pos);
    // The point is used only if a cell was found; without one no request is sent.
    return pos != noCell && player.ask(c2s_create_building{type, {at.x, at.y}});
}

bool begin(FollowedPlayer& player, const Project& project) {
    if (!project.serverId) return place(player, project.type);
    return static_cast<bool>(player.ask(
        c2s_operate_building{.type = "operate_building_upgrade", .index = {project.serverId}, .operate = START}));
}

// Saves for the first project of each resource, if the storages can ever hold its price. The last free builder waits
// for the town hall.
bool buildNext(FollowedPlayer& player) {
    // Starts one building at most and returns at once, because builders, purse and projects are
    // all out of date after that. The caller repeats it until it returns false.
    const Village& village = player.village();
    const int builders = getWorkerCount(village.buildModel.buildList).free;
    if (builders <= 0) return false;
    const Purse room = getAllRam(village.buildModel.buildList);
    // One flag for each resource. With 100 gold, a camp for 150 ranks first and blocks a gold
    // project for 80 behind it, while one that costs water may still begin.
    std::array<bool, 4> isSaving{};
    for (const Project& project : projectsOf(village)) {
        const auto [resource, price] = project.price;
        // A price above what the stores can hold is passed over without saving for it, or that
        // resource would stand still. A project that costs nothing skips both tests.
        if (price > 0 && (isSaving[resource] || price > room[resource - GOLD])) continue;
        // A refused request returns false, which ends building for this visit and keeps the
        // caller's loop from asking for the same project again and again.
        if (!checkResourseEnough(village, project.price)) return begin(player, project);
        // Projects ranked behind the town hall don't start then, not even those paid with another
        // resource.
        if (project.type == TOWN_HALL && builders == 1) return false;
        isSaving[resource] = true;
    }
    return false;
}

void hireBuilders(FollowedPlayer& player) {
    // The price depends on how many huts he has already, so they are counted first.
    const int huts = getBuildCountAndMax(player.village().buildModel, BUILDER_HUT).count;
    if (!checkBuild(player.village().buildModel, BUILDER_HUT) && player.village().gem >= builderHutPrice(huts).amount)
        place(player, BUILDER_HUT);
}

// Walls take what the stores can't hold for long.
void raiseAWall(FollowedPlayer& player) {
    constexpr double full = 0.9;
    // The tries bound what one visit can ask for. Each round reads the purse again: with room for
    // 10,000 gold he goes on while he has at least 9,000.
    for (int tries = 0; tries < 20; ++tries) {
        const Village& village = player.village();
        if (village.gold < full * getAllRam(village.buildModel.buildList)[0]) return;
        // New pieces come first, as long as the town hall allows them. After that the lowest piece
        // is raised, so the walls grow evenly.
        if (!checkBuild(village.buildModel, WALL)) {
            if (!place(player, WALL)) return;
            continue;
        }
        const BuildRecord* lowest = nullptr;
        for (const auto& [id, record] : village.buildModel.buildList)
            if (record.bId == WALL && (!lowest || record.lev < lowest->lev)) lowest = &record;
        if (!lowest || !player.ask(c2s_upgrade_building_ex{{lowest->serverId}, GOLD})) return;
    }
}

bool isOpen(const FollowedPlayer& player, int type) {
    // A gate of 0 means that no expedition has to be won first.
    const int gate = activationDungeon(player.village().labMgr, type);
    return !gate || expeditionsOf(player.account()).isDungeonPassed(gate);
}

// New kinds first, then the cheapest step. Null when everything is known, or waits for an expedition.
const LabRow* nextResearch(const FollowedPlayer& player, auto&& allows) {
    const LabMgr& lab = player.village().labMgr;
    constexpr int oilsWorth = 10;
    // Pairs compare their first half first, and false comes before true, so a kind at level 1
    // beats any higher step whatever it costs. Oil counts tenfold: 3,000 of it ranks like 30,000
    // of another resource.
    const auto rank = [](const LabRow& row) {
        return std::pair{row.level > 1, row.cost_value * (row.cost_type == OIL ? oilsWorth : 1)};
    };
    const LabRow* chosen = nullptr;
    for (const p_technology& known : lab.technologyList) {
        const auto [row, top] = getNextUpgradeTechInfo(lab, known.type);
        if (row && !top && isOpen(player, known.type) && allows(*row) && (!chosen || rank(*row) < rank(*chosen)))
            chosen = row;
    }
    return chosen;
}

// It may cost half of what he has.
void research(FollowedPlayer& player) {
    const Village& village = player.village();
    // canUpgradeTech also names what is in the way. With 10,000 held, a step may cost 5,000 of
    // that resource.
    const LabRow* chosen = nextResearch(player, [&](const LabRow& row) {
        return !canUpgradeTech(village, typeOfRow(row.id)) && row.cost_value <= held(village, row.cost_type) / 2;
    });
    if (chosen)
        player.ask(c2s_building_produce{
            .type = "building_produce_upgrade", .class_ = typeOfRow(chosen->id), .operate = ADD, .count = 1});
}

// The barracks with the shortest queue that makes this type and has room for one.
int barracksFor(const Village& village, int type) {
    // best is 0 until one is found, so the first that qualifies is taken however long its queue
    // is. A building without a record in the manager has nothing queued and counts as 0 seconds.
    // The result 0 means that none has room.
    int best = 0, shortest = 0;
    for (const auto& [id, record] : village.buildModel.buildList) {
        if ((record.bId != BARRACK && record.bId != DARK_BARRACKS) || canAddSoldier(village, id, type, 1)) continue;
        const Barrack* barrack = village.barrackMgr.getBarrack(id);
        const int seconds = barrack ? trainingSeconds(village, *barrack) : 0;
        if (!best || seconds < shortest) {
            best = id;
            shortest = seconds;
        }
    }
    return best;
}

int queuedOf(const Village& village, int type) {
    int count = 0;
    for (const auto& [id, barrack] : village.barrackMgr.barrackList) count += barrack.troopQueue.numOf(type);
    return count;
}

void train(FollowedPlayer& player) {
    const Village& village = player.village();
    // With 20 wanted, 12 in the camps and 5 queued, 3 are ordered. They are ordered one by one, so
    // that each goes to the queue that is shortest at that moment. If no barracks has room or a
    // request is refused, the next type has its turn.
    for (const auto& [type, wanted, level] : fullCamps(village, usualMix(village)))
        for (int missing = wanted - numOf(village.armyCampMgr.troopList, type) - queuedOf(village, type); missing > 0;
             --missing) {
            const int barracks = barracksFor(village, type);
            if (!barracks ||
                !player.ask(c2s_building_produce{
                    .type = "building_produce_troop", .index = barracks, .class_ = type, .operate = ADD, .count = 1}))
                break;
        }
}

void brew(FollowedPlayer& player) {
    const BuildRecord* factory = spellFactoryOf(player.village());
    if (!factory) return;
    // The list belongs to a copy that lives as long as the loop, so requests can't change it
    // underneath. Each kind is ordered once per visit.
    for (const p_technology& known : LabMgr(player.village().labMgr).technologyList)
        if (isSpell(known.type) && !canCreateSpell(player.village(), known.type, 1))
            player.ask(c2s_building_produce{.type = "building_produce_spell",
                                            .index = factory->serverId,
                                            .class_ = known.type,
                                            .operate = ADD,
                                            .count = 1});
}

}  // namespace

int itemForResearch(const FollowedPlayer& player) {
    const Village& village = player.village();
    // Here the filter is the reverse of that in research: it picks a step whose other price he can
    // pay and whose item alone holds it up. cost_item holds the item and how many are needed.
    const LabRow* next = nextResearch(player, [&](const LabRow& row) {
        return GetItemNum(village.items, row.cost_item[0]) < row.cost_item[1] &&
               !checkResourseEnough(village, {row.cost_type, row.cost_value});
    });
    return next ? next->cost_item[0] : 0;
}

void tendVillage(FollowedPlayer& player) {
    // The order matters. Collecting fills the purse for the rest, a new hut adds a builder before
    // buildings are begun, and research chooses before they spend. Walls come last, so they take
    // only what is left over.
    collectAll(player);
    mendAll(player);
    hireBuilders(player);
    research(player);
    while (buildNext(player)) {
    }
    train(player);
    brew(player);
    raiseAWall(player);
}

}  // namespace server::balance
