#pragma once

#include <cstdint>
#include <functional>

class Game;
class Node;
struct s2c_card_pvp_battle;

// The result of a fight in the arena, shown over its scene.

struct ArenaResult {
    const s2c_card_pvp_battle& battle;
    std::int64_t attackerDamage = 0, defenderDamage = 0;
    std::function<void()> replay, exit;
};

void showArenaResult(Game& game, Node& scene, const ArenaResult& result);  // it stays until the scene ends
