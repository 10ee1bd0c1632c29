#include "guild/rank_lists.h"

#include <algorithm>
#include <vector>

#include "net/handlers.h"
#include "net/requests.h"
#include "player/card/arena_rules.h"
#include "player/player.h"

namespace {

constexpr std::array<std::string_view, 5> names{"type_rank_clan_trophy", "type_rank_role_trophy",
                                                "type_rank_role_level", "type_rank_role_gem", "type_rank_role_fp"};

// What the rankings tell of the player himself.
std::array<std::int64_t, 5> ownFigures(const Player& player) {
    return {player.trophy, player.lev, player.gem, fightPowerOf(player),
            player.clanData ? player.clanData->clan_id : 0};
}

// The first page begins the list anew: whoever has risen to it would stand there twice.
void dropOutdated(vynRankListData& list, const Player& player) {
    const auto isOutdated = [&](int page) {
        const int firstRank = (page - 1) * NUM_OF_PAGE + 1;
        return list.page == 1 || page == list.page || page > list.max_page || list.isExpire(firstRank, player);
    };
    std::erase_if(list.tblRankItem, [&](const auto& item) { return isOutdated(list.pageOf(item.first)); });
    std::erase_if(list.timeStamp, [&](const auto& page) { return isOutdated(page.first); });
}

template <class Entry>
void addRankDataToList(vynRankListData& list, const std::vector<Entry>& entries) {
    for (const Entry& entry : entries) list.tblRankItem.insert_or_assign(entry.rank, entry);
}

void AddRankData(vynRankListData& list, const s2c_rank_list& reply, EnumRankType kind, const Player& player) {
    list.reward_time = reply.reward_time;
    list.page = reply.page;
    list.max_page = reply.max_page;
    dropOutdated(list, player);
    list.timeStamp[reply.page] = player.clock.steady();
    list.own = ownFigures(player);
    list.is_rank_list = reply.is_rank_list;
    list.my_rank = reply.my_rank;
    switch (kind) {
        case typeClanTrophy: return addRankDataToList(list, reply.clan_rank);
        case typeRoleTrophy: return addRankDataToList(list, reply.role_rank);
        case typeRoleLevel: return addRankDataToList(list, reply.level_rank);
        case typeRoleGem: return addRankDataToList(list, reply.gem_rank);
        case typeRoleFp: return addRankDataToList(list, reply.fp_rank);
    }
}

// A reply without a page isn't stored: it holds the player's own entry, wherever he stands, which would leave a gap in
// the list.
void receive_rank_list(Player& player, const s2c_rank_list& reply) {
    if (const auto kind = rankTypeNamed(reply.rank_type); kind && reply.page > 0)
        AddRankData(player.of<QorGuildRankListManager>().lists[*kind], reply, *kind, player);
    player.events(RanklistUpdateEvent{reply.rank_type});
}

}  // namespace

std::string_view nameOf(EnumRankType kind) { return names.at(kind - typeClanTrophy); }

std::optional<EnumRankType> rankTypeNamed(std::string_view name) {
    const auto found = std::ranges::find(names, name);
    if (found == names.end()) return std::nullopt;
    return static_cast<EnumRankType>(typeClanTrophy + (found - names.begin()));
}

int vynRankListData::pageOf(int rank) { return (std::max(rank, 1) - 1) / NUM_OF_PAGE + 1; }

const RankEntry* vynRankListData::getRankData(int rank) const {
    const auto found = tblRankItem.find(rank);
    return found == tblRankItem.end() ? nullptr : &found->second;
}

bool vynRankListData::isExpire(int rank, const Player& player) const {
    const auto arrived = timeStamp.find(pageOf(rank));
    return arrived != timeStamp.end() &&
           (player.clock.steady() - arrived->second > largestAge || own != ownFigures(player));
}

const vynRankListData* GetRankList(const Player& player, EnumRankType kind) {
    const auto& lists = player.of<QorGuildRankListManager>().lists;
    const auto found = lists.find(kind);
    return found == lists.end() ? nullptr : &found->second;
}

void request_rank_list(Player& player, EnumRankType kind, int page) {
    player.requests.request(c2s_rank_list{std::string(nameOf(kind)), page});
}

void registerRankHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_rank_list>([&](const auto& reply) { receive_rank_list(player, reply); });
}
