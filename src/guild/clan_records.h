#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "guild/clan_rules.h"
#include "messages/clan.h"

class Player;

struct GuildInfo {
    std::int64_t ID = 0;
    std::string Name, Description;
    int Flag = 0;
    int Trophies = 0, WinTimes = 0, MemberNum = 0;
    int JoinType = ANYONE, JoinTrophies = 0;
    int WarFrequency = warFrequencyNotSet;
    int Location = 0;
    std::int64_t UniqueID = 0;  // the tag that players see
    std::int64_t BattleId = 0, BattleStartTime = 0;
};

// One clan with its members, as the server described it.
class QorGuildData {
public:
    QorGuildData() = default;
    explicit QorGuildData(const s2c_clan_basic_info& reply);

    GuildInfo info;

    void AddMemberInfo(const p_clan_member& member);
    void CountDonation(std::int64_t donor, std::int64_t receiver, int housing);
    const p_clan_member* FindMemberInfo(std::int64_t roleId) const;
    const std::map<int, p_clan_member>& GetSortedMemberList() const { return members_; }  // by rank in the clan

    // Known only of the own clan.
    struct WarInfo {
        int state = 0, join_num = 0;
    };
    void SetClanWarInfo(int state, int joinNum) { war_ = WarInfo{state, joinNum}; }
    const std::optional<WarInfo>& GetClanWarInfo() const { return war_; }

private:
    std::map<int, p_clan_member> members_;
    std::optional<WarInfo> war_;
};

// The clans that were looked at in the last two minutes, and the own one, which never grows too old.
struct QorGuildDataManager {
    static constexpr double largestAge = 120;  // seconds
    struct Cached {
        QorGuildData record;
        double storedAt = 0;
    };
    std::map<std::int64_t, Cached> cached;
    std::optional<QorGuildData> own;
};

bool AddGuildData(Player& player, QorGuildData record);  // false without an id; the own clan if it lists the player
void RemoveGuildData(Player& player, std::int64_t clanId);
void CountDonation(Player& player, std::int64_t donor, std::int64_t receiver, int housing);  // in the own clan
const QorGuildData* GetGuildData(const Player& player, std::int64_t clanId);
void ResignClan(Player& player);

// After a login, these answer null, false and NO_JOB until the own clan's record has arrived.
const QorGuildData* GetMyClanData(const Player& player);
QorGuildData* GetMyClanData(Player& player);
bool IsJoinGuild(const Player& player);
int jobIn(const Player& player, std::int64_t clanId);  // NO_JOB in any clan but the own

struct ClanRecordArrived {
    std::int64_t clanID = 0;
    bool own = false;
};
struct JoinedClan {  // or founded it; its record is still on its way
    std::int64_t clanID = 0;
};
struct LeftClan {
    bool kicked = false;
};
