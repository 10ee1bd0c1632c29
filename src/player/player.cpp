/*
 * Applies news about the clan castle's troops, the clan and the guarding heroes to the account's
 * plain data, then tells the listeners by topic or event. Troops are kept under levelRow(type,
 * level), so donated and spent ones meet in the same entry. Heroes are stored by hall, and joined
 * with the buildings only when asked for.
 */
#include "player/player.h"

#include <algorithm>

#include "common/constants_rules.h"
#include "common/level_row.h"

void resetRequestCDTime(Player& player) {
    player.requestCDTime = jq_request_cd;
    changed(player, Topic::Clan);
}

void recv_donate_soldier(Player& player, int type, int level, int count) {
    // The old number is read before the entry is overwritten, so equal troops add up: 3 held and 2
    // donated make 5.
    p_troop_info& troop = player.clanTroopList[levelRow(type, level)];
    troop = {type, troop.num + count, level};
    changed(player, Topic::ClanTroops);
    const BuildRecord* castle = player.buildModel.firstOf(CLAN_CASTLE);
    if (castle) player.events(SoldiersArrive{type, count, level, 0, castle->serverId});
}

void costClanTroop(Player& player, const std::vector<p_troop_info>& troops) {
    for (const auto& troop : troops) {
        const auto held = player.clanTroopList.find(levelRow(troop.type, troop.level));
        if (held == player.clanTroopList.end()) continue;
        held->second.num -= troop.num;
        // A used-up entry goes, so the list never keeps a troop with 0 or fewer left after a cost.
        if (held->second.num <= 0) player.clanTroopList.erase(held);
    }
    changed(player, Topic::Clan, Topic::ClanTroops);
}

void recv_camp_changed(Player& player, std::optional<p_clan_brief> clan) {
    player.clanData = std::move(clan);
    changed(player, Topic::Clan);
}

void setDefendHero(Player& player, int hallServerId, std::int64_t heroId) {
    // The [] below would create an entry, so clearing a hall that has none must end here.
    if (!player.defendHero.contains(hallServerId) && !heroId) return;
    if (std::exchange(player.defendHero[hallServerId], heroId) != heroId)
        player.events(GuardHeroChanged{hallServerId, heroId});
}

std::map<int, std::int64_t> getHeroBuildIdAndHero(const Player& player) {
    std::map<int, std::int64_t> halls;
    for (const auto& [id, record] : player.buildModel.buildList) {
        if (record.bId != HERO_HALL || record.lev < 1) continue;
        const auto hero = player.defendHero.find(id);
        halls[id] = hero == player.defendHero.end() ? 0 : hero->second;
    }
    return halls;
}

// One point a level, and two for each level above 60: level 60 gives 85, level 70 gives 25 + 70 +
// 10 = 105.
int GetLeadership(int playerLevel) { return 25 + playerLevel + std::max(playerLevel - 60, 0); }
