// What anybody may know of clans: their records, and the search.
#include <algorithm>
#include <string>
#include <tuple>
#include <utility>

#include "core/text.h"
#include "server/clan/clan.h"

namespace server {
namespace {

void tellRecord(Session& session, const c2s_clan_basic_info& request) {
    const Clan* clan = session.world.records<Clan>().find(request.clan_id);
    if (!clan) return session.refuse(request, ERROR_NOT_FOUND);
    session.reply(recordOf(session.world, *clan));
}

bool isCalled(const p_clan_info& clan, std::string_view name) {
    return lowerCase(clan.clan_name).find(lowerCase(name)) != std::string::npos ||
           name == "#" + std::to_string(clan.clan_tag);
}

// Of the two rows before the real locations, the first finds every clan and the second those that have chosen none.
bool liesIn(const p_clan_info& clan, int location) {
    if (location >= firstRealLocation) return clan.clan_location == location;
    return location <= 1 || clan.clan_location < firstRealLocation;
}

bool meets(const p_clan_info& clan, const p_clan_condition& wanted) {
    return (wanted.war_freq <= warFrequencyNotSet || clan.war_freq == wanted.war_freq) &&
           liesIn(clan, wanted.location) && clan.member_num >= wanted.min_num && clan.member_num <= wanted.max_num &&
           clan.trophies >= wanted.trophies;
}

// Clans that would take the player come first, then the stronger ones.
void search(Session& session, const c2s_clan_search& request) {
    std::vector<std::pair<bool, p_clan_info>> found;
    for (const Clan* clan : session.world.records<Clan>().all()) {
        p_clan_info info = infoOf(session.world, *clan);
        const bool barred = whyNotAdmitted(*clan, *session.account).has_value();
        const auto& wanted = request.condition;
        if (wanted && (!meets(info, *wanted) || (wanted->join_limit && barred))) continue;
        if (isCalled(info, trimmed(request.name))) found.emplace_back(barred, std::move(info));
    }
    std::ranges::sort(
        found, {}, [](const auto& each) { return std::tuple(each.first, -each.second.trophies, each.second.clan_id); });
    found.resize(std::min(found.size(), mostClansFound));

    s2c_clan_search reply;
    for (auto& [barred, info] : found) reply.clan_lst.push_back(std::move(info));
    session.reply(reply);
}

// The arrows beside the members show how far they have risen since midnight.
void noteRanksAtMidnight(World& world, NewDay) {
    auto clans = world.records<Clan>();
    for (const Clan* listed : clans.all()) {
        Clan& clan = *clans.change(listed->id);
        for (const p_clan_member& member : membersOf(world, clan))
            clan.members.at(member.role_id).rankAtMidnight = member.clan_idx;
    }
}

}  // namespace

void serveClanSearch(Desk& desk) {
    desk.on<c2s_clan_basic_info>(tellRecord);
    desk.on<c2s_clan_search>(search);
    desk.whenWorldsDayBegins(noteRanksAtMidnight);
}

}  // namespace server
