#include <vector>

#include "game.h"
#include "game_manager.h"
#include "player/player.h"
#include "ui/clan/clan_frame.h"
#include "ui/common/profile_page.h"

namespace {

// The profile of the player or of anybody else.
class RoleInfoPage : public ClanPage {
public:
    explicit RoleInfoPage(const ClanPageSetup& setup) : ClanPage(setup, "res/ui/newui/guild_role_info.json") {
        profile_._btnCheckClan.onTap = [this] { frame.ShowPage(pageLookClan, {profile_.clanId()}); };
        profile_._btnVisitPlayer.onTap = [this] { visit(); };
    }

    void Refresh(const ShownRole& role) {
        role_ = role;
        profile_.Refresh(role.id, role.name);
    }
    static std::vector<ShownRole> examples(Game& game) { return {{game.MyPlayer->pId, game.MyPlayer->name}}; }

private:
    void visit() {
        windows.closeAll();
        game.Manager->entries.send_watch_person(role_.id, role_.name);
    }

    ProfilePage profile_{game, root()};
    ShownRole role_;
};

}  // namespace

void registerRoleInfoPages(ClanPages& pages) {
    pages.add<RoleInfoPage>(pageMyRoleInfo);
    pages.add<RoleInfoPage>(pageOtherRoleInfo);
}
