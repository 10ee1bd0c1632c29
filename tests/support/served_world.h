#pragma once

#include <gtest/gtest.h>

#include <optional>

#include "core/log.h"
#include "core/scratch_folder.h"
#include "support/server_client.h"

// A calendar that somebody may set wrong.
class WallClock : public ManualClock {
public:
    std::int64_t unixSeconds() const override { return ManualClock::unixSeconds() + ahead; }
    std::int64_t ahead = 0;
};

// A server that can be stopped and started again on its folder, for tests that speak to it in packets.
class ServedWorld : public testing::Test {
protected:
    ServedWorld() { restart(); }

    void restart() {
        world.reset();
        world.emplace(clock, Random(1), folder);
    }
    // Goes on with what the disk holds now.
    void crash() {
        world->store.waitUntilSaved();
        const auto copy = folder.string() + "+";
        std::filesystem::copy(folder, copy, std::filesystem::copy_options::recursive);
        folder = copy;
        restart();
    }
    void pass(double seconds) {
        clock.advance(seconds);
        world->step();
    }
    server::Account& account(std::int64_t id) { return *world->accounts.change(id); }

    const LogCapture log;
    ScratchFolder scratch;
    std::filesystem::path folder = scratch.path / "server";
    WallClock clock;
    std::optional<server::GameServer> world;
};
