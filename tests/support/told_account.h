/*
 * Flattens a player into a map from dotted names to printed values, so that two accounts can be
 * compared name by name. The constructor fills the map through the tell methods, which go down
 * through containers and structs to single values; differencesFrom then joins two such maps. What
 * only the device knows, or what a new login would change, is left out or evened out on a copy
 * before it is told.
 */
#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <ranges>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "devtools/test_war.h"
#include "guild/clan_records.h"
#include "guild/donations.h"
#include "guild/war/war_messages.h"
#include "player/building/layouts.h"
#include "player/card/arena.h"
#include "player/card/card_dungeons.h"
#include "player/expedition/expedition_state.h"
#include "player/player.h"
#include "player/reward/achievements.h"
#include "player/reward/activities.h"
#include "player/reward/daily_tasks.h"
#include "player/reward/lottery.h"
#include "player/reward/main_missions.h"
#include "player/reward/sign_in.h"
#include "player/reward/vip.h"
#include "player/reward/wheel.h"
#include "player/shields.h"
#include "player/social/conquest.h"
#include "player/social/friends.h"
#include "player/social/mail.h"
#include "support/fields.h"

// All that a client holds about its account, in words: "buildModel.buildList.12.lev" is "3".
class ToldAccount {
public:
    // Keeps only text, so it shows the player as he was at this moment and may outlive him.
    explicit ToldAccount(const Player& player) {
        tellVillage(player);
        tellRole(player);
        tellSocial(player);
        tellCards(player);
        tellWar(player);
    }

    // "buildModel.buildList.12.lev: 3, not 4", and nothing for times that are only told a moment apart.
    std::vector<std::string> differencesFrom(const ToldAccount& truth) const {
        std::vector<std::string> found;
        // A name that only one side has gets an empty string on the other, which is shown as
        // "none". A told text can't be mistaken for that, since it carries quotes even when empty.
        // The map also puts the differences in the order of their names.
        std::map<std::string, std::pair<std::string, std::string>> both;
        for (const auto& [name, value] : values_) both[name].first = value;
        for (const auto& [name, value] : truth.values_) both[name].second = value;
        for (const auto& [name, pair] : both)
            if (!isSame(name, pair.first, pair.second))
                found.push_back(fmt::format("{}: {}, not {}", name, shown(pair.first), shown(pair.second)));
        return found;
    }

private:
    static std::string shown(const std::string& value) { return value.empty() ? "none" : value; }
    static bool isSame(std::string_view name, const std::string& a, const std::string& b) {
        if (a == b) return true;
        const double slack = slackOf(name);
        // Slack applies only when both sides have a value. A serverTick of 100 equals 104 but not
        // 105. std::stod throws on text that is no number, so a name that gets slack must belong
        // to a number.
        return slack > 0 && !a.empty() && !b.empty() && std::abs(std::stod(a) - std::stod(b)) <= slack;
    }
    static double slackOf(std::string_view name) {
        constexpr double seconds = 4, minedMeanwhile = 5 * seconds;  // by a boosted mine of the highest level
        // The word comes from tellBuilding, so the two places have to change together.
        if (name.find("mined ") != name.npos) return minedMeanwhile;
        // Has to come before the loop below: these names end with "Time" as well and would get a
        // slack of 4 instead of 4000.
        if (name.ends_with("Queue.startTime") || name.ends_with("CreatingList.startTime")) return seconds * 1000;
        if (name.find("shiele_buy_cd") != name.npos) return seconds;
        // Only the end of the name counts, so "normalSearchTime" has slack while "getVitTimes"
        // must match exactly.
        for (const char* time : {"Time", "time", "timestamp", "serverTick", "Timer"})
            if (name.ends_with(time)) return seconds;
        return 0;
    }

    // The first branch that fits is taken, so their order matters. The types with rules of their
    // own come first. Strings come before ranges, or they would be told letter by letter, and maps
    // before sets, because a map has a key_type too. Whatever is left is walked field by field, by
    // its own `each` if it has one and otherwise by eachField.
    void tell(const std::string& name, const auto& value) {
        using Value = std::remove_cvref_t<decltype(value)>;
        const auto named = [&](std::string_view field) { return fmt::format("{}.{}", name, field); };
        if constexpr (std::is_same_v<Value, ProductionQueue>) {
            // An idle queue may keep any old start, so this is told only while something is in it.
            if (!value.entries.empty()) tell(named("startTime"), value.startTime);
            tell(named("entries"), value.entries);
        } else if constexpr (std::is_same_v<Value, Barrack>) {
            // An idle barrack leaves no entry, just like one that isn't there.
            if (!value.troopQueue.entries.empty()) tell(name, value.troopQueue);
        } else if constexpr (std::is_same_v<Value, BuildRecord>)
            tellBuilding(name, value);
        else if constexpr (std::is_same_v<Value, ArmyCampMgr>)
            tell(named("troopList"), value.troopList);  // at which camp each stands is the client's own choice
        else if constexpr (std::is_arithmetic_v<Value>)
            values_[name] = fmt::format("{}", value);
        else if constexpr (std::is_enum_v<Value>)
            tell(name, static_cast<int>(value));
        else if constexpr (std::is_convertible_v<Value, std::string_view>)
            values_[name] = fmt::format("\"{}\"", value);
        else if constexpr (requires { value.has_value(); }) {
            // An empty optional leaves no entry, so against a filled one it shows up as "none".
            if (value) tell(name, *value);
        } else if constexpr (requires { typename Value::mapped_type; })
            for (const auto& [key, held] : value) tell(named(fmt::format("{}", key)), held);
        else if constexpr (requires { typename Value::key_type; })
            values_[name] = fmt::format("{}", fmt::join(value, " "));
        else if constexpr (std::ranges::range<Value>) {
            // Elements are named by their place, so order counts: one more at the front shifts all
            // the others and reports them as different.
            int place = 0;
            for (const auto& held : value) tell(named(fmt::format("{}", place++)), held);
        } else if constexpr (requires { Value::each(value, [](auto&&...) {}); })
            Value::each(value, [&](const char* field, const auto& held) { tell(named(field), held); });
        else
            eachField(value, [&](std::string_view field, const auto& held) { tell(named(field), held); });
    }

    void tellBuilding(const std::string& name, const BuildRecord& building) {
        eachField(building, [&](std::string_view field, const auto& held) {
            if (field == "unstocked") return;  // nobody tells the client of parts of a unit
            // Gold in mine 12 is told as "buildModel.buildList.12.mined gold", a name that gets
            // slack; in a building that produces nothing it is not told at all.
            const bool stock = field == "gold" || field == "water" || field == "oil";
            if (!stock)
                tell(fmt::format("{}.{}", name, field), held);
            else if (resourceOfProducer(
                         building.bId))  // what storages hold counts as a whole: each refund is spread anew
                tell(fmt::format("{}.mined {}", name, field), held);
        });
    }
    void tellVillage(const Village& village) {
        // Names start without a prefix here, which is why buildings are found under "buildModel"
        // directly.
        eachField(village, [&](std::string_view field, const auto& held) { tell(std::string(field), held); });
    }
    // The names come from typeid and so depend on the compiler. Two accounts told by the same
    // program still agree on them, but a test shouldn't rely on their spelling.
    template <class... Subjects>
    void tellSubjects(const Player& player) {
        (tell(typeid(Subjects).name(), player.of<Subjects>()), ...);
    }
    void tellRole(const Player& player) {
        tell("name", player.name);
        tell("lev", player.lev);
        tell("exp", player.exp);
        tell("trophy", player.trophy);
        tell("requestCDTime", player.requestCDTime);
        tell("normalSearchTime", player.normalSearchTime);
        tell("slaveSearchTime", player.slaveSearchTime);
        tell("buyEnergyCount", player.buyEnergyCount);
        tellSubjects<Shields, Vip, Lottery, Wheel, Arena, Activities, SignMgr, MainMission>(player);
        tell("clanData", player.clanData);
        tell("clanTroopList", player.clanTroopList);
        // A hall whose entry is 0 counts the same as a hall without an entry.
        for (const auto& [hall, hero] : player.defendHero)
            if (hero) tell(fmt::format("defendHero.{}", hall), hero);
        // Copied because the entry is to vanish only from the telling, not from the player.
        Build_Edit_Model layouts = player.of<Build_Edit_Model>();
        layouts.formationList.erase(layouts.activeVillage);  // the village as it stands; fetched anew to be shown
        tell("buildEditModel", layouts);
        tell("Achievements", player.of<Achievements>());
        tell("DailyTasks", sortedDailyTasks(player));  // one that the server doesn't name has not begun
        // Energy is brought up to the present on a copy, so that a client that hasn't reckoned it
        // for a while doesn't differ from one that just has.
        DungeonMgr expeditions = player.of<DungeonMgr>();
        recoverEnergy(expeditions, player.of<Vip>().vipLevel,
                      player.clock.unixSeconds());  // a point may be due this very second
        tell("DungeonMgr", expeditions);
    }
    void tellSocial(const Player& player) {
        // A call for rescue that the player has followed comes back with the next login, until that friend is free.
        const Friends& friends = player.of<Friends>();
        // Taken by value, so that the fields cleared below stay as they are in the player.
        for (FriendInfo each : std::views::values(friends.friendList)) {
            each.friendMsgCount = 0;  // which messages he has read, only the device knows
            // His own affairs: as they were when they were asked for.
            each.friendTrophy = each.friendLev = each.friendClanFlag = 0;
            tell(fmt::format("friendList.{}", each.friendId), each);
        }
        tell("getVitTimes", friends.getVitTimes);
        for (const auto& [id, request] : player.of<GuildDonateData>().playerDonateData) {
            // Outside a clan no request is told, even if some are still held.
            if (!player.clanData || request.room() <= 0) continue;  // the chat forgets those that are filled
            tell(fmt::format("troops wanted by {}", id), request.room());
            tell(fmt::format("troops given to {}", id), request.myArmy);
        }
        const Conquest& conquest = player.of<Conquest>();
        tell("masterInfo", conquest.masterInfo);
        for (SlaveRelation vassal : conquest.slaveList) {
            for (p_troop_info& troop : vassal.station_troops) troop.level = 0;  // named at the login only
            tell(fmt::format("slaveList.{}", vassal.slave_id), vassal);
        }
        tell("slaveEventList", conquest.slaveEventList);
        Mailbox box = player.of<Mailbox>();
        for (p_mail& mail : box.mails) mail.is_read = true;  // marks stay until the next login
        tell("Mailbox", box);
        if (const QorGuildData* clan = GetMyClanData(player)) {
            tell("clan", clan->info.ID);  // its page asks for the rest anew
            // Named by role id and not by place, so a different sorting makes no difference.
            for (const p_clan_member& member : std::views::values(clan->GetSortedMemberList()))
                tell(fmt::format("clan.{}", member.role_id), member.clan_job);
        }
    }
    void tellCards(const Player& player) {
        const CardDungeons& dungeons = player.of<CardDungeons>();
        CardFormation team = dungeons.formationPosList;
        // Walks the player's own slots while the copy changes. Setting a slot with nothing but its
        // position empties it.
        for (const p_stance& slot : dungeons.formationPosList.slots())
            if (isLent(slot)) team.set({.pos = slot.pos});  // a lent card goes home at the next login
        tell("Arena.team", player.of<Arena>().team.slots());
        tell("CardDungeons.formationPosList", team.slots());
        tell("CardDungeons.activeDungeonList", dungeons.activeDungeonList);
    }
    void tellWar(const Player& player) {
        tell("warLog", player.of<QorClanWarLog>().GetSortedClanWarLogList());
        const QorGuildWarData* war = GetCurClanWarData(player);
        // The log above is told in any case; the rest needs a current war other than the test war.
        if (!war || war->GetClanWarID() == testWarId) return;
        tell("war.state", war->GetClanWarState());
        tell("war.matchedTime", war->GetTimestampMatched());
        tell("war.attacks", war->GetEventInfoList());
        tell("war.enemies", war->enemyClan.GetMemberList());
        tell("war.members", war->myClan.GetMemberList());
        // Members for whom no castle is known are passed over.
        for (const std::int64_t id : std::views::keys(war->myClan.GetMemberList()))
            if (const p_war_castle* castle = war->GetMyClanDonateInfo(id))
                tell(fmt::format("war.castle.{}", id), *castle);
    }

    // Each name should be told only once, since a second value would replace the first without a
    // word.
    std::map<std::string, std::string> values_;
};
