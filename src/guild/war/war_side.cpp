/*
 * Files a clan's members and attacks and picks its best attack and defence. Attacks made are
 * stored by attacker and summed into a running tally, so star counts and averages need no new
 * pass. Attacks met are only stored by defender, and the best defence is worked out anew on each
 * request. Both rule functions compare stars first and end in the same tie-break.
 */
#include "guild/war/war_side.h"

#include <algorithm>
#include <tuple>

namespace {

std::span<const p_war_event> eventsOf(const WarEventsByRole& events, std::int64_t role) {
    const auto found = events.find(role);
    if (found == events.end()) return {};
    return found->second;
}

// Among equal results, the attack of the weaker player comes first, and then the earlier one.
auto tieBreakOf(const p_war_event& event) {
    return std::tuple(event.fight_power_delta, event.attack_power, event.end_time);
}

}  // namespace

const p_war_event& ruleBestAttack(const p_war_event& a, const p_war_event& b) {
    if (a.star != b.star) return a.star > b.star ? a : b;
    if (a.damage != b.damage) return a.damage > b.damage ? a : b;
    return tieBreakOf(a) < tieBreakOf(b) ? a : b;
}

// Fewer stars are better for the defender, and damage isn't looked at, unlike in ruleBestAttack.
const p_war_event& ruleBestDefense(const p_war_event& a, const p_war_event& b) {
    if (a.star != b.star) return a.star < b.star ? a : b;
    return tieBreakOf(a) < tieBreakOf(b) ? a : b;
}

const p_war_event* filterBestDefense(const WarEventsByRole& defences) {
    std::vector<const p_war_event*> met;
    for (const auto& [role, events] : defences)
        for (const p_war_event& event : events) met.push_back(&event);
    std::ranges::sort(met, [](const p_war_event* a, const p_war_event* b) {
        // With a and b swapped in the first place only, attack_power sorts downwards and id
        // upwards, so attacks of equal power have a fixed order when the list is cut.
        return std::tuple(b->attack_power, a->id) < std::tuple(a->attack_power, b->id);
    });
    // Rounding up keeps the middle attack: 5 become 3, and a single one stays.
    met.resize((met.size() + 1) / 2);
    const p_war_event* best = nullptr;
    for (const p_war_event* next : met) best = best ? &ruleBestDefense(*best, *next) : next;
    return best;
}

// Attacks and their tally stay; they go only with ClearEventInfo.
void WarSide::ClearMember() {
    members_.clear();
    sortMapIdx_.clear();
    memberNum_ = 0;
}

void WarSide::AddMember(const p_war_member& member) {
    members_[member.role_id] = member;
    sortMapIdx_[member.idx] = member.role_id;
    ++memberNum_;
}

std::int64_t WarSide::GetMemberIdByIndex(int idx) const {
    const auto found = sortMapIdx_.find(idx);
    return found == sortMapIdx_.end() ? 0 : found->second;
}

const p_war_member* WarSide::GetMemberInfo(std::int64_t role) const {
    const auto found = members_.find(role);
    return found == members_.end() ? nullptr : &found->second;
}

void WarSide::ClearEventInfo() {
    attacks_.clear();
    defences_.clear();
    tally_ = {};
}

void WarSide::addAttack(const p_war_event& event) {
    attacks_[event.attacker_id].push_back(event);
    // The count must still be the old one here: 0 means that tally_.best holds no attack yet and
    // can't be compared.
    tally_.best = tally_.attacks ? ruleBestAttack(tally_.best, event) : event;
    ++tally_.attacks;
    ++tally_.attacksByStars[event.star];
    if (event.star > 0) ++tally_.wins;
    tally_.stars += event.star;
    tally_.destruction += event.damage;
    tally_.seconds += event.duration;
}

void WarSide::addDefence(const p_war_event& event) { defences_[event.defender_id].push_back(event); }

std::span<const p_war_event> WarSide::GetAttackEvent(std::int64_t role) const { return eventsOf(attacks_, role); }
std::span<const p_war_event> WarSide::GetDefenseEvent(std::int64_t role) const { return eventsOf(defences_, role); }

int WarSide::GetStarNum(int stars) const {
    const auto found = tally_.attacksByStars.find(stars);
    return found == tally_.attacksByStars.end() ? 0 : found->second;
}
