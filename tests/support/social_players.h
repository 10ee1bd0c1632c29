/*
 * Puts several played clients on one server and one clock, each with a folder of its own.
 * newPlayer prepares the account on the server before the client logs in, so that the login
 * already brings the finished state. ask sends one request and settles, which lets the other
 * clients hear of the outcome too.
 */
#pragma once

#include <gtest/gtest.h>

#include <list>
#include <memory>
#include <optional>
#include <string>

#include "battle/battle_result.h"
#include "battle/order/raider.h"
#include "core/log.h"
#include "core/scratch_folder.h"
#include "core/settings.h"
#include "devtools/tours/prepared_account.h"
#include "player/social/chat.h"
#include "player/social/conquest.h"
#include "player/social/device_memory.h"
#include "player/social/friend_history.h"
#include "player/social/friends.h"
#include "server/village/start_village.h"
#include "support/played_account.h"

// Several clients on one server, each on a device that keeps its files and settings.
class SocialPlayers : public testing::Test {
protected:
    struct Device {
        explicit Device(const std::filesystem::path& folder) : files(folder), settings(folder / "settings.json") {}
        // Needs a client, so it can be used only between logIn and logOut.
        Player& player() { return client->player; }
        template <class Subject>
        Subject& of() {
            return player().of<Subject>();
        }

        Files files;
        Settings settings;
        std::string name;
        std::int64_t id = 0;
        std::optional<s2c_fight_data> fight;  // the last that the server has opened
        std::optional<PlayedAccount> client;
    };

    Device& newPlayer(const std::string& name, int townHall = 6) {
        Device& device = devices.emplace_back(scratch.path / name);
        server::Account& account = server.accounts.create(name);
        server::furnish(account, clock.unixSeconds());
        prepare(account, {.townHall = townHall, .army = true, .name = name});
        device.name = name;
        device.id = account.id;
        logIn(device);
        return device;
    }
    void logIn(Device& device) {
        // A second login ends the running session first, so the new client starts from what server
        // and device have kept.
        logOut(device);
        PlayedAccount& client = device.client.emplace(server, clock);
        // Set before the login, so that a fight announced during it is not missed.
        client.net.handlers.on<s2c_fight_data>([&device](const auto& fight) { device.fight = fight; });
        device.of<DeviceMemory>() = {&device.files, &device.settings};
        client.logIn(device.name);
        settle();
    }
    void logOut(Device& device) {
        if (device.client) {
            // Has to come before the reset, which destroys the player.
            saveMemoryChat(device.player());
            device.client->link->close();
        }
        device.client.reset();
        settle();
    }
    void settle(int seconds = 0) {
        // The clock jumps in one go; the clients' own timers are not stepped.
        clock.advance(seconds);
        for (int round = 0; round < 4; ++round) {
            server.step();
            for (Device& device : devices)
                if (device.client) device.client->exchange();
        }
    }
    // The error code; 0 when the server agrees.
    int ask(Device& device, auto request) {
        // Starts at 0 and stays so unless a refusal arrives while the rounds below run.
        const auto error = std::make_shared<int>();
        device.client->requests.request(std::move(request)).refused(error, [code = error.get()](int refusal) {
            *code = refusal;
        });
        settle();
        return *error;
    }
    // Throws the whole army at the village that the server has opened, and gives the stars that it wins.
    int fight(Device& device) {
        constexpr int seed = 77;
        // The battle is fought here first; the server then gets the seed, the time it took, the
        // operations and the result. value() throws if no fight has been opened.
        Battle battle(battleSetupOf(battleOf(device.fight.value()), seed, {}));
        raidFrom(battle, 0);
        ask(device, c2s_fight_begin{seed});
        settle(battle.duration());
        for (const Operation& operation : battle.log()) device.client->net.SendMsg(fightOp(operation));
        ask(device, fightResult(battle, device.fight->key));
        return battle.battleStar();
    }

    static constexpr int neighboursPace = 10;  // seconds
    LogCapture log;
    ScratchFolder scratch;
    ManualClock clock;
    server::GameServer server{clock, Random(1), scratch.path / "server"};
    // A list, because newPlayer hands out references and handlers keep them, and its elements
    // don't move when it grows. Declared after the server, so that the clients go first.
    std::list<Device> devices;
};
