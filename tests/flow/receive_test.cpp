#include <gtest/gtest.h>

#include "core/log.h"
#include "core/random.h"
#include "core/scratch_folder.h"
#include "messages/all.h"
#include "support/played_account.h"

// Whatever the line delivers, the client lives on.
class ReceiveTest : public testing::Test {
protected:
    // Everything that a server says to an account that plays for a minute.
    std::vector<message> record() {
        std::vector<message> packets;
        const auto keep = client.net.handled.connect([&](std::string_view key, std::string_view data) {
            packets.push_back({.type = std::string(key), .data = std::string(data)});
        });
        client.logIn();
        client.net.SendMsg(c2s_activity_info{});
        client.net.SendMsg(c2s_all_mission{});
        client.net.SendMsg(c2s_daily_sign_info{});
        client.net.SendMsg(c2s_building_layout{});
        client.net.SendMsg(c2s_guide_info{});
        client.net.SendMsg(c2s_role_visit{client.player.pId});
        client.pass(60);
        return packets;
    }
    // Half of the packets come under another key than they were made for.
    std::string damaged(message packet) {
        if (random.chance(0.5)) packet.type = msgTable()[random() % msgTable().size()].key;
        packet.data = damaged(std::move(packet.data));
        const std::string bytes = encode(packet);
        return random.chance(0.2) ? damaged(bytes) : bytes;
    }
    std::string damaged(std::string packet) {
        for (int faults = random.between(1, 6); faults > 0 && !packet.empty(); --faults) {
            const auto place = static_cast<std::size_t>(random.between(0, static_cast<int>(packet.size()) - 1));
            switch (random.between(0, 3)) {
                case 0: packet[place] = static_cast<char>(random()); break;
                case 1: packet.resize(place); break;
                case 2: packet.insert(place, packet.substr(place / 2, 1 + random() % 16)); break;
                default: packet[place] = static_cast<char>(packet[place] ^ 1 << random.between(0, 7));
            }
        }
        return packet;
    }

    ScratchFolder scratch;
    ManualClock clock;
    server::GameServer server{clock, Random(1), scratch.path};
    PlayedAccount client{server, clock};
    Random random{2024};
};

TEST_F(ReceiveTest, DamagedPacketsDoNoHarm) {
    const LogCapture log;
    const auto packets = record();
    ASSERT_GT(packets.size(), 8u);
    for (int i = 0; i < 100'000; ++i) {
        client.net.ReceiveMsg(damaged(packets[random() % packets.size()]));
        if (i % 100 == 0) client.timers.step(0.1);
    }
    EXPECT_GT(log.count("doesn't decode"), 0);
}
