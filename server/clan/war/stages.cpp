// A war's stages follow from the date alone, so a server that was stopped catches up.
#include <algorithm>
#include <ranges>

#include "player/building/storage_rules.h"
#include "server/clan/war/war.h"
#include "server/fight/recordings.h"
#include "server/social/mail.h"

namespace server {
namespace {

// An empty castle always takes the whole reward of one war. When more is in it, what doesn't fit comes by mail.
void putIntoTreasury(World& world, std::int64_t roleId, const WarReward& reward) {
    Account* account = reward == WarReward{} || isNeighbour(roleId) ? nullptr : world.accounts.change(roleId);
    const BuildRecord* found = account ? account->village.buildModel.firstOf(CLAN_CASTLE) : nullptr;
    if (!found || !found->configData()) return;
    BuildRecord& castle = *account->village.buildModel.find(found->serverId);
    std::vector<p_goods> rest;
    const auto add = [&](int resource, int amount, int holdingKind) {
        int& stock = castle.stock(resource);
        const int most = std::max({functionValue(*castle.configData(), holdingKind), amount, stock});
        const int kept = std::min(amount, most - stock);
        stock += kept;
        if (kept < amount) rest.push_back({resource, amount - kept});
    };
    add(GOLD, reward.gold, GoldHeld);
    add(WATER, reward.water, WaterHeld);
    add(OIL, reward.oil, OilHeld);
    world.push(roleId, s2c_clan_war_reward{castle.gold, castle.water, castle.oil});
    if (!rest.empty()) sendSystemMail(world, roleId, "联盟战奖励", "联盟城堡装不下了，剩下的奖励随信送到。", rest);
}

void dropUnlessListed(World& world, std::int64_t warId) {
    const War* war = world.records<War>().find(warId);
    const auto lists = [&](const WarParty& party) {
        const ClanWars* wars = world.records<ClanWars>().find(party.clan.clan_id);
        return wars && std::ranges::count(wars->past, warId) > 0;
    };
    if (!war || lists(war->first) || lists(war->second)) return;
    for (const p_war_event& event : war->events) releaseRecording(world, event.id);
    world.records<War>().erase(warId);
}

void writeIntoLog(World& world, std::int64_t clanId, std::int64_t warId) {
    std::vector<std::int64_t>& past = changeWarsOf(world, clanId).past;
    past.push_back(warId);
    if (past.size() <= keptWars) return;
    const std::int64_t oldest = past.front();
    past.erase(past.begin());
    dropUnlessListed(world, oldest);
}

void finishFor(World& world, const War& war, const WarParty& party) {
    const QorGuildWarData seen = seenBy(war, party.clan.clan_id);
    for (const p_war_member& member : party.roster)
        putIntoTreasury(world, member.role_id, seen.rewardOf(member.role_id));
    writeIntoLog(world, party.clan.clan_id, war.id);
    if (Clan* clan = world.records<Clan>().change(party.clan.clan_id)) {
        if (seen.isWon()) ++clan->warWins;
        clan->battleId = clan->battleStartTime = 0;
    }
}

void enter(World& world, std::int64_t warId, TblClanWarState state) {
    War& war = *world.records<War>().change(warId);
    war.state = state;
    for (const WarParty* party : {&war.first, &war.second}) {
        if (state == stateFinish) finishFor(world, war, *party);
        tellWarState(world, party->clan.clan_id);
    }
}

void advance(World& world, std::int64_t warId) {
    const War& war = *world.records<War>().find(warId);
    const std::int64_t matched = war.matchedAt;
    if (world.now() < battleDayStart(matched)) return;
    if (war.state == statePrepare) enter(world, warId, stateFighting);
    letNeighboursAttack(world, warId);
    if (world.now() < reckoningEnd(matched)) return;
    breakOffAttacks(world, warId);
    enter(world, warId, stateFinish);
}

void forgetDissolvedClan(World& world, const ClanWars wars) {
    world.records<ClanWars>().erase(wars.id);
    for (const std::int64_t id : wars.past) dropUnlessListed(world, id);
}

void advanceClan(World& world, std::int64_t clanId) {
    const ClanWars& wars = *world.records<ClanWars>().find(clanId);
    if (isAtWar(world, clanId)) return advance(world, wars.current);
    if (!world.records<Clan>().find(clanId)) {
        forgetDissolvedClan(world, wars);
    } else if (wars.searchingSince && world.now() - *wars.searchingSince >= secondsOfWarSearch) {
        endWarSearch(world, clanId);
    }
}

void advanceAll(World& world, Span) {
    std::vector<std::int64_t> clans;
    for (const ClanWars* wars : world.records<ClanWars>().all()) clans.push_back(wars->id);
    for (const std::int64_t id : clans) world.work([&] { advanceClan(world, id); });
}

// A clan's list of wars is saved apart from the wars. When either was damaged, this brings both in step again.
void findLostWars(World& world) {
    for (const Clan* clan : world.records<Clan>().all()) {
        if (!world.records<ClanWars>().find(clan->id))
            for (const War* war : world.records<War>().all()) {
                if (!war->isOf(clan->id)) continue;
                ClanWars& wars = changeWarsOf(world, clan->id);
                wars.current = war->id;
                if (war->state == stateFinish) wars.past.push_back(war->id);
            }
        if (clan->battleId && !isAtWar(world, clan->id)) {
            Clan& idle = *world.records<Clan>().change(clan->id);
            idle.battleId = idle.battleStartTime = 0;
        }
    }
}

// No message tells clients that a war's dates have moved, so they are sent the whole war anew.
void retell(World& world, const War& war, std::int64_t clanId) {
    Clan* clan = world.records<Clan>().change(clanId);
    if (!clan) return;
    clan->battleStartTime = war.matchedAt;
    for (const std::int64_t id : std::views::keys(clan->members))
        if (Session* member = world.online(id)) {
            member->push(warInfoOf(world, *clan, id));
            tellWarMap(*member, war, clanId);
        }
}

void dateBackToNextStage(World& world, std::int64_t warId) {
    War& war = *world.records<War>().change(warId);
    const std::int64_t next = war.state == statePrepare ? battleDayStart(war.matchedAt) : reckoningEnd(war.matchedAt);
    const std::int64_t seconds = std::max<std::int64_t>(next - world.now(), 0);
    war.matchedAt -= seconds;
    for (p_war_event& event : war.events) {
        event.end_time -= seconds;
        if (Recording* recording = world.records<Recording>().change(event.id)) recording->time = event.end_time;
    }
    retell(world, war, war.first.clan.clan_id);
    retell(world, war, war.second.clan.clan_id);
    advance(world, warId);
}

bool skipToNextStage(Session& session, const std::vector<int>& numbers) {
    World& world = session.world;
    const Clan* clan = clanOf(world, *session.account);
    if (!clan || !numbers.empty()) return false;
    if (warStateOf(world, *clan).state == stateSearch)
        endWarSearch(world, clan->id);
    else if (isAtWar(world, clan->id))
        dateBackToNextStage(world, currentWarOf(world, clan->id)->id);
    else
        return false;
    return true;
}

}  // namespace

void serveWarStages(Desk& desk) {
    desk.atStart(findLostWars);
    desk.asWorldTimePasses(advanceAll);
    desk.onCommand("war", skipToNextStage);
}

}  // namespace server
