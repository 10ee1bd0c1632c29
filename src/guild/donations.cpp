#include "guild/donations.h"

#include <algorithm>
#include <utility>

#include "config/design_config.h"
#include "core/log.h"
#include "guild/clan_records.h"
#include "guild/clan_rules.h"
#include "guild/war/war_messages.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/army/army_camps.h"
#include "player/overwrites.h"
#include "player/player.h"

namespace {

// The end of the waiting time as each unanswered request for troops has found it. A refusal puts it back.
struct FreeToRequest {
    Overwrites<int, std::int64_t> at;  // by castle
};

PlayerDonateData& entryOf(Player& player, std::int64_t roleId) {
    return player.of<GuildDonateData>().playerDonateData[roleId];
}

void setDonateRequest(PlayerDonateData& entry, const s2c_clan_request_troops& request) {
    entry.armyRequest = request.require_num;
    entry.armyCurrent = request.recv_num;
}

// Ignores troops that can't exist, and then returns false.
bool addDonateData(Player& player, std::int64_t receiver, const p_donated_troop& troop) {
    constexpr int mostAtOnce = 1000;
    const int housing = housingOfTroop(troop.type, troop.level);
    if (!housing || troop.num < 1 || troop.num > mostAtOnce) {
        devLog("A donation of {} troops of type {}, level {} is skipped.", troop.num, troop.type, troop.level);
        return false;
    }
    PlayerDonateData& entry = entryOf(player, receiver);
    entry.inArmy.addArmy(troop.type, troop.num, troop.level);
    if (troop.donate_role_id == player.pId) entry.myArmy.addArmy(troop.type, troop.num, troop.level);
    entry.armyCurrent += housing * troop.num;
    return true;
}

void receive_guild_request_troops(Player& player, const s2c_clan_request_troops& request) {
    PlayerDonateData& entry = entryOf(player, request.role_id);
    setDonateRequest(entry, request);
    entry.myArmy = {};
    player.events(TroopsRequested{request});
    changed(player, Topic::Chat);
}

void receive_clan_update_donate(Player& player, const s2c_clan_update_donate& donation) {
    const p_donated_troop& troop = donation.troop;
    if (!addDonateData(player, donation.role_id, troop)) return;
    CountDonation(player, troop.donate_role_id, donation.role_id, housingOfTroop(troop.type, troop.level) * troop.num);
    if (troop.donate_role_id == player.pId) removeSoldier(player, troop.type, troop.num, true);
    if (donation.role_id == player.pId) {
        recv_donate_soldier(player, troop.type, troop.level, troop.num);
        changed(player, Topic::Clan);
    }
    player.events(TroopsDonated{donation.role_id, troop, getPlayerDonateInfo(player, donation.role_id).room() <= 0});
    changed(player, Topic::Chat);
}

}  // namespace

void ArmyList::addArmy(int type, int number, int level) {
    armylist[type][level] += number;
    count += number * housingOfTroop(type, level);
    rawcount += number;
}

int ArmyList::getArmyCount(int type) const {
    int units = 0;
    if (const auto levels = armylist.find(type); levels != armylist.end())
        for (const auto& [level, number] : levels->second) units += number;
    return units;
}

const PlayerDonateData& getPlayerDonateInfo(const Player& player, std::int64_t roleId) {
    static const PlayerDonateData nothing;
    const auto& entries = player.of<GuildDonateData>().playerDonateData;
    const auto found = entries.find(roleId);
    return found == entries.end() ? nothing : found->second;
}

void resetDonations(Player& player, const std::vector<s2c_clan_request_troops>& open) {
    player.of<GuildDonateData>() = {};
    for (const s2c_clan_request_troops& request : open) {
        for (const p_donated_troop& troop : request.troop_lst) addDonateData(player, request.role_id, troop);
        setDonateRequest(entryOf(player, request.role_id), request);
    }
    changed(player, Topic::Chat);
}

NoDonation whyNoDonation(const Player& player, std::int64_t roleId, int troopType) {
    const PlayerDonateData& request = getPlayerDonateInfo(player, roleId);
    if (request.room() <= 0) return NoDonation::RequestFilled;
    if (request.myArmy.rawcount >= g_DesignConfig.reinforce_limit) return NoDonation::LimitReached;
    if (!numOf(player.armyCampMgr.troopList, troopType)) return NoDonation::NoneInCamp;
    return housingOf(player, troopType) > request.room() ? NoDonation::TooLarge : NoDonation::None;
}

void donateTroop(Player& player, std::int64_t roleId, int troopType) {
    const int level = getTechnologyLevelByType(player.labMgr, troopType);
    player.requests.request(c2s_clan_donate_troops{HOME_CASTLE, roleId, {player.pId, troopType, 1, level}});
}

void requestTroops(Player& player, std::string text, bool skipsCooldown) {
    const auto before = player.of<FreeToRequest>().at.note(HOME_CASTLE, player.serverTick + player.requestCDTime);
    resetRequestCDTime(player);
    player.requests.request(c2s_clan_request_troops{HOME_CASTLE, std::move(text), skipsCooldown})
        .undo([before](Player& later) {
            const auto freeAt = before->takeBack();
            if (!freeAt) return;
            later.requestCDTime = static_cast<int>(std::max<std::int64_t>(*freeAt - later.serverTick, 0));
            changed(later, Topic::Clan);
        });
}

void registerDonationHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_clan_request_troops>([&](const auto& request) { receive_guild_request_troops(player, request); });
    handlers.on<s2c_clan_update_donate>([&](const auto& donation) {
        if (donation.op_type == WAR_CASTLE) return receive_clan_war_update_donate(player, donation);
        receive_clan_update_donate(player, donation);
    });
}
