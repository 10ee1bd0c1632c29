#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/lifetime.h"
#include "engine/layout/bind.h"
#include "engine/widget/button.h"

class Game;
class WindowHost;
struct p_hero;
struct p_role_profile;
struct p_technology;
struct s2c_role_profile;

// Who a player is: fame, clan, troops, heroes. Asked from the server each time it is shown for somebody; until the
// answer comes it is empty. A window gives it a place, which it fills, and may give its buttons other deeds.
class ProfilePage {
public:
    ProfilePage(Game& game, WindowHost& windows, Node& place);
    void Refresh(std::int64_t id, const std::string& name);
    std::int64_t clanId() const { return clanId_; }  // of the player who is shown; 0: none

private:
    void Update(const s2c_role_profile& profile);
    void showBase(const p_role_profile& base);
    void showArmy(const std::vector<p_technology>& levels);
    void showHeroes(const std::vector<p_hero>& owned);

    Game& game_;
    std::shared_ptr<Widget> page_;
    const Bind bind_;
    std::shared_ptr<Widget> army_;
    std::int64_t _roleID = 0, clanId_ = 0;
    std::string _roleName;

public:
    Button &_btnVisitPlayer, &_btnChatPlayer, &_btnCheckClan;  // seen only where they make sense

private:
    Lifetime life_;
};
