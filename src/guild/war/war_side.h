#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <vector>

#include "messages/clan.h"

// The better of two attacks, for the attacker or for the defender. On a full tie it is `b`.
const p_war_event& ruleBestAttack(const p_war_event& a, const p_war_event& b);
const p_war_event& ruleBestDefense(const p_war_event& a, const p_war_event& b);

using WarEventsByRole = std::map<std::int64_t, std::vector<p_war_event>>;

// The best defence against the stronger half of these attacks; null without any.
const p_war_event* filterBestDefense(const WarEventsByRole& defences);

// One of the two clans of a war: who takes part, the attacks that they made and those that they met.
// Pointers and spans hold until the next change.
class WarSide {
public:
    p_clan_brief info;

    void ClearMember();
    void AddMember(const p_war_member& member);
    int GetMemberNum() const { return memberNum_; }
    const std::map<std::int64_t, p_war_member>& GetMemberList() const { return members_; }
    const std::map<int, std::int64_t>& GetMemberSorted() const { return sortMapIdx_; }  // role ids by place on the map
    std::int64_t GetMemberIdByIndex(int idx) const;                                     // 0: nobody stands there
    const p_war_member* GetMemberInfo(std::int64_t role) const;
    bool IsMember(std::int64_t role) const { return members_.contains(role); }

    void ClearEventInfo();
    void addAttack(const p_war_event& event);
    void addDefence(const p_war_event& event);
    std::span<const p_war_event> GetAttackEvent(std::int64_t role) const;
    std::span<const p_war_event> GetDefenseEvent(std::int64_t role) const;
    const p_war_event* GetWarBestAttackEvent() const { return tally_.attacks ? &tally_.best : nullptr; }
    const p_war_event* GetWarBestDefenseEvent() const { return filterBestDefense(defences_); }

    // Of the side's attacks.
    int GetSumStarNum() const { return tally_.stars; }
    int GetStarNum(int stars) const;  // how many won exactly 1, 2 or 3 stars
    int GetAttackedNum() const { return tally_.attacks; }
    int GetWinNum() const { return tally_.wins; }
    double GetAvgStarNum() const { return perAttack(tally_.stars); }
    double GetAvgDestroy() const { return perAttack(tally_.destruction); }
    double GetAvgTimeDuration() const { return perAttack(tally_.seconds); }

private:
    struct Tally {
        int attacks = 0, wins = 0, stars = 0, destruction = 0, seconds = 0;
        std::map<int, int> attacksByStars;
        p_war_event best;
    };
    double perAttack(int sum) const { return tally_.attacks ? static_cast<double>(sum) / tally_.attacks : 0; }

    std::map<std::int64_t, p_war_member> members_;
    std::map<int, std::int64_t> sortMapIdx_;
    int memberNum_ = 0;
    WarEventsByRole attacks_, defences_;
    Tally tally_;
};
