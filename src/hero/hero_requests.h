#pragma once

#include "hero/hero_growth.h"

class Handlers;
class Player;

// What the player asks of his heroes. A request that the rules refuse isn't sent, and answers with what is missing;
// nothing changes before the server has agreed.
Missing request_hero_promote(Player& player, std::int64_t hero);
Missing request_hero_promote_star(Player& player, std::int64_t hero);
Missing request_hero_promote_potential(Player& player, std::int64_t hero, int feed);
Missing request_hero_wash_potential(Player& player, std::int64_t hero);  // proposes another split
Missing request_hero_save_potential(Player& player, std::int64_t hero);  // accepts it
void request_hero_guard(Player& player, std::int64_t hero, int hall);    // hall 0: he guards none any more
void request_hero_heal(Player& player, std::int64_t hero);

void registerHeroHandlers(Handlers& handlers, Player& player);
