#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "messages/clan.h"
#include "ui/common/pieces/popup_menu.h"

class ClanFrame;
class Game;
class Player;
class WindowHost;

// What the player can do with another one. Both close the windows.
void visitPlayer(Game& game, WindowHost& windows, std::int64_t id, const std::string& name);
void chatWithPlayer(Game& game, WindowHost& windows, std::int64_t id, const std::string& name);

MenuItem profileItem(ClanFrame& frame, const p_clan_member& member);
// A step up and a step down, as far as the player's job in this clan allows.
std::vector<MenuItem> jobChanges(Player& player, std::int64_t clanId, const p_clan_member& member);

// The menu for a member of a clan; in the own clan it also has what the player's job allows.
std::vector<MenuItem> createMemberMenu(Game& game, WindowHost& windows, ClanFrame& frame, std::int64_t clanId,
                                       const p_clan_member& member);
