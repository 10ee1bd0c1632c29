#pragma once

#include <cstdint>
#include <memory>

#include "core/lifetime.h"
#include "engine/layout/bind.h"

class ClanFrame;
class Game;
class WindowHost;
struct GuildInfo;

// A clan's card, 420 x 524: its figures, and what the player may do with it. A page gives it its place.
class VynClanUiItem_ClanInfo {
public:
    VynClanUiItem_ClanInfo(Game& game, WindowHost& windows, ClanFrame& frame, Node& place);
    void SetGuildInfo(const GuildInfo& clan);

private:
    void showButtons(const GuildInfo& clan);
    void writeMail();
    void quit();
    void join();

    Game& game_;
    WindowHost& windows_;
    std::shared_ptr<Widget> card_;
    const Bind bind_;
    std::int64_t _clanID = 0;
    Lifetime life_;
};
