/*
 * Connects one Player with the net. First its Requests get the callbacks with which they pay,
 * refund, ask for patience and note the free room; then the subjects register for the server's
 * messages and add their login questions to atLogin. The callbacks hold the player by reference,
 * so it must live as long as they can be called.
 */
#include "common/text_ids.h"
#include "guild/clan_requests.h"
#include "guild/rank_lists.h"
#include "hero/equip_requests.h"
#include "hero/hero_requests.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/army/army_requests.h"
#include "player/attributes.h"
#include "player/building/building_requests.h"
#include "player/building/layouts.h"
#include "player/card/card_dungeons.h"
#include "player/expedition/expeditions.h"
#include "player/login_data.h"
#include "player/reward/activities.h"
#include "player/reward/arrivals.h"
#include "player/reward/lottery.h"
#include "player/reward/rewards.h"
#include "player/social/chat.h"
#include "player/social/conquest.h"
#include "player/social/friends.h"
#include "player/social/mail.h"

namespace {

// The sign decides the direction: a refused cost of 50 is paid out again, while an amount of -50,
// which was a gain, is taken away as a cost of 50.
void giveBack(Player& player, Cost cost) {
    if (cost.amount > 0)
        allocResourse(player, cost);
    else
        costResourse(player, {cost.type, -cost.amount});
    changed(player, Topic::Account);
}

}  // namespace

void registerPlayerHandlers(Handlers& handlers, Player& player) {
    // playerTick compares this pointer with its own player to tell the own account from a visited
    // one.
    player.requests.player = &player;
    player.requests.pay = [&](Cost cost) {
        costResourse(player, cost);
        changed(player, Topic::Account);
    };
    player.requests.giveBack = [&](Cost cost) { giveBack(player, cost); };
    player.requests.sayToWait = [&] { player.events(Notice{tipText::unanswered}); };
    // Keeps the room as it is before a request. Claimed achievements and gift codes are later
    // taken in against roomWhenAsked, not against the room at the time of the answer.
    player.requests.beforeAsking = [&] { roomWhenAsked(player) = roomForClaims(player) = roomIn(player); };

    handlers.on<s2c_cd_reset>([&](const auto& push) { recvPlayerTimer(player, push.cd); });
    registerAttributeHandlers(handlers, player);
    registerBuildingHandlers(handlers, player);
    registerArmyHandlers(handlers, player);
    registerLayoutHandlers(handlers, player);
    registerCardDungeonHandlers(handlers, player);
    registerLotteryHandlers(handlers, player);
    registerRankHandlers(handlers, player);
    registerChatHandlers(handlers, player);
    // These ask for their part of the account at the login, in this order.
    registerClanHandlers(handlers, player);
    registerHeroHandlers(handlers, player);
    registerEquipHandlers(handlers, player);
    registerActivityHandlers(handlers, player);
    registerConquestHandlers(handlers, player);
    registerFriendHandlers(handlers, player);
    player.atLogin.push_back([&] { player.requests.request(c2s_guide_info{}); });  // the game's manager hears it
    registerRewardHandlers(handlers, player);
    registerExpeditionHandlers(handlers, player);
    registerMailHandlers(handlers, player);
}
