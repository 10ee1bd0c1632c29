/*
 * Keeps what the client knows of each war: both sides, the finished attacks, the war castles and
 * the log of past wars. An attack enters through AddEventInfo, which lists it once and hands it to
 * the attacker's and the defender's WarSide; the attack, star and reward queries then read those
 * sides. Because the roster decides the side, rosters have to be set before attacks are added.
 * Castles are kept by owner id and need no roster.
 */
#include "guild/war/war_record.h"

#include <algorithm>
#include <utility>

#include "config/design_config.h"
#include "core/log.h"

void QorGuildWarData::SetClanWarState(int state) {
    if (isWarState(state)) state_ = static_cast<TblClanWarState>(state);
}

// Replaces both rosters but leaves the attacks as they are. An attack added before its players
// were known isn't credited now; it counts only after ClearEventInfo and a new AddEventInfo.
void QorGuildWarData::setRosters(const std::vector<p_war_member>& mine, const std::vector<p_war_member>& enemies) {
    myClan.ClearMember();
    for (const p_war_member& member : mine) myClan.AddMember(member);
    enemyClan.ClearMember();
    for (const p_war_member& member : enemies) enemyClan.AddMember(member);
}

const WarSide* QorGuildWarData::sideOf(std::int64_t role) const {
    if (myClan.IsMember(role)) return &myClan;
    return enemyClan.IsMember(role) ? &enemyClan : nullptr;
}

WarSide* QorGuildWarData::sideToChange(std::int64_t role) { return const_cast<WarSide*>(sideOf(role)); }

const p_war_member* QorGuildWarData::GetClanMemberInfo(std::int64_t role) const {
    const WarSide* side = sideOf(role);
    return side ? side->GetMemberInfo(role) : nullptr;
}

// The list and both sides go together: with the list kept, AddEventInfo would drop the same
// attacks as known; with the sides kept, they would count twice.
void QorGuildWarData::ClearEventInfo() {
    events_.clear();
    myClan.ClearEventInfo();
    enemyClan.ClearEventInfo();
}

void QorGuildWarData::AddEventInfo(const p_war_event& event) {
    // An attack that arrives again, by id, must stop here, or its stars and damage would be added
    // to the tallies twice.
    if (std::ranges::find(events_, event.id, &p_war_event::id) != events_.end()) return;
    events_.push_back(event);
    if (WarSide* attackers = sideToChange(event.attacker_id))
        attackers->addAttack(event);
    else
        routineLog("ERROR_10:攻击者ID不在战斗成员队列，出错");
    if (WarSide* defenders = sideToChange(event.defender_id))
        defenders->addDefence(event);
    else
        routineLog("ERROR_10:防御者ID不在战斗成员队列，出错");
}

std::span<const p_war_event> QorGuildWarData::GetAttackEvent(std::int64_t role) const {
    const WarSide* side = sideOf(role);
    return side ? side->GetAttackEvent(role) : std::span<const p_war_event>{};
}

std::span<const p_war_event> QorGuildWarData::GetDefenseEvent(std::int64_t role) const {
    const WarSide* side = sideOf(role);
    return side ? side->GetDefenseEvent(role) : std::span<const p_war_event>{};
}

// Stars don't count here: more damage wins, and on equal damage the attack that ended earlier.
const p_war_event* QorGuildWarData::GetDefenseEvent_BestAttack(std::int64_t role) const {
    const auto met = GetDefenseEvent(role);
    if (met.size() < 2) return met.empty() ? nullptr : &met[0];
    const p_war_event &first = met[0], &second = met[1];
    if (first.damage != second.damage) return first.damage > second.damage ? &first : &second;
    return first.end_time < second.end_time ? &first : &second;
}

int QorGuildWarData::attacksLeft(std::int64_t role) const {
    if (!sideOf(role)) return 0;
    // The size is cast to int because an unsigned subtraction would wrap around instead of going
    // below 0, where max can catch it.
    return std::max(0, g_DesignConfig.clan_war_attack_time - static_cast<int>(GetAttackEvent(role).size()));
}

WarReward QorGuildWarData::CalculateRewardNum(std::int64_t base) const {
    const p_war_member* member = GetClanMemberInfo(base);
    return member ? stockOfBase(member->fight_power) : WarReward{};
}

WarReward QorGuildWarData::CalculateExtraRewardNum(std::int64_t base) const {
    const p_war_member* member = GetClanMemberInfo(base);
    return member ? rewardForBase(member->fight_power) : WarReward{};
}

// An attack pays by the strength of its base, the same for 1 star as for 3, and a drawn war counts
// as unwon. One win over a base of fight_power 105 gives 9000 gold, 9000 water and 90 oil; after a
// lost war that is 2250, 2250 and 22, as the division drops the remainder.
WarReward QorGuildWarData::rewardOf(std::int64_t attacker) const {
    WarReward sum;
    for (const p_war_event& attack : GetAttackEvent(attacker)) {
        if (attack.star <= 0) continue;
        const WarReward won = CalculateExtraRewardNum(attack.defender_id);
        sum = {sum.gold + won.gold, sum.water + won.water, sum.oil + won.oil};
    }
    const int divisor = state_ == stateFinish && !isWon() ? 4 : 1;
    return {sum.gold / divisor, sum.water / divisor, sum.oil / divisor};
}

p_war_castle& QorGuildWarData::castleOf(std::int64_t owner) {
    return castles_.try_emplace(owner, p_war_castle{.role_id = owner}).first->second;
}

// Capacity and request text are replaced, but troops are added to those already held. A full list
// that comes again would double the units unless ClearDonateInfo runs first.
void QorGuildWarData::AddDonateInfo(const p_war_castle& castle) {
    p_war_castle& known = castleOf(castle.role_id);
    known.capacity = castle.capacity;
    known.request_msg = castle.request_msg;
    for (const p_donated_troop& troop : castle.castle_troops) addToWarCastle(known.castle_troops, troop);
}

void QorGuildWarData::UpdateDonateInfo(std::int64_t owner, const p_donated_troop& troop) {
    addToWarCastle(castleOf(owner).castle_troops, troop);
}

void QorGuildWarData::RequestDonateInfo(std::int64_t owner, std::string text) {
    castleOf(owner).request_msg = std::move(text);
}

void QorGuildWarData::KickOutDonateInfo(std::int64_t owner, int type, int level) {
    // The check keeps castleOf from making an empty castle, which roomInWarCastle would then
    // measure by its capacity instead of treating it as unknown.
    if (castles_.contains(owner)) kickFromWarCastle(castleOf(owner).castle_troops, type, level);
}

const p_war_castle* QorGuildWarData::GetMyClanDonateInfo(std::int64_t owner) const {
    const auto found = castles_.find(owner);
    return found == castles_.end() ? nullptr : &found->second;
}

int QorGuildWarData::GetMyClanDonateNumber(std::int64_t donor, std::int64_t receiver) const {
    const p_war_castle* castle = GetMyClanDonateInfo(receiver);
    return castle ? unitsGivenBy(castle->castle_troops, donor) : 0;
}

// Levels are summed: 2 units of the type at level 1 and 3 at level 2 from this donor are two
// records and give 5.
int QorGuildWarData::GetMyClanDonateNumberByTypeID(std::int64_t donor, std::int64_t receiver, int type) const {
    int units = 0;
    if (const p_war_castle* castle = GetMyClanDonateInfo(receiver))
        for (const p_donated_troop& troop : castle->castle_troops)
            if (troop.donate_role_id == donor && troop.type == type) units += troop.num;
    return units;
}

void QorClanWarDataManager::AddClanWarData(QorGuildWarData record) {
    if (const std::int64_t id = record.GetClanWarID()) wars_[id] = std::move(record);
}

const QorGuildWarData* QorClanWarDataManager::GetClanWarData(std::int64_t battleId) const {
    const auto found = wars_.find(battleId);
    return found == wars_.end() ? nullptr : &found->second;
}

// as_const picks the const overload; without it this method would call itself without end.
QorGuildWarData* QorClanWarDataManager::GetClanWarData(std::int64_t battleId) {
    return const_cast<QorGuildWarData*>(std::as_const(*this).GetClanWarData(battleId));
}

void QorClanWarLog::AddClanWarLog(const p_war_log& entry) {
    const auto listed = std::ranges::find(entries_, entry.battle_id, &p_war_log::battle_id);
    if (listed != entries_.end()) {
        *listed = entry;
        return;
    }
    entries_.push_back(entry);
    std::ranges::sort(entries_, std::ranges::greater{}, &p_war_log::start_time);
}

p_war_log logEntryOf(const QorGuildWarData& war) {
    const p_clan_brief &mine = war.myClan.info, &enemy = war.enemyClan.info;
    return {.battle_id = war.GetClanWarID(),
            .start_time = war.GetTimestampMatched(),
            .clan_id = mine.clan_id,
            .clan_name = mine.clan_name,
            .clan_flag = mine.clan_flag,
            .enemy_clan_id = enemy.clan_id,
            .ememy_clan_name = enemy.clan_name,
            .enemy_clan_flag = enemy.clan_flag,
            .star = war.myClan.GetSumStarNum(),
            .enemy_star = war.enemyClan.GetSumStarNum(),
            .can_replay = true,
            .join_num = war.myClan.GetMemberNum()};
}
