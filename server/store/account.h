#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "messages/common.h"
#include "messages/role.h"
#include "messages/task.h"
#include "player/building/layouts.h"
#include "player/reward/main_missions.h"
#include "player/reward/sign_in.h"
#include "player/village.h"
#include "server/figures.h"
#include "server/store/dates.h"
#include "server/store/subjects.h"

namespace server {

constexpr bool isTutorialTarget(std::int64_t id) { return id >= firstTutorialTarget && id <= lastTutorialTarget; }
constexpr bool isNeighbour(std::int64_t id) {
    return id >= firstNeighbour && id < firstNeighbour + neighbourLevels * neighboursEachLevel;
}

// Progress and awards of the activities; their ids are those of the table schedule_reward.
struct ActivityState {
    std::map<int, int> counts;              // of this month
    std::map<int, std::vector<int>> taken;  // counts whose award was fetched
    std::vector<int> vipToday;              // VIP levels whose daily award was fetched
    bool monthCardToday = false;
    std::int64_t loginToday = 0, paymentToday = 0;  // 0: none yet
    std::int64_t monthCardEnd = 0;
    std::vector<std::string> codes;  // gift codes that were used

    static void each(auto& self, auto&& field) {
        field("counts", self.counts);
        field("taken", self.taken);
        field("vipToday", self.vipToday);
        field("monthCardToday", self.monthCardToday);
        field("lastLogin", self.loginToday);
        field("lastPayment", self.paymentToday);
        field("monthCardEnd", self.monthCardEnd);
        field("codes", self.codes);
    }
};

// Everything that the server knows of one player. It is saved as it stands: `each` names what is kept, and what an
// older text lacks keeps its default.
struct Account {
    static constexpr const char* savedAs = "account";
    static bool isIrreplaceable(std::int64_t id) { return !isNeighbour(id); }

    std::int64_t id = 0;  // role id: names the player in every message
    std::string account;  // what the device logs in with; nobody else ever sees it
    std::string name;
    int level = 1, exp = 0, trophy = 0;
    int honor = 0, vip_level = 0, sum_pay = 0;
    std::vector<int> vip_award_levels;
    int buy_energy_count = 0;
    std::map<int, int> counts;  // by ROLE_ATTR_KEY 15 to 19
    std::int64_t shield_time = 0;
    std::int64_t last_logout_time = 0;
    std::vector<p_cooldown> cooldowns;
    std::map<int, int> boughtSlots;  // of the heroes' bag and store, by ENUM_SHOP_ITEM_FUNC
    std::vector<p_troop_info> clan_troop;
    std::optional<p_clan_brief> clan;

    DaysBegun daysBegun;
    int guideStep = 1;                 // of the beginners' tutorial
    std::vector<p_guide_step> guides;  // the optional ones

    Village village;  // worked out up to its serverTick

    Build_Edit_Model layouts{.activeVillage = 1};  // saved ones; the layout in use is the village itself
    SignMgr sign{.is_today_sign = false};
    MainMission missions;
    ActivityState activities;
    std::map<int, int> tallies;  // what was done so far, by tallyOf
    std::map<int, int> talliesAtMidnight;
    std::map<int, p_task> tasks;  // of today

    // A feature keeps its own state in a plain struct with `each` and `savedAs`, in its own files: account.of<Mails>().
    Subjects subjects;
    template <class Subject>
    Subject& of() {
        return subjects.get<Subject>();
    }
    template <class Subject>
    const Subject& of() const {
        return subjects.get<Subject>();
    }

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("account", self.account);
        field("name", self.name);
        field("level", self.level);
        field("exp", self.exp);
        field("trophy", self.trophy);
        field("honor", self.honor);
        field("vip_level", self.vip_level);
        field("sum_pay", self.sum_pay);
        field("vip_award_levels", self.vip_award_levels);
        field("buy_energy_count", self.buy_energy_count);
        field("counts", self.counts);
        field("shield_time", self.shield_time);
        field("last_logout_time", self.last_logout_time);
        field("cooldowns", self.cooldowns);
        field("boughtSlots", self.boughtSlots);
        field("clan_troop", self.clan_troop);
        field("clan", self.clan);
        field("daysBegun", self.daysBegun);
        field("guideStep", self.guideStep);
        field("guides", self.guides);
        field("village", self.village);
        field("layouts", self.layouts);
        field("sign", self.sign);
        field("missions", self.missions);
        field("activities", self.activities);
        field("tallies", self.tallies);
        field("talliesAtMidnight", self.talliesAtMidnight);
        field("tasks", self.tasks);
    }
};

std::string toJson(const Account& account);
void fromJson(std::string_view text, Account& account);  // throws when it is damaged

}  // namespace server
