#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <string>

#include "battle/battle_result.h"
#include "battle/order/raider.h"
#include "core/scratch_folder.h"
#include "player/building/storage_rules.h"
#include "server/fight/fight.h"
#include "server/neighbour/neighbours.h"
#include "support/server_client.h"

// Two players with a neighbour's village each: an attacker of town hall 5 with empty stores, a defender of town hall 3.
class FightTest : public testing::Test {
protected:
    static constexpr int seed = 77, goldForSearches = 1000;

    FightTest() {
        start("world");
        attacker = adopt("attacker", 5);
        defender = adopt("defender", 3);
        Village& village = server->accounts.change(attacker)->village;
        costResourse(village, {GOLD, village.gold - goldForSearches});
        costResourse(village, {WATER, village.water});
        village.spellFactory.spellCompletedList = {{.type = 5000, .num = 1, .level = 1}};
        logIn();
    }

    void start(const char* folder) {
        client.reset();
        server.reset();
        server.emplace(clock, Random(1), scratch.path / folder);
    }
    void logIn() {
        client.emplace(*server);
        client->logIn("attacker");
    }
    std::int64_t adopt(const std::string& device, int townHall) {
        server::Account account = *server->accounts.find(server::neighbourOf(townHall, 5));
        account.id = server->accounts.create(device).id;
        account.account = account.name = device;
        account.tallies.clear();
        return server->accounts.adopt(account).id;
    }
    const server::Account& account(std::int64_t id) { return *server->accounts.find(id); }
    int troopsOf(std::int64_t id) {
        int count = 0;
        for (const p_troop_info& troop : account(id).village.armyCampMgr.troopList) count += troop.num;
        return count;
    }
    void wait(int seconds) {
        clock.advance(seconds);
        server->step();
    }
    int refusal() { return client->take<s2c_message_err>().value_or(s2c_message_err{}).errcode; }

    s2c_fight_data search(std::int64_t id) {
        client->send(c2s_role_find_match{.is_start = true, .search_id = id});
        return client->take<s2c_fight_data>().value_or(s2c_fight_data{});
    }
    // Fights as a client does, and tells the server everything but the result.
    Battle& play(const s2c_fight_data& fight) {
        const Village& home = account(attacker).village;
        battle.emplace(battleSetupOf(battleOf(fight), seed, heroAllowance(home.buildModel.buildList, home.gem)));
        raidFrom(*battle, 0);
        client->send(c2s_fight_begin{seed});
        wait(battle->duration());
        for (const Operation& operation : battle->log()) client->send(fightOp(operation));
        return *battle;
    }

    ScratchFolder scratch;
    ManualClock clock;
    std::optional<server::GameServer> server;
    std::optional<ServerClient> client;
    std::optional<Battle> battle;
    std::int64_t attacker = 0, defender = 0;
};
