#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "guild/war/war_rules.h"
#include "guild/war/war_side.h"

// One war, as one of its two clans sees it. Only the handlers in war_messages.cpp change it.
class QorGuildWarData {
public:
    explicit QorGuildWarData(std::int64_t battleId = 0) : battleId_(battleId) {}

    WarSide myClan, enemyClan;

    std::int64_t GetClanWarID() const { return battleId_; }
    void SetClanWarState(int state);  // a number that is no state is ignored
    TblClanWarState GetClanWarState() const { return state_; }
    void SetTimestampMatched(std::int64_t seconds) { matchedTimestamp_ = seconds; }
    std::int64_t GetTimestampMatched() const { return matchedTimestamp_; }

    void setRosters(const std::vector<p_war_member>& mine, const std::vector<p_war_member>& enemies);
    const WarSide* sideOf(std::int64_t role) const;  // null: on neither roster
    bool IsMyClanMember(std::int64_t role) const { return myClan.IsMember(role); }
    const p_war_member* GetClanMemberInfo(std::int64_t role) const;  // of either side

    // Finished attacks. One that comes before the rosters is listed, but counts for nobody.
    void ClearEventInfo();
    void AddEventInfo(const p_war_event& event);
    const std::vector<p_war_event>& GetEventInfoList() const { return events_; }
    std::span<const p_war_event> GetAttackEvent(std::int64_t role) const;
    std::span<const p_war_event> GetDefenseEvent(std::int64_t role) const;
    const p_war_event* GetDefenseEvent_BestAttack(std::int64_t role) const;  // the more destructive of the first two
    int attacksLeft(std::int64_t role) const;                                // 0 for one who doesn't take part

    WarReward CalculateRewardNum(std::int64_t base) const;       // what a scout sees in `base`
    WarReward CalculateExtraRewardNum(std::int64_t base) const;  // for an attack that wins a star
    bool isWon() const { return myClan.GetSumStarNum() > enemyClan.GetSumStarNum(); }
    WarReward rewardOf(std::int64_t attacker) const;  // of all his attacks; a quarter once the war has ended unwon

    // War castles, by their owner. Each troop names its donor, so they also tell who gave what to whom.
    void ClearDonateInfo() { castles_.clear(); }
    void AddDonateInfo(const p_war_castle& castle);
    void UpdateDonateInfo(std::int64_t owner, const p_donated_troop& troop);
    void RequestDonateInfo(std::int64_t owner, std::string text);
    void KickOutDonateInfo(std::int64_t owner, int type, int level);
    const p_war_castle* GetMyClanDonateInfo(std::int64_t owner) const;
    int GetMyClanDonateNumber(std::int64_t donor, std::int64_t receiver) const;
    int GetMyClanDonateNumberByTypeID(std::int64_t donor, std::int64_t receiver, int type) const;

private:
    WarSide* sideToChange(std::int64_t role);
    p_war_castle& castleOf(std::int64_t owner);  // made if there is none

    std::int64_t battleId_ = 0;
    TblClanWarState state_ = stateSearch;
    std::int64_t matchedTimestamp_ = 0;
    std::vector<p_war_event> events_;
    std::map<std::int64_t, p_war_castle> castles_;
};

// Every war that the client has heard of: player.of<QorClanWarDataManager>(). Pointers to a record stay valid.
class QorClanWarDataManager {
public:
    void AddClanWarData(QorGuildWarData record);  // a record with the id 0 is ignored
    const QorGuildWarData* GetClanWarData(std::int64_t battleId) const;
    QorGuildWarData* GetClanWarData(std::int64_t battleId);

    void SetCurClanWarID(std::int64_t battleId) { curClanWarId_ = battleId; }
    std::int64_t GetCurClanWarID() const { return curClanWarId_; }  // 0: the clan has no war
    const QorGuildWarData* GetCurClanWarData() const { return GetClanWarData(curClanWarId_); }
    QorGuildWarData* GetCurClanWarData() { return GetClanWarData(curClanWarId_); }

    bool DEBUG_SWITCH_LOCAL_CLAN_WAR = false;  // the war of test_war.h stands in for the server's

private:
    std::map<std::int64_t, QorGuildWarData> wars_;
    std::int64_t curClanWarId_ = 0;
};

// The clan's past wars, the newest first: player.of<QorClanWarLog>().
class QorClanWarLog {
public:
    void AddClanWarLog(const p_war_log& entry);  // one for a war that is listed takes the place of the old entry
    const std::vector<p_war_log>& GetSortedClanWarLogList() const { return entries_; }
    void Clear() { entries_.clear(); }

private:
    std::vector<p_war_log> entries_;
};

p_war_log logEntryOf(const QorGuildWarData& war);
