/*
 * Shows a clan's figures on a card and carries out what its buttons offer. `SetGuildInfo` stores
 * the clan's id, fills the labels and lets `showButtons` choose the buttons by the player's own
 * clan and job. Mail and editing look the job up again at the tap, so they go by the job held
 * then. Leaving and joining send their request only after a popup is confirmed.
 */
#include "ui/clan/clan_card.h"

#include <string>

#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "guild/clan_records.h"
#include "guild/clan_requests.h"
#include "player/player.h"
#include "ui/clan/clan_frame.h"
#include "ui/clan/pages.h"
#include "ui/common/dialogs.h"
#include "ui/common/icons.h"
#include "ui/common/tips.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/guild_item_guildinfo.json";

}  // namespace

// The card keeps references to the game, the windows and the frame, so these must outlive it.
VynClanUiItem_ClanInfo::VynClanUiItem_ClanInfo(Game& game, WindowHost& windows, ClanFrame& frame, Node& place)
    : game_(game), windows_(windows), card_(game.host.ui.load(layout)), bind_(game.host.ui, *card_, layout) {
    // Centred once, so `place` must already have its final size.
    place.add(card_).setPosition({place.size().width / 2, place.size().height / 2});
    bind_.button("Button_BattleRecord").onTap = [&frame] { frame.ShowPage(pageWarLog); };
    bind_.button("Button_SendMail").onTap = [this] { writeMail(); };
    bind_.button("Button_EditInfo").onTap = [this, &frame] {
        if (!mayEditClan(jobIn(*game_.MyPlayer, _clanID))) return game_.tips->showTips("只有首领和副首领才能编辑联盟");
        frame.ShowPage(pageEditInfo);
    };
    bind_.button("Button_Quit").onTap = [this] { quit(); };
    bind_.button("Button_Join").onTap = [this] { join(); };
}

void VynClanUiItem_ClanInfo::SetGuildInfo(const GuildInfo& clan) {
    _clanID = clan.ID;
    // An empty path leaves the present picture alone.
    if (const std::string flag = getClanFlagIcon(clan.Flag); !flag.empty())
        bind_.image("Image_GuildFlag").setPicture(flag);
    bind_.label("Label_GuildName").setText(clan.Name);
    bind_.label("Label_UniqueID").setText("#" + std::to_string(clan.UniqueID));
    bind_.label("Label_GuildDescription").setText(clan.Description.empty() ? "还没有公告。" : clan.Description);
    bind_.label("Label_TrophyNum").setNumber(clan.Trophies);
    bind_.label("Label_TimeOfWin").setNumber(clan.WinTimes);
    bind_.label("Label_MemberNum").setNumber(clan.MemberNum);
    bind_.label("Label_JoinType").setText(GetClanJoinType(clan.JoinType));
    bind_.label("Label_MinTrophyNum").setNumber(clan.JoinTrophies);
    bind_.label("Label_Frequency").setText(GetClanWarFrequency(clan.WarFrequency));
    bind_.label("Label_Location").setText(GetClanLocation(clan.Location));
    showButtons(clan);
}

// Mail and editing are grey for too low a job, and a tap says so.
void VynClanUiItem_ClanInfo::showButtons(const GuildInfo& clan) {
    const Player& player = *game_.MyPlayer;
    // The `&&` keeps the clan record from being read for a player who has no clan.
    const bool inClan = IsJoinGuild(player), own = inClan && GetMyClanData(player)->info.ID == clan.ID;
    for (const char* name : {"Button_BattleRecord", "Button_SendMail", "Button_EditInfo", "Button_Quit"})
        bind_.widget(name).setVisible(own);
    const int job = jobIn(player, clan.ID);
    // Grey only, not disabled: the tap must still get through to show its tip.
    bind_.widget("Button_SendMail").setGray(!maySendClanMail(job));
    bind_.widget("Button_EditInfo").setGray(!mayEditClan(job));

    Button& join = bind_("Button_Join");
    join.setVisible(!own);
    // Unlike mail and editing, this button is disabled too, since its title already gives the
    // reason.
    join.setEnabled(!inClan);
    join.setGray(inClan);
    // Being in a clan outweighs the join type; only a player without one sees whether joining
    // needs approval.
    join.setTitle(inClan ? "你已经有联盟了" : clan.JoinType == ON_APPROVAL ? "申请加入" : "加入");
}

void VynClanUiItem_ClanInfo::writeMail() {
    if (!maySendClanMail(jobIn(*game_.MyPlayer, _clanID))) return game_.tips->showTips("长老及以上才能发送联盟邮件");
    // Closing comes first, or the mail page would be closed along with the rest.
    windows_.closeAll();
    windows_.openPage(clan_mail_ui);
}

void VynClanUiItem_ClanInfo::quit() {
    // The popup isn't part of the card and may outlast it, so the answer is tied to `life_`.
    game_.dialogs->showPopup({popupText::hint, popupText::leaveClan},
                             whileAlive(life_, [this] { request_guild_resign(*game_.MyPlayer); }));
}

void VynClanUiItem_ClanInfo::join() {
    // Checked before the popup, so the player isn't asked about something that can't be done yet.
    if (!hasRebuiltCastle(*game_.MyPlayer)) return game_.tips->showTips(tipText::castleInRuins);
    game_.dialogs->showPopup({popupText::hint, popupText::joinClan},
                             whileAlive(life_, [this] { request_guild_join(*game_.MyPlayer, _clanID); }));
}
