/*
 * Lists the members of one side of a war, with their attacks and defences, below the card of their
 * clan. Two sources feed it: the war's roster, read anew through side() at each refresh, and the
 * clan's record, which fetchClan copies into clan_. Refresh chooses the side and forgets the clan,
 * refresh then fetches that clan, and the rows stay empty until clanIsKnown_ is set. An arriving
 * record or a refused request marks the page stale, so that refresh runs again with what is now
 * known.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "guild/clan_records.h"
#include "guild/war/war_messages.h"
#include "net/requests.h"
#include "player/player.h"
#include "ui/clan/clan_card.h"
#include "ui/clan/clan_frame.h"
#include "ui/clan/member_actions.h"
#include "ui/clan_war/war_windows.h"
#include "ui/common/pieces/marks.h"

namespace {

struct RosterRow {
    int number = 0;
    p_war_member member;
    std::vector<p_war_event> attacks;
    int defences = 0, held = 0;
};

// Numbers the rows from 1 in the roster's sorted order, as each row takes the count of those
// before it plus one. The member's record and attacks are copied. Each role in the sorted roster
// must have a member record, because the result of GetMemberInfo is dereferenced unchecked.
std::vector<RosterRow> rowsOf(const WarSide& side) {
    std::vector<RosterRow> rows;
    for (const auto& [place, role] : side.GetMemberSorted()) {
        // A defence is held if the attack won no star: defences of 0, 2 and 0 stars give 2 held of
        // 3, shown as 2/3.
        const auto attacks = side.GetAttackEvent(role), defences = side.GetDefenseEvent(role);
        rows.push_back({.number = static_cast<int>(rows.size()) + 1,
                        .member = *side.GetMemberInfo(role),
                        .attacks = {attacks.begin(), attacks.end()},
                        .defences = static_cast<int>(defences.size()),
                        .held = static_cast<int>(std::ranges::count(defences, 0, &p_war_event::star))});
    }
    return rows;
}

// `which` is a place counted from 0, not an attack that must exist: a member with one attack fills
// place 0, and place 1 is shown as unused.
void showAttack(const Bind& cell, const std::vector<p_war_event>& attacks, std::size_t which) {
    const bool made = which < attacks.size();
    cell.label("Label_TargetName").setText(made ? attacks[which].defender_name : "未使用");
    cell.widget("Panel_Result").setVisible(made);
    cell.widget("Image_Unused").setVisible(!made);
    // Nothing below may run for an unused place, as it would index past the end of `attacks`.
    if (!made) return;
    showStars(cell("Panel_Stars"), attacks[which].star);
    cell.label("Label_Percent").setText(fmt::format("{}%", attacks[which].damage));
}

// Of a member who has left the clan, only the roster's name is known.
void showMember(const Bind& row, const p_war_member& member, const p_clan_member* inClan) {
    row.label("Label_PlayerName").setText(inClan ? inClan->role_name : member.name);
    row.label("Label_JobTitle").setText(inClan ? GetClanJobTitle(inClan->clan_job) : "已离开");
    row.widget("Panel_Trophy").setVisible(inClan != nullptr);
    row.label("Label_PlayerLevel").setText(inClan ? std::to_string(inClan->level) : "?");
    if (inClan) row.label("Label_TrophyCount").setNumber(inClan->trophy);
}

// One side of a war: its clan's card, and what each member has done, in the order of the map.
class VynClanUIPanel_LvWarAttackEvent : public ClanPage {
public:
    explicit VynClanUIPanel_LvWarAttackEvent(const ClanPageSetup& setup);
    void Refresh(const ShownWarSide& side);
    static std::vector<ShownWarSide> examples(Game& game) { return {{exampleWar(game)}}; }

private:
    void refresh() override;
    // The menu is placed in the windows' layer, not in this page's layout, so it has to be hidden
    // along with the page.
    void closed() override { menu_.hide(); }
    const WarSide* side() const;
    void fetchClan(std::int64_t id);
    void openMenu(std::size_t row);

    ListView& list_ = bind("ListView_Members");
    VynClanUiItem_ClanInfo card_{game, windows, frame, bind.widget("Panel_Card")};
    PopupMenu menu_{ui(), windows.layer()};
    ShownWarSide shown_;
    // The clan that fetchClan last looked for. It stays set after the record has come, which keeps
    // refresh from fetching the same clan again at every redraw.
    std::optional<std::int64_t> _idClanWaiting;
    QorGuildData clan_;  // a copy, as the record leaves the cache; empty for a clan that is no more
    // True once the question is settled, be it with a record in clan_, by a refusal or by a clan
    // id of 0.
    bool clanIsKnown_ = false;
    // The rows as last handed to the list. openMenu looks up a tapped row here by its index, so
    // both must change together.
    std::vector<RosterRow> rows_;
};

VynClanUIPanel_LvWarAttackEvent::VynClanUIPanel_LvWarAttackEvent(const ClanPageSetup& setup)
    : ClanPage(setup, "res/ui/newui/guild_war_roster.json") {
    follow({Topic::ClanWar});
    menu_.letTouchesPass();
    list_.onRow = [this](std::size_t row) { openMenu(row); };
    hear<ClanRecordArrived>([this](const ClanRecordArrived& arrived) {
        // An answer about a clan that is no longer on show is ignored; an empty optional equals no
        // id.
        if (arrived.clanID == _idClanWaiting) fetchClan(arrived.clanID);
    });
}

void VynClanUIPanel_LvWarAttackEvent::Refresh(const ShownWarSide& side) {
    // Keeps the place in the list when the same side of the same war is shown again.
    if (side.warId != shown_.warId || side.own != shown_.own) list_.scrollTo(0);
    shown_ = side;
    // An empty id differs from any clan's, so the next refresh fetches the clan again, even for
    // the same side.
    _idClanWaiting.reset();
    requestMissingRosters(player(), side.warId);
    markStale();
}

// Null while the war has no record. The pointer leads into that record, so callers ask for it anew
// instead of keeping it.
const WarSide* VynClanUIPanel_LvWarAttackEvent::side() const {
    const QorGuildWarData* war = GetClanWarData(player(), shown_.warId);
    if (!war) return nullptr;
    return shown_.own ? &war->myClan : &war->enemyClan;
}

// Takes the clan from the records if it is there, and requests it otherwise. Runs a second time
// for the same id when the record arrives, and then finds it.
void VynClanUIPanel_LvWarAttackEvent::fetchClan(std::int64_t id) {
    const QorGuildData* record = GetGuildData(player(), id);
    // Set before the request, because the arrival and the refusal are both matched against it.
    _idClanWaiting = id;
    clan_ = record ? *record : QorGuildData{};
    clanIsKnown_ = record || !id;
    markStale();
    if (clanIsKnown_) return;
    game.requests->request(c2s_clan_basic_info{id}).refused(life, [this, id](int) {
        // A refusal settles the matter only for the clan still on show: clan_ is empty by then,
        // and the page says that the clan is gone.
        if (id == _idClanWaiting) clanIsKnown_ = true;
        markStale();
    });
}

void VynClanUIPanel_LvWarAttackEvent::refresh() {
    const WarSide* shown = side();
    // fetchClan marks the page stale during a refresh, but the ids are equal in the next one, so
    // this does not go on for ever.
    if (shown && shown->info.clan_id != _idClanWaiting) fetchClan(shown->info.clan_id);
    // Ready without a card is the case of a clan that no longer exists: clan_ is empty and its ID
    // is 0, yet the roster of the war can still be listed.
    const bool ready = shown && clanIsKnown_, hasCard = ready && clan_.info.ID;
    bind.widget("Panel_Clan").setVisible(ready);
    bind.widget("Label_Waiting").setVisible(!ready);
    bind.widget("Panel_Card").setVisible(hasCard);
    bind.widget("Panel_Gone").setVisible(!hasCard);
    if (hasCard) card_.SetGuildInfo(clan_.info);

    rows_ = ready ? rowsOf(*shown) : std::vector<RosterRow>{};
    list_.show(rows_, &RosterRow::number, [this](const RosterRow& each, Widget& widget) {
        if (auto* button = dynamic_cast<Button*>(&widget)) button->setSelected(each.member.role_id == player().pId);
        const Bind row(ui(), widget, tag);
        row.label("Label_GuildRank").setNumber(each.number);
        // Null for someone on the war's roster who is not in the clan now, and for everyone if
        // clan_ is empty; showMember then falls back on the roster.
        showMember(row, each.member, clan_.FindMemberInfo(each.member.role_id));
        showAttack(row.below("Panel_AttackTargetFirst"), each.attacks, 0);
        showAttack(row.below("Panel_AttackTargetSecond"), each.attacks, 1);
        row.label("Label_Defense").setText(fmt::format("{}/{}", each.held, each.defences));
    });
}

void VynClanUIPanel_LvWarAttackEvent::openMenu(std::size_t row) {
    const p_clan_member* member = clan_.FindMemberInfo(rows_[row].member.role_id);
    // No menu for the player's own row, nor for a member without a clan record, since the items
    // need one.
    if (!member || member->role_id == player().pId) return;
    // The item captures the role's id and not `member`, which points into clan_ and would dangle
    // once another record is copied there.
    std::vector<MenuItem> items{profileItem(frame, *member), {"在地图中显示", [this, id = member->role_id] {
                                                                  showWarBase(game, windows, shown_.warId, id);
                                                              }}};
    for (MenuItem& change : jobChanges(player(), clan_.info.ID, *member)) items.push_back(std::move(change));
    menu_.open(member->role_name, std::move(items), list_.row(row)->worldBox().centre());
}

}  // namespace

// Both page names get the same class; which side appears is told by the ShownWarSide given to
// Refresh, not by the name.
void registerWarRosterPages(ClanPages& pages) {
    pages.add<VynClanUIPanel_LvWarAttackEvent>(pageWarMyClan);
    pages.add<VynClanUIPanel_LvWarAttackEvent>(pageWarEnemyClan);
}
