/*
 * Puts a ProfilePage into the clan window and registers this one page type under two ids. The id
 * and name of the role to show are passed straight on to the profile.
 */
#include <vector>

#include "game.h"
#include "player/player.h"
#include "ui/clan/clan_frame.h"
#include "ui/clan/profile_page.h"

namespace {

// The profile of the player or of anybody else.
class VynClanUIPanel_PlLvRoleInfo : public ClanPage {
public:
    explicit VynClanUIPanel_PlLvRoleInfo(const ClanPageSetup& setup)
        : ClanPage(setup, "res/ui/newui/guild_role_info.json") {
        // Reads clanId() at the tap, so it follows whichever role is shown by then.
        profile_._btnCheckClan.onTap = [this] { frame.ShowPage(pageMyClan, {profile_.clanId()}); };
    }

    void Refresh(const ShownRole& role) { profile_.Refresh(role.id, role.name); }
    static std::vector<ShownRole> examples(Game& game) { return {{game.MyPlayer->pId, game.MyPlayer->name}}; }

private:
    ProfilePage profile_{game, windows, root()};
};

}  // namespace

void registerRoleInfoPages(ClanPages& pages) {
    pages.add<VynClanUIPanel_PlLvRoleInfo>(pageMyRoleInfo);
    pages.add<VynClanUIPanel_PlLvRoleInfo>(pageOtherRoleInfo);
}
