#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "messages/clan.h"
#include "ui/common/popup_menu.h"

class ClanFrame;
class Game;
class WindowHost;

// What the player can do with another one. Both close the windows.
void visitPlayer(Game& game, WindowHost& windows, std::int64_t id, const std::string& name);
void chatWithPlayer(Game& game, WindowHost& windows, std::int64_t id, const std::string& name);

// For a member of this clan: in the own one also what the player's job allows.
std::vector<MenuItem> createMemberMenu(Game& game, WindowHost& windows, ClanFrame& frame, std::int64_t clanId,
                                       const p_clan_member& member);
