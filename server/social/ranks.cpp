// The rankings of clans and players, sorted when they are asked for, and the clans' tournament of the month.
#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <map>

#include "common/calendar.h"
#include "guild/rank_lists.h"
#include "hero/hero_attributes.h"
#include "player/card/arena_rules.h"
#include "server/card/arena.h"
#include "server/clan/clan.h"
#include "server/reward/tallies.h"
#include "server/social/mail.h"

namespace server {
namespace {

// One past the last named kind, so that noteRanks can run through all of them as consecutive
// numbers.
constexpr int typeRoleArena = typeRoleFp + 1;  // only the earlier league window asks for it
constexpr std::string_view arenaName = "type_rank_role_pvplvl";
constexpr std::size_t heroesShown = 3;

// Where everybody stood when the day began: the arrows in the lists tell the difference.
struct MorningRanks {
    static constexpr const char* savedAs = "morningRanks";
    // There is a single record for the whole world; each morning's ranks are put under this same
    // id.
    static constexpr std::int64_t onlyId = 1;

    std::int64_t id = onlyId;
    std::map<int, std::map<std::int64_t, int>> ranks;  // by kind, then by clan or player

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("ranks", self.ranks);
    }
};

// Gives one number for each kind, the larger the better, so that rankingOf can sort every list in
// the same way.
std::int64_t scoreOf(const Account& account, int kind) {
    switch (kind) {
        case typeRoleTrophy: return account.trophy;
        // The level fills the upper half and the experience the lower, so experience only decides
        // between equal levels. Level 5 with 100 experience gives 5 * 4294967296 + 100 =
        // 21474836580, more than level 4 with any experience below 4294967296.
        case typeRoleLevel: return (std::int64_t{account.level} << 32) + account.exp;
        case typeRoleGem: return account.village.gem;
        case typeRoleFp: return fightPowerOf(account.village);
        default: return arenaLevelOf(account);
    }
}

// The ids of clans or players, the best first. Of equal ones the older leads.
std::vector<std::int64_t> rankingOf(World& world, int kind) {
    // Scores are stored negated, so one ascending sort puts the highest score first and, among
    // equals, the lowest id. Scores of 300 for id 7, 300 for id 4 and 500 for id 9 become (-500,
    // 9), (-300, 4), (-300, 7), so the order is 9, 4, 7.
    std::vector<std::pair<std::int64_t, std::int64_t>> scored;
    if (kind == typeClanTrophy)
        for (const Clan* clan : world.records<Clan>().all())
            scored.emplace_back(-infoOf(world, *clan).trophies, clan->id);
    else
        for (const Account* account : world.accounts.all()) scored.emplace_back(-scoreOf(*account, kind), account->id);
    std::ranges::sort(scored);
    std::vector<std::int64_t> ids;
    for (const auto& [score, id] : scored) ids.push_back(id);
    return ids;
}

// Positive when the place has improved: fifth in the morning and third now gives 5 - 3 = 2.
// Whoever wasn't ranked in the morning gets 0, the same as one who hasn't moved.
int placesWon(World& world, int kind, std::int64_t id, int rank) {
    const MorningRanks* morning = world.records<MorningRanks>().find(MorningRanks::onlyId);
    if (!morning || !morning->ranks.contains(kind)) return 0;
    const auto before = morning->ranks.at(kind).find(id);
    return before == morning->ranks.at(kind).end() ? 0 : before->second - rank;
}

std::vector<p_hero_icon> strongestHeroes(const Village& village) {
    // Sorted by falling power; a multimap because two heroes may be equally strong and both have
    // to stay.
    std::multimap<int, p_hero_icon, std::greater<>> byPower;
    for (const auto& [id, hero] : village.heroes)
        byPower.emplace(GetHeroFightPowerData(village.equips, hero), p_hero_icon{hero.type_id, hero.level});
    std::vector<p_hero_icon> icons;
    for (const auto& [power, icon] : byPower)
        if (icons.size() < heroesShown) icons.push_back(icon);
    return icons;
}

// Gem count, fight power and heroes are filled in only for the lists that rank by them, which also
// saves the work of sorting heroes for the others.
p_role_rank entryOf(const Account& account, int kind) {
    const p_clan_brief clan = account.clan.value_or(p_clan_brief{});
    p_role_rank entry{.role_id = account.id,
                      .level = account.level,
                      .name = account.name,
                      .clan_id = clan.clan_id,
                      .clan_name = clan.clan_name,
                      .clan_flag = clan.clan_flag,
                      .vip = account.vip_level,
                      .trophy = account.trophy,
                      .attack_won = counted(account, MissionType::Raid, 0),
                      .defence_won = counted(account, MissionType::Defence, 0),
                      .pvplvl = arenaLevelOf(account)};
    if (kind == typeRoleGem) entry.gem = account.village.gem;
    if (kind == typeRoleFp) {
        entry.fp = fightPowerOf(account.village);
        entry.hero_icons = strongestHeroes(account.village);
    }
    return entry;
}

p_clan_rank entryOf(World& world, const Clan& clan) {
    return {.clan_id = clan.id,
            .clan_name = clan.name,
            .clan_flag = clan.flag,
            .role_num = static_cast<int>(clan.members.size()),
            .trophy = infoOf(world, clan).trophies,
            .war_win = clan.warWins};
}

// The reply has a separate list for each kind, and only the one that was asked for gets entries.
// The default case is the arena, as in scoreOf.
std::vector<p_role_rank>& playersIn(s2c_rank_list& reply, int kind) {
    switch (kind) {
        case typeRoleTrophy: return reply.role_rank;
        case typeRoleLevel: return reply.level_rank;
        case typeRoleGem: return reply.gem_rank;
        case typeRoleFp: return reply.fp_rank;
        default: return reply.pvplvl_rank;
    }
}

void addEntry(World& world, s2c_rank_list& reply, int kind, std::int64_t id, int rank) {
    // Generic because clan and player entries are different types that share the two rank fields.
    const auto append = [&](auto& entries, auto entry) {
        entry.rank = rank;
        entry.rank_change = placesWon(world, kind, id, rank);
        entries.push_back(std::move(entry));
    };
    // Both lookups are followed without a check: the ids must come from a ranking made during the
    // same request.
    if (kind == typeClanTrophy)
        append(reply.clan_rank, entryOf(world, *world.records<Clan>().find(id)));
    else
        append(playersIn(reply, kind), entryOf(*world.accounts.find(id), kind));
}

// A request without a page gets the asker's own entry, and then the first page.
std::vector<int> ranksOn(int page, int listed, int ownRank) {
    // Ranks count from 1. Page 2 gives NUM_OF_PAGE + 1 up to 2 * NUM_OF_PAGE, cut off at the
    // number listed. Page 0 for an asker who is 57th gives 57 and then the first page; if he
    // stands on the first page himself, he appears twice.
    std::vector<int> ranks;
    if (page == 0 && ownRank > 0) ranks.push_back(ownRank);
    // Reckoned in 64 bits, since the page comes from the request and the product could overflow an
    // int. A negative page starts below rank 1 and so gives nothing.
    const std::int64_t last = std::int64_t{page == 0 ? 1 : page} * NUM_OF_PAGE;
    for (std::int64_t rank = last - NUM_OF_PAGE + 1; rank > 0 && rank <= std::min<std::int64_t>(last, listed); ++rank)
        ranks.push_back(static_cast<int>(rank));
    return ranks;
}

void sendPage(Session& session, const c2s_rank_list& request) {
    const auto named = rankTypeNamed(request.rank_type);
    // The arena's name isn't among those rankTypeNamed knows, so it is let through separately and
    // gets its kind on the next line.
    if (!named && request.rank_type != arenaName) return session.refuse(request, ERROR_NOT_FOUND);
    const int kind = named ? *named : typeRoleArena;
    const std::vector<std::int64_t> ids = rankingOf(session.world, kind);
    const int listed = static_cast<int>(ids.size());

    const Account& asker = *session.account;
    const std::int64_t ownClan = asker.clan ? asker.clan->clan_id : 0;
    const auto own = std::ranges::find(ids, kind == typeClanTrophy ? ownClan : asker.id);
    // The number of pages is rounded up, so a started page counts; an empty list has 0 pages. A
    // rank of 0 says that the asker, or his clan, isn't in the list.
    s2c_rank_list reply{.rank_type = request.rank_type,
                        .page = request.page,
                        .max_page = (listed + NUM_OF_PAGE - 1) / NUM_OF_PAGE,
                        .reward_time = startOfMonth(dateOf(session.now()), 1),
                        .my_rank = own == ids.end() ? 0 : static_cast<int>(own - ids.begin()) + 1,
                        .is_rank_list = own != ids.end()};
    for (const int rank : ranksOn(request.page, listed, reply.my_rank))
        addEntry(session.world, reply, kind, ids[rank - 1], rank);
    session.reply(reply);
}

void payTournament(World& world) {
    const std::vector<std::int64_t> clans = rankingOf(world, typeClanTrophy);
    // Stops at whichever ends first, the clans or the prizes, so a world with few clans is fine.
    for (std::size_t i = 0; i < std::min(clans.size(), tournamentGems.size()); ++i) {
        const Clan& clan = *world.records<Clan>().find(clans[i]);
        const std::string text = fmt::format("“{}”在联盟锦标赛中获得第{}名，这是每位成员的奖励。", clan.name, i + 1);
        // Every member gets the full prize of his clan's place; it isn't shared out among them.
        for (const auto& [id, member] : clan.members)
            sendSystemMail(world, id, "联盟锦标赛奖励", text, {{GEM, tournamentGems[i]}});
    }
}

void noteRanks(World& world) {
    MorningRanks morning;
    // Relies on the kinds being consecutive numbers, from the clans' list to the arena.
    for (int kind = typeClanTrophy; kind <= typeRoleArena; ++kind) {
        int rank = 0;
        for (const std::int64_t id : rankingOf(world, kind)) morning.ranks[kind][id] = ++rank;
    }
    world.records<MorningRanks>().put(std::move(morning));
}

}  // namespace

void serveRanks(Desk& desk) {
    desk.on<c2s_rank_list>(sendPage);
    // Only a world without a record takes note here. A restart in the middle of the day keeps the
    // morning's places, so the arrows don't fall back to zero.
    desk.atStart([](World& world) {
        if (!world.records<MorningRanks>().find(MorningRanks::onlyId)) noteRanks(world);
    });
    desk.whenWorldsDayBegins([](World& world, NewDay day) {
        // Prizes go by the standing at this moment, not by the places noted the morning before.
        if (day.newMonth) payTournament(world);
        noteRanks(world);
    });
}

}  // namespace server
