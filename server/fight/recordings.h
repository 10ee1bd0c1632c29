#pragma once

#include <cstdint>

#include "messages/fight.h"
#include "server/world.h"

namespace server {

// A fight that can be watched again. It lives as long as something names it: its open fight, a log, a chat line, a war.
struct Recording {
    static constexpr const char* savedAs = "recording";

    std::int64_t id = 0;
    std::int64_t time = 0;  // of its end; 0 while it is fought
    int keepers = 1;
    std::uint32_t rules = 0;  // by which it was fought; see battle/fight_rules.h
    s2c_replay_fight_vedio replay;

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("time", self.time);
        field("keepers", self.keepers);
        field("rules", self.rules);
        field("replay", self.replay);
    }
};

// Whoever stores a recording's id keeps it, and releases it when that entry goes.
void keepRecording(World& world, std::int64_t id);
void releaseRecording(World& world, std::int64_t id);

// Whether it would still end as it did.
bool canReplay(World& world, std::int64_t id);

}  // namespace server
