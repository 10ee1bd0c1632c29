/*
 * Shows one clan with its card, its ranked members and a menu for each member other than the
 * player. `Refresh` draws a cached record at once; otherwise it shows a waiting text and sends a
 * request. The answer isn't read there: the page redraws when `ClanRecordArrived` names the clan
 * it shows. Answers can come after the page has turned to another clan, so they are checked
 * against `_idClan` first.
 */
#include <cstdint>
#include <vector>

#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "guild/clan_records.h"
#include "guild/donations.h"
#include "guild/rank_lookups.h"
#include "net/requests.h"
#include "player/player.h"
#include "ui/clan/clan_card.h"
#include "ui/clan/clan_frame.h"
#include "ui/clan/member_actions.h"
#include "ui/common/pieces/marks.h"

namespace {

// Two places won give gold, one lost gives red, and no change gives green.
Color colorOfTrend(int placesWon) {
    constexpr Color gold{255, 215, 0}, red{255, 0, 0}, green{0, 255, 0};
    return placesWon > 0 ? gold : placesWon < 0 ? red : green;
}

void SetMemberInfo(const Bind& row, const p_clan_member& member) {
    row.label("Label_GuildRank").setNumber(member.clan_idx);
    row.image("Image_Tendency").setPicture(GetRanklistTrendTexture(member.delta).picture);
    Label& trend = row("Label_Tendency_num");
    trend.setNumber(member.delta);
    trend.setTextColor(colorOfTrend(member.delta));
    showLeague(row("Panel_Cup"), member.trophy);
    row.label("AtlasLabel_PlayerLevel").setNumber(member.level);
    row.label("Label_PlayerName").setText(member.role_name);
    row.label("Label_JobTitle").setText(GetClanJobTitle(member.clan_job));
    row.label("Label_NumDonateSoldiers").setNumber(member.donate_num);
    row.label("Label_NumReceiveSoldiers").setNumber(member.recv_num);
    row.label("Label_TrophyCount").setNumber(member.trophy);
}

// One clan: its card, and its members by rank. It keeps what it shows, also when the record leaves the cache.
class VynClanUIPanel_LvClanInfo : public ClanPage {
public:
    explicit VynClanUIPanel_LvClanInfo(const ClanPageSetup& setup);
    void Refresh(const ShownClan& clan);
    static std::vector<ShownClan> examples(Game& game);

private:
    // The menu hangs on the windows' layer, not under this page, so closing the page wouldn't take
    // it along.
    void closed() override { menu_.hide(); }
    void showRecord(const QorGuildData& clan);
    void showWaiting(std::string_view text);
    void openMenu(std::size_t row);

    ListView& list_ = bind("ListView_Members");
    VynClanUiItem_ClanInfo card_{game, windows, frame, bind.widget("Panel_Card")};
    PopupMenu menu_{ui(), windows.layer()};
    std::int64_t _idClan = 0;
    // In the order of the rows, so that `openMenu` can use a row's number as the index.
    std::vector<p_clan_member> members_;
};

VynClanUIPanel_LvClanInfo::VynClanUIPanel_LvClanInfo(const ClanPageSetup& setup)
    : ClanPage(setup, "res/ui/newui/guild_clan_info.json") {
    // Until the first `Refresh` there is no clan, so the panel stays hidden behind an empty text.
    showWaiting("");
    menu_.letTouchesPass();
    list_.onRow = [this](std::size_t row) { openMenu(row); };
    const auto redraw = [this] {
        // Without a cached record nothing is redrawn, and the page stays as it is.
        if (const QorGuildData* record = GetGuildData(player(), _idClan)) showRecord(*record);
    };
    hear<ClanRecordArrived>([=, this](const ClanRecordArrived& arrived) {
        if (arrived.clanID == _idClan) redraw();
    });
    // This event is not matched to a clan; it redraws whichever one is shown, with the donation
    // counts in its rows.
    hear<TroopsDonated>([=](const auto&) { redraw(); });
}

void VynClanUIPanel_LvClanInfo::Refresh(const ShownClan& clan) {
    // An id of 0 names no clan and leaves the page untouched.
    if (!clan.id) return;
    // Only another clan starts at the top; refreshing the same one keeps the player's place in the
    // list.
    if (clan.id != _idClan) list_.scrollTo(0);
    _idClan = clan.id;
    if (const QorGuildData* record = GetGuildData(player(), clan.id)) return showRecord(*record);
    showWaiting("正在打听这个联盟…");
    // The refusal carries the id it was asked for, so a late one can't replace a clan opened
    // since. It is also bound to the page's `life`.
    game.requests->request(c2s_clan_basic_info{clan.id}).refused(life, [this, id = clan.id](int) {
        if (id == _idClan) showWaiting("这个联盟已经不在了");
    });
}

std::vector<ShownClan> VynClanUIPanel_LvClanInfo::examples(Game& game) {
    // Without a clan of one's own, id 1 serves as the example.
    const auto& own = game.MyPlayer->clanData;
    return {{own ? own->clan_id : 1}};
}

void VynClanUIPanel_LvClanInfo::showRecord(const QorGuildData& clan) {
    bind.widget("Label_Waiting").setVisible(false);
    bind.widget("Panel_Clan").setVisible(true);
    card_.SetGuildInfo(clan.info);
    members_.clear();
    // Members are copied, so the menu can still use them after the record has left the cache.
    for (const auto& [rank, member] : clan.GetSortedMemberList()) members_.push_back(member);
    list_.show(members_, &p_clan_member::role_id, [this](const p_clan_member& member, Widget& row) {
        // Marks the player's own row, provided that the row's root widget is a button.
        if (auto* button = dynamic_cast<Button*>(&row)) button->setSelected(member.role_id == player().pId);
        SetMemberInfo(Bind(ui(), row, tag), member);
    });
}

void VynClanUIPanel_LvClanInfo::showWaiting(std::string_view text) {
    bind.widget("Panel_Clan").setVisible(false);
    Label& waiting = bind("Label_Waiting");
    waiting.setText(text);
    waiting.setVisible(true);
}

void VynClanUIPanel_LvClanInfo::openMenu(std::size_t row) {
    const p_clan_member& member = members_[row];
    // The player's own row opens no menu.
    if (member.role_id == player().pId) return;
    // The menu isn't a child of the list, so it gets the row's centre in world coordinates.
    menu_.open(member.role_name, createMemberMenu(game, windows, frame, _idClan, member),
               list_.row(row)->worldBox().centre());
}

}  // namespace

// A frame keeps one page for each tag, so the player's own clan and a visited one get separate
// pages, each with its own list and scroll position.
void registerClanInfoPages(ClanPages& pages) {
    pages.add<VynClanUIPanel_LvClanInfo>(pageMyClan);
    pages.add<VynClanUIPanel_LvClanInfo>(pageLookClan);
}
