/*
 * Splits the army among the camps and keeps that split in step with the army's total. A change
 * goes to troopList first and is then passed on to armyCampList, where it raises arrival or
 * departure events. Dismissals also send a request, whose undo brings the troops back if it fails.
 */
#include "player/army/army_camps.h"

#include <algorithm>
#include <memory>

#include "common/level_row.h"
#include "common/sane.h"
#include "messages/building.h"
#include "net/requests.h"

namespace {

struct Camp {
    int serverId = 0;
    int room = 0;
};

std::vector<Camp> campsOf(const Player& player) {
    std::vector<Camp> camps;
    for (const auto& [id, record] : player.buildModel.buildList) {
        if (record.bId != ARMY_CAMP) continue;
        const auto troops = player.armyCampMgr.armyCampList.find(id);
        const int used = troops == player.armyCampMgr.armyCampList.end() ? 0 : housingOf(player, troops->second);
        // Room is reckoned anew from the troops that stand there and can be negative when a camp
        // is overfull.
        camps.push_back({id, campCapacity(player, id) - used});
    }
    return camps;
}

// Shares troops out to camps, then announces one arrival for each camp.
class Arrivals {
public:
    Arrivals(Player& player, int type, int fromServerId)
        : player_(player), type_(type), from_(fromServerId), level_(getTechnologyLevelByType(player.labMgr, type)) {}

    void put(Camp& camp, int count, int housing) {
        // The lowered room guides the choice of camp for the units that follow within the same
        // allocation.
        camp.room -= housing * count;
        addTroops(player_.armyCampMgr.armyCampList[camp.serverId], type_, count, level_);
        counts_[camp.serverId] += count;
    }
    void announce() const {
        for (const auto& [camp, count] : counts_)
            player_.events(SoldiersArrive{type_, count, level_, from_ ? from_ : camp, camp});
    }

private:
    Player& player_;
    int type_, from_, level_;
    std::map<int, int> counts_;
};

}  // namespace

// Troops go together into the first camp that has room for all of them, else they are spread over several.
void allocSoldierToArmyCamp(Player& player, int type, int count, int fromServerId) {
    const int housing = housingOf(player, type);
    auto camps = campsOf(player);
    // Zero housing would be a divisor below, and without a camp there would be no roomiest one to
    // dereference.
    if (housing <= 0 || camps.empty()) return;
    Arrivals arrivals(player, type, fromServerId);
    for (auto& camp : camps) {
        if (count <= 0) break;
        const int fit = std::max(camp.room / housing, 0);
        // A camp that can't take all the rest is used only if at least two units fit. With 5 units
        // and places for 3, 1 and 10, three go to the first camp, the second is passed over and
        // the third takes two.
        if (fit < count && fit <= 1) continue;
        const int put = std::min(fit, count);
        arrivals.put(camp, put, housing);
        count -= put;
    }
    // The rest goes unit by unit to the roomiest camp. A room of 0 still accepts one, so a camp
    // may exceed its capacity; the loop ends when every camp is below zero.
    for (; count > 0; --count) {
        auto& roomiest = *std::ranges::max_element(camps, {}, &Camp::room);
        if (roomiest.room < 0) break;
        arrivals.put(roomiest, 1, housing);
    }
    arrivals.announce();
}

void removeSoldierFromArmyCamp(Player& player, int type, int count, bool donated) {
    for (auto& [camp, troops] : player.armyCampMgr.armyCampList) {
        // Removing 5 from camps that hold 3 and 4 takes 3, then 2, with an event for each camp.
        const int gone = takeTroops(troops, type, count);
        if (gone) player.events(SoldiersLeave{type, gone, camp, donated});
        count -= gone;
        if (count <= 0) return;
    }
}

void initTroop(Player& player, const std::vector<p_troop_info>& troops) {
    for (const auto& troop : troops) {
        addTroops(player.armyCampMgr.troopList, troop.type, troop.num, troop.level);
        allocSoldierToArmyCamp(player, troop.type, saneCount(troop.num));
    }
}

void resetTroopList(Player& player, const std::vector<p_troop_info>& troops) {
    Troops next;
    for (const auto& troop : troops) addTroops(next, troop.type, troop.num, troop.level);
    const Troops before = std::exchange(player.armyCampMgr.troopList, next);
    if (before == next) return;
    for (const auto& troop : next) {
        // Only the difference moves, so the others stay at their camps: 10 before and 12 now means
        // two arrivals.
        const int more = troop.num - numOf(before, troop.type);
        if (more > 0) allocSoldierToArmyCamp(player, troop.type, more);
        if (more < 0) removeSoldierFromArmyCamp(player, troop.type, -more, false);
    }
    // Types that have vanished altogether don't occur in `next`, so the loop above can't see them.
    for (const auto& troop : before)
        if (!numOf(next, troop.type)) removeSoldierFromArmyCamp(player, troop.type, troop.num, false);
    changed(player, Topic::Army);
}

void addSoldier(Player& player, int type, int count) {
    addTroops(player.armyCampMgr.troopList, type, count, getTechnologyLevelByType(player.labMgr, type));
    allocSoldierToArmyCamp(player, type, count);
    changed(player, Topic::Army);
}

bool removeSoldier(Player& player, int type, int count, bool donated) {
    if (!takeTroops(player.armyCampMgr.troopList, type, count)) return false;
    removeSoldierFromArmyCamp(player, type, count, donated);
    changed(player, Topic::Army);
    return true;
}

void send_remove_troop(Player& player, int type, int count) {
    // Capped first, so that the request and its undo name a number the army really has. At 0,
    // removeSoldier fails and nothing is sent.
    count = std::min(count, numOf(player.armyCampMgr.troopList, type));
    if (!removeSoldier(player, type, count)) return;
    // Shared by undo and redo: after a sync fewer troops may be left to remove, and a refusal must
    // bring back just as many as were taken last.
    const auto taken = std::make_shared<int>(count);
    player.requests.request(c2s_remove_troop{.type = type, .count = count})
        .undo([=](Player& later) { addSoldier(later, type, *taken); })
        .redo([=](Player& later) {
            *taken = std::min(count, numOf(later.armyCampMgr.troopList, type));
            removeSoldier(later, type, *taken);
        });
}

void send_remove_clan_troop(Player& player, const p_troop_info& troop) {
    const auto held = player.clanTroopList.find(levelRow(troop.type, troop.level));
    if (held == player.clanTroopList.end() || troop.num < 1 || held->second.num < troop.num) return;
    costClanTroop(player, {troop});
    changed(player, Topic::ClanTroops);
    player.requests.request(c2s_remove_troop{.type = troop.type, .count = troop.num, .level = troop.level})
        .undo([=](Player& later) { recv_donate_soldier(later, troop.type, troop.level, troop.num); });
}
