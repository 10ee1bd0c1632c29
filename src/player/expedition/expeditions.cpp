/*
 * Connects a player's expedition record with the server. Requests go out through player.requests,
 * and the handlers registered here write the replies into DungeonMgr and raise Topic::Expeditions
 * so that listeners can refresh. Fights and sweeps are booked locally by the shared state
 * functions first, after which the server is asked for its own record, which then overwrites the
 * local figures.
 */
#include "player/expedition/expeditions.h"

#include <algorithm>

#include "common/constants_rules.h"
#include "hero/hero_config.h"
#include "hero/hero_store.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "player/reward/vip.h"

namespace {

// Holds the heroes of the latest sweep request until the next one replaces them.
struct SweepingHeroes {
    std::vector<TrustHeroInfo> heroExpList;
};

void recordTrustHeroInfo(Player& player) {
    auto& heroes = player.of<SweepingHeroes>().heroExpList;
    heroes.clear();
    // Buildings whose hero can't be found are left out, so the list may be shorter than the
    // garrison.
    for (const auto& [hall, id] : getHeroBuildIdAndHero(player))
        if (const Hero* hero = GetHeroData(player, id))
            heroes.push_back({id, hero->type_id, GetUpgradeExperience(hero->level, hero->color), hero->exp});
}

// Energy has changed on the server a little earlier, and no point comes back while it is full. So the two may differ,
// and the client asks for the server's figure.
void energyChanged(Player& player) {
    changed(player, Topic::Expeditions);
    RequireDungeonInfo(player);
}

void replaceUnlessEmpty(std::map<int, int>& byExpedition, const std::vector<p_dungeon_count>& records) {
    // An empty list leaves the known entries as they are. Any other replaces them all, so
    // expeditions missing from it are forgotten.
    if (!records.empty()) byExpedition.clear();
    for (const p_dungeon_count& record : records) byExpedition[record.dungeon_id] = record.passed_count;
}

void recvDungeonInfo(Player& player, const s2c_dungeon_info& info) {
    DungeonMgr& state = player.of<DungeonMgr>();
    state.curEnergy = info.energy;
    state.usedFreeTrustCount = info.vip_free;
    // Zero stands for no time, and is turned into the value at which recoverEnergy starts its
    // clock anew.
    state.recoverTime = info.energy_time ? info.energy_time : INVALID_RECOVER_TIME;
    replaceUnlessEmpty(state.dungeonCountList, info.list);
    replaceUnlessEmpty(state.passedDungeonList, info.dungeon_star);
    // Unlike the two maps above, this list is taken over even when it is empty.
    state.sectionList = info.dungeon_section_received;
    changed(player, Topic::Expeditions);
}

void recvDungeonTrust(Player& player, const s2c_dungeon_trust& reply) {
    // Booking takes the run count from the reply, not from the request, and ends by asking for the
    // server's record.
    EnterDungeonSucceed(player, reply.result.dungeon_id, reply.count, RunKind::Swept);
}

void recvDungeonShopEnergy(Player& player, const s2c_dungeon_shop_energy& reply) {
    player.of<DungeonMgr>().curEnergy = reply.energy;
    ++player.buyEnergyCount;
    changed(player, Topic::Expeditions);
}

void recvDungeonSectionAward(Player& player, const s2c_dungeon_section_reward& reply) {
    // A chapter already on the list is ignored, so a repeated reply neither enters it twice nor
    // raises ChestTaken again.
    if (!reply.section || expeditions(player).isSectionAwardTaken(reply.section)) return;
    player.of<DungeonMgr>().sectionList.push_back(reply.section);
    changed(player, Topic::Expeditions);
    player.events(ChestTaken{reply.section});
}

void recvResetDungeonCount(Player& player) {
    startExpeditionDay(player.of<DungeonMgr>());
    // The number of purchases lives in the player, not in DungeonMgr, so startExpeditionDay can't
    // reset it.
    player.buyEnergyCount = 0;
    changed(player, Topic::Expeditions);
}

}  // namespace

ExpeditionRules expeditions(const Player& player) {
    // The rules hold references to the player's record and village, so they must not outlive him.
    // The VIP level is copied and would go stale.
    return {player.of<DungeonMgr>(), player, player.of<Vip>().vipLevel};
}

int newsOfExpeditions(const Player& player) {
    const ExpeditionRules rules = expeditions(player);
    // Whole fights only: if a fight took at least 6 energy, 32 would count as 5. Negative energy
    // counts as none, so it can't eat into the elite entries.
    return std::max(rules.state.curEnergy, 0) / jq_min_energy_value + rules.getEliteExpeditionRemainCount();
}

void addCurEnergy(Player& player, int amount) {
    player.of<DungeonMgr>().curEnergy += amount;
    energyChanged(player);
}

void addEnterExpedition(Player& player, int id, int stars) {
    // The DungeonMgr argument selects the shared function of the same name, so this doesn't call
    // itself.
    addEnterExpedition(player.of<DungeonMgr>(), id, stars);
    energyChanged(player);
}

void EnterDungeonSucceed(Player& player, int id, int times, RunKind kind) {
    EnterDungeonSucceed(player.of<DungeonMgr>(), player.of<Vip>().vipLevel, id, times, kind);
    energyChanged(player);
}

void expeditionTick(Player& player) {
    if (recoverEnergy(player.of<DungeonMgr>(), player.of<Vip>().vipLevel, player.serverTick))
        changed(player, Topic::Expeditions);
}

void RequireDungeonInfo(Player& player) { player.requests.request(c2s_dungeon_info{}); }

void RequireDungeonTrust(Player& player, int id, int count, TrustType type,
                         std::function<void(const s2c_dungeon_trust&)> swept) {
    // Has to happen before the request, since the reply's gains may already have changed level and
    // experience when the result is shown.
    recordTrustHeroInfo(player);
    player.requests.request(c2s_dungeon_trust{.dungeon_id = id, .count = count, .trust_type = type})
        .then(player.life, [&player, swept = std::move(swept)](s2c_dungeon_trust reply) {
            // The gains are handed to takeIn before the callback runs, so swept comes after that
            // step.
            takeIn(roomWhenAsked(player), reply.result.money, reply.result.item);
            swept(reply);
        });
}

void RequireDungeonShopEnergy(Player& player, std::function<void()> bought) {
    player.requests.request(c2s_dungeon_shop_energy{}).accepted(player.life, std::move(bought));
}

const TrustHeroInfo* getTrustHeroInfo(const Player& player, std::int64_t hero) {
    const auto& heroes = player.of<SweepingHeroes>().heroExpList;
    const auto found = std::ranges::find(heroes, hero, &TrustHeroInfo::id);
    // The pointer leads into the recorded list and is valid until the next sweep request clears
    // it. Null means that the hero wasn't recorded.
    return found == heroes.end() ? nullptr : &*found;
}

void registerExpeditionHandlers(Handlers& handlers, Player& player) {
    // recvPlayerInfo runs these once the login data is in place. They and the handlers below hold
    // the player by reference, so he must live as long as they can be called.
    player.atLogin.push_back([&] { RequireDungeonInfo(player); });
    handlers.on<s2c_dungeon_info>([&](const auto& info) { recvDungeonInfo(player, info); });
    handlers.on<s2c_dungeon_trust>([&](const auto& reply) { recvDungeonTrust(player, reply); });
    handlers.on<s2c_dungeon_shop_energy>([&](const auto& reply) { recvDungeonShopEnergy(player, reply); });
    handlers.on<s2c_dungeon_section_reward>([&](const auto& reply) { recvDungeonSectionAward(player, reply); });
    handlers.on<s2c_dungeon_section_reward_view>([](const auto&) {});  // the chest window hears it itself
    handlers.on<s2c_dungeon_count_reset>([&](const auto&) { recvResetDungeonCount(player); });
}
