#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

// What the record of a clan war tells about one of its bases.
struct ScoutedMember {
    struct Attack {
        std::string attacker_name;
        int damage = 0;  // per cent
        int star = 0;
    };

    std::string name, clanName;  // the clan of the member's side
    int clanFlag = 0;
    std::array<int, 3> reward{};       // gold, water and oil for beating the base
    std::optional<Attack> bestAttack;  // none: nobody has attacked it
};

// All that scouting knows of the war. The war map fills it in, and it goes along from one member to the next:
//     manager.entries.send_watch_guild(member, context);
// Its functions are called after the war map is gone, so they may capture the game but not the map.
struct ScoutContext {
    std::vector<std::int64_t> roster;  // the scouted clan, in the order of its places on the war map
    std::int64_t battle_id = 0;
    bool mayAttack = false;  // the player takes part, the clan is the enemy, and it is the battle day

    std::function<std::optional<ScoutedMember>(std::int64_t role)> member;  // none: no such war or member
    std::function<void()> backToWarMap;
};
