#pragma once
#include "config/rows_item.h"

#include <array>
#include <string>
#include <vector>

// What the game gives besides fights: tasks, sign-in, VIP levels, activities and the lucky wheel.

using MarkedAward = std::array<int, 5>;  // {0 for an empty slot, item, count, 0, 0}

struct DailyTaskRow {
    int id = 0;
    std::string name, desc;
    int trig_cnt = 1;
    int exp_award = 0;
    IdCount money_award{};  // {resource kind, amount}
    std::array<IdCount, 2> item_award{};
    int func = 0;  // where "go" leads, and with param1 what is counted
    std::string param1;
    std::string param2;  // read by nothing
    void read(auto& column) {
        column("id", id)("name", name)("desc", desc)("trig_cnt", trig_cnt)("exp_award", exp_award);
        column("money_award", money_award)("item_award1", item_award[0])("item_award2", item_award[1])("func", func);
        column("param1", param1)("param2", param2);
    }
};

struct MainMissionRow {
    int id = 0;
    int type = 1;    // 1 building, 2 expedition, 3 troops, 4 raids, 5 heroes, 6 equipment
    int target = 0;  // building type, expedition, troop type ...; 0 any
    int count = 0;
    std::string name, desc;
    std::vector<IdCount> money_award;                // two entries {item, amount}: money, experience
    std::array<std::array<int, 3>, 2> item_award{};  // {0 for none, item, count}
    std::vector<int> next;
    void read(auto& column) {
        column("id", id)("type", type)("target", target)("count", count)("name", name)("desc", desc);
        column("money_award", money_award)("item_award1", item_award[0])("item_award2", item_award[1])("next", next);
    }
};

struct DailySignRow {
    int id = 0;  // the n-th sign of the month
    MarkedAward item_award{};
    void read(auto& column) { column("id", id)("item_award", item_award); }
};

struct DailySignAccRow {
    int id = 0;  // 6: the whole month
    int count = 0;
    std::array<MarkedAward, 6> item_award{};
    void read(auto& column) {
        column("id", id)("count", count)("item_award1", item_award[0])("item_award2", item_award[1]);
        column("item_award3", item_award[2])("item_award4", item_award[3])("item_award5", item_award[4]);
        column("item_award6", item_award[5]);
    }
};

struct VipRow {
    int id = 0;         // 1 to 12; 100 holds what everybody has
    int condition = 0;  // paid sum
    int leader_acc = 0, energy_acc = 0, free_trust = 0, buy_energy_count = 0, buy_pvp_count = 0, god_material = 0;
    int free_lottery = 0;  // minutes between two free turns of the wheel
    std::array<MarkedAward, 6> item_award{};
    void read(auto& column) {
        column("id", id)("condition", condition)("leader_acc", leader_acc)("energy_acc", energy_acc);
        column("free_trust", free_trust)("buy_energy_count", buy_energy_count)("buy_pvp_count", buy_pvp_count);
        column("god_material", god_material)("free_lottery", free_lottery)("item_award1", item_award[0]);
        column("item_award2", item_award[1])("item_award3", item_award[2])("item_award4", item_award[3]);
        column("item_award5", item_award[4])("item_award6", item_award[5]);
    }
};

struct ScheduleRewardRow {
    int id = 0;
    int schedule_id = 0;  // 1 recharge days, 2 login days, 3 expeditions, 4 raids, 5 level, 101 VIP daily
    int count = 0;
    std::array<IdCount, 3> reward{};
    void read(auto& column) {
        column("id", id)("schedule_id", schedule_id)("count", count)("reward1", reward[0])("reward2", reward[1]);
        column("reward3", reward[2]);
    }
};

struct ActivePageRow {
    int id = 0;
    int func = 0;  // 1 monthly sign-in, 2 dungeons of the type param1
    std::array<std::string, 5> param;
    std::string image, logo, name;  // pictures under res/ui/newui/
    void read(auto& column) {
        column("id", id)("func", func)("param1", param[0])("param2", param[1])("param3", param[2])("param4", param[3]);
        column("param5", param[4])("image", image)("logo", logo)("name", name);
    }
};

struct RouletteIconRow {  // the slots of the wheel, in file order
    int id = 0;
    std::string icon;
    void read(auto& column) { column("id", id)("icon", icon); }
};

struct RouletteLotteryRow {  // of several wins the largest id is shown: the better, the higher
    int id = 0;
    int item_id = 0, item_num = 0;
    int view_type = 1;  // slot 1 to 16
    int weight = 0;     // chance against the sum of all weights
    void read(auto& column) {
        column("id", id)("item_id", item_id)("item_num", item_num)("view_type", view_type)("weight", weight);
    }
};
