#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <ranges>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "guild/clan_records.h"
#include "guild/donations.h"
#include "guild/war/war_messages.h"
#include "player/card/arena.h"
#include "player/card/card_dungeons.h"
#include "player/expedition/expedition_state.h"
#include "player/player.h"
#include "player/reward/achievements.h"
#include "player/reward/daily_tasks.h"
#include "player/social/conquest.h"
#include "player/social/friends.h"
#include "player/social/mail.h"
#include "support/fields.h"

// All that a client holds about its account, in words: "buildModel.buildList.12.lev" is "3".
class ToldAccount {
public:
    explicit ToldAccount(const Player& player) {
        tellVillage(player);
        tellRole(player);
        tellSocial(player);
        tellCards(player);
    }

    // "buildModel.buildList.12.lev: 3, not 4", and nothing for times that are only told a moment apart.
    std::vector<std::string> differencesFrom(const ToldAccount& truth) const {
        std::vector<std::string> found;
        std::map<std::string, std::pair<std::string, std::string>> both;
        for (const auto& [name, value] : values_) both[name].first = value;
        for (const auto& [name, value] : truth.values_) both[name].second = value;
        for (const auto& [name, pair] : both)
            if (knows(name) && !isSame(name, pair.first, pair.second))
                found.push_back(fmt::format("{}: {}, not {}", name, shown(pair.first), shown(pair.second)));
        return found;
    }

private:
    static std::string shown(const std::string& value) { return value.empty() ? "none" : value; }
    static bool isSame(std::string_view name, const std::string& a, const std::string& b) {
        if (a == b) return true;
        const double slack = slackOf(name);
        return slack > 0 && !a.empty() && !b.empty() && std::abs(std::stod(a) - std::stod(b)) <= slack;
    }
    // Some subjects come only when the player looks at them.
    bool knows(std::string_view name) const {
        return std::ranges::none_of(unknown_, [&](const std::string& subject) { return name.starts_with(subject); });
    }
    void tellIf(bool known, const std::string& subject, const auto& value) {
        if (known)
            tell(subject, value);
        else
            unknown_.insert(subject);
    }
    static double slackOf(std::string_view name) {
        constexpr double seconds = 2, minedMeanwhile = 5;
        if (name.find("mined ") != name.npos) return minedMeanwhile;
        for (const char* time : {"Time", "serverTick", "CDTime", "shield_time", "lotteryCDStartTime", "dialFreeTimer"})
            if (name.ends_with(time)) return name.ends_with("Queue.startTime") ? seconds * 1000 : seconds;
        return 0;
    }

    void tell(const std::string& name, const auto& value) {
        using Value = std::remove_cvref_t<decltype(value)>;
        const auto named = [&](std::string_view field) { return fmt::format("{}.{}", name, field); };
        if constexpr (std::is_same_v<Value, BuildRecord>)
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
            if (value) tell(name, *value);
        } else if constexpr (requires { typename Value::mapped_type; })
            for (const auto& [key, held] : value) tell(named(fmt::format("{}", key)), held);
        else if constexpr (requires { typename Value::key_type; })
            values_[name] = fmt::format("{}", fmt::join(value, " "));
        else if constexpr (std::ranges::range<Value>) {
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
            const bool mined =
                resourceOfProducer(building.bId) && (field == "gold" || field == "water" || field == "oil");
            tell(fmt::format("{}.{}{}", name, mined ? "mined " : "", field), held);
        });
    }
    void tellVillage(const Village& village) {
        eachField(village, [&](std::string_view field, const auto& held) { tell(std::string(field), held); });
    }
    void tellRole(const Player& player) {
        tell("name", player.name);
        tell("lev", player.lev);
        tell("exp", player.exp);
        tell("trophy", player.trophy);
        tell("honourValue", player.honourValue);
        tell("pvpLevel", player.pvpLevel);
        tell("shield_time", player.shield_time);
        tell("lotteryCDStartTime", player.lotteryCDStartTime);
        tell("dialFreeTimer", player.dialFreeTimer);
        tell("monthCardEndTime", player.monthCardEndTime);
        tell("shiele_buy_cd", player.shiele_buy_cd);
        tell("requestCDTime", player.requestCDTime);
        tell("normalSearchTime", player.normalSearchTime);
        tell("slaveSearchTime", player.slaveSearchTime);
        tell("pvpTimes", player.pvpTimes);
        tell("pvpBuyTimes", player.pvpBuyTimes);
        tell("lotteryCount", player.lotteryCount);
        tell("dialTimes", player.dialTimes);
        tell("buyEnergyCount", player.buyEnergyCount);
        tell("firstCharge", player.firstCharge);
        tell("vipLevel", player.vipLevel);
        tell("paySum", player.paySum);
        tell("untakeVipAward", player.untakeVipAward);
        tell("vipDayRewardTakenList", player.vipDayRewardTakenList);
        tell("canTakeMCard", player.canTakeMCard);
        tell("activeTimesList", player.activeTimesList);
        tell("activeTakenList", player.activeTakenList);
        tell("clanData", player.clanData);
        tell("clanTroopList", player.clanTroopList);
        tell("defendHero", player.defendHero);
        tell("signMgr", player.signMgr);
        tell("mainMissionMgr", player.mainMissionMgr);
        tellIf(!player.buildEditModel.formationList.empty(), "buildEditModel", player.buildEditModel);
        tell("Achievements", player.of<Achievements>());
        tell("DailyTasks", sortedDailyTasks(player));  // one that the server doesn't name has not begun
        DungeonMgr expeditions = player.of<DungeonMgr>();
        recoverEnergy(expeditions, player.vipLevel, player.clock.unixSeconds());  // a point may be due this very second
        tell("DungeonMgr", expeditions);
    }
    void tellSocial(const Player& player) {
        const Friends& friends = player.of<Friends>();
        tell("friendList", friends.friendList);
        tell("friendSlaveHelpList", friends.friendSlaveHelpList);
        tell("getVitTimes", friends.getVitTimes);
        tell("GuildDonateData", player.of<GuildDonateData>());
        const Conquest& conquest = player.of<Conquest>();
        tell("masterInfo", conquest.masterInfo);
        tell("slaveList", conquest.slaveList);
        tell("slaveEventList", conquest.slaveEventList);
        tell("slaveFindTimes", conquest.slaveFindTimes);
        tell("Mailbox", player.of<Mailbox>());
        if (const QorGuildData* clan = GetMyClanData(player)) {
            GuildInfo info = clan->info;
            info.BattleId = info.BattleStartTime = 0;  // nobody reads them: the war has a record of its own
            tell("clan", info);
            tell("clan.members", clan->GetSortedMemberList());
        }
    }
    void tellCards(const Player& player) {
        const CardFormation nobody;
        const CardFormation& arena = player.of<Arena>().team;
        const CardDungeons& dungeons = player.of<CardDungeons>();
        tellIf(arena != nobody, "Arena.team", arena.slots());
        tellIf(dungeons.formationPosList != nobody, "CardDungeons.formationPosList", dungeons.formationPosList.slots());
        tellIf(!dungeons.activeDungeonList.empty(), "CardDungeons.activeDungeonList", dungeons.activeDungeonList);
    }

    std::map<std::string, std::string> values_;
    std::set<std::string> unknown_;
};
