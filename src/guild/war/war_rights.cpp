/*
 * Decides on the client whether the player may attack a base or give a troop to a war castle.
 * whyNoWarAttack takes its war and time as arguments and names the first obstacle it meets. The
 * donation checks look up the current war themselves, and without one there is no room in any
 * castle.
 */
#include "guild/war/war_rights.h"

#include "config/design_config.h"
#include "guild/war/war_messages.h"
#include "player/army/army.h"
#include "player/player.h"

NoWarAttack whyNoWarAttack(const QorGuildWarData& war, std::int64_t attacker, std::int64_t base, std::int64_t now) {
    if (war.GetClanWarState() != stateFighting || now >= battleDayEnd(war.GetTimestampMatched()))
        return NoWarAttack::NotBattleDay;
    // This has to come before attacksLeft, which gives 0 for someone on neither roster and would
    // turn NotOnRoster into NoneLeft.
    if (!war.IsMyClanMember(attacker)) return NoWarAttack::NotOnRoster;
    if (war.attacksLeft(attacker) == 0) return NoWarAttack::NoneLeft;
    const bool taken = std::ssize(war.GetDefenseEvent(base)) >= g_DesignConfig.clan_war_attack_time;
    return taken ? NoWarAttack::BaseTaken : NoWarAttack::None;
}

int housingIn(const Player& player, const p_war_castle& castle) {
    int housing = 0;
    for (const p_donated_troop& troop : castle.castle_troops) housing += troop.num * housingOf(player, troop.type);
    return housing;
}

int roomInWarCastle(const Player& player, std::int64_t owner) {
    constexpr int withoutRecord = 10;
    const QorGuildWarData* war = GetCurClanWarData(player);
    if (!war) return 0;
    const p_war_castle* castle = war->GetMyClanDonateInfo(owner);
    return castle ? castle->capacity - housingIn(player, *castle) : withoutRecord;
}

int unitsGivenInWar(const Player& player, std::int64_t receiver) {
    const QorGuildWarData* war = GetCurClanWarData(player);
    return war ? war->GetMyClanDonateNumber(player.pId, receiver) : 0;
}

// The test for housing > 0 matters because a troop with housing 0 would fit even into a full
// castle. With a reinforce_limit of 5, 4 units given still allow one more.
bool mayGiveWarTroop(const Player& player, std::int64_t receiver, int troopType) {
    const int housing = housingOf(player, troopType);
    return unitsGivenInWar(player, receiver) < g_DesignConfig.reinforce_limit &&
           numOf(player.armyCampMgr.troopList, troopType) > 0 && housing > 0 &&
           housing <= roomInWarCastle(player, receiver);
}
