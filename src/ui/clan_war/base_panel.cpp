/*
 * Shows one base of a clan war on one of four pages, chosen by the day and the side.
 * SetPanelDataByIndex() stores the selection and brings the panel up; refresh() then looks up the
 * war and the member, fills the fitting page, and hides the panel if either is missing. The
 * selection is kept as ids rather than pointers, so the buttons act on whatever is selected when
 * they are tapped. Moving to a neighbour is left to onStep, which gets the new index.
 */
#include "ui/clan_war/base_panel.h"

#include <fmt/format.h>

#include <array>
#include <string_view>

#include "common/level_row.h"
#include "config/tables.h"
#include "engine/node/action.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "guild/war/war_messages.h"
#include "guild/war/war_rights.h"
#include "player/player.h"
#include "ui/clan_war/pages.h"
#include "ui/clan_war/scene_panel.h"
#include "ui/clan_war/war_ways.h"
#include "ui/common/dialogs.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/unit_cells.h"
#include "ui/common/window_registry.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/gw_warmap.json";
constexpr std::string_view prepareAllie = "Panel_PrepareDayAllie", prepareEnemy = "Panel_PrepareDayEnemy",
                           warAllie = "Panel_WarDayTAllie", warEnemy = "Panel_WarDayTEnemy";
constexpr std::array pages{prepareAllie, prepareEnemy, warAllie, warEnemy};

// Any state other than statePrepare gets a war page, so the attacks can still be seen once the
// fighting is over.
std::string_view pageFor(int state, TblShowClanType side) {
    if (state == statePrepare) return side == clanType_Allie ? prepareAllie : prepareEnemy;
    return side == clanType_Allie ? warAllie : warEnemy;
}

// None leaves the switch and gets the ordinary title of the attack button; the other reasons
// replace it.
const char* wordsFor(NoWarAttack reason) {
    switch (reason) {
        case NoWarAttack::None: break;
        case NoWarAttack::NotBattleDay: return "战斗已结束";
        case NoWarAttack::NotOnRoster: return "你没有参战";
        case NoWarAttack::NoneLeft: return "次数已用完";
        case NoWarAttack::BaseTaken: return "已被攻打两次";
    }
    return "进攻";
}

// Fills the part "war_base_attack".
void SetControlInfo(const Bind& block, std::string_view name, int damage, int stars) {
    block.label("Label_Who").setText(name);
    block.label("Label_Damage").setText(fmt::format("{}%", damage));
    // A damage of 0 shows no percentage, which also suits the blocks of attacks not yet made.
    block.widget("Label_Damage").setVisible(damage > 0);
    showStars(block("Panel_Stars"), stars);
}

// False: nobody has attacked the base, and the block is hidden.
bool showBestAttack(const Bind& page, std::string_view block, const p_war_event* best) {
    page.widget(block).setVisible(best != nullptr);
    page.widget("Panel_Untouched").setVisible(!best);
    if (best) SetControlInfo(page.below(block), best->attacker_name, best->damage, best->star);
    return best != nullptr;
}

}  // namespace

// place_ is read here, before the panel is ever moved. Taken later, it could be a point halfway
// through the rise.
QoRUIGuildWarPanelTarget::QoRUIGuildWarPanelTarget(Game& game, Widget& root)
    : game_(game), root_(root), bind_(game.host.ui, root, layout), place_(root.position()) {
    bind_.widget("Button_Forward").onTap = [this] { step(-1); };
    bind_.widget("Button_Next").onTap = [this] { step(1); };
    bind_.widget("Button_Reinforce").onTap = [this] { reinforce(); };
    bind_.widget("Button_Attack").onTap = [this] { attackWarBase(game_, _curClanWarID, _curSelectRoleID); };
    // Each page has its own scout button, so the same deed is bound four times.
    for (const std::string_view page : pages)
        bind_.below(page).widget("Button_Scout").onTap = [this] {
            scoutWarBase(game_, _curClanWarID, _curSelectRoleID);
        };
    for (const std::string_view page : {warAllie, warEnemy})
        bind_.below(page).widget("Button_Replay").onTap = [this] { CommunalReplayBattle(); };
    hide();
}

// Null when no such war is known; the callers test for that.
const QorGuildWarData* QoRUIGuildWarPanelTarget::shownWar() const {
    return GetClanWarData(*game_.MyPlayer, _curClanWarID);
}

void QoRUIGuildWarPanelTarget::SetPanelDataByIndex(int state, TblShowClanType side, std::int64_t warId, int index) {
    state_ = state;
    side_ = side;
    // Must be set before shownWar(), which looks the war up by this id.
    _curClanWarID = warId;
    const QorGuildWarData* war = shownWar();
    if (!war || !isMatched(state)) return hide();
    // Indexes start at 1. One without a member isn't caught here: refresh() finds nobody and hides
    // the panel.
    _curSelectRoleID = (side == clanType_Allie ? war->myClan : war->enemyClan).GetMemberIdByIndex(index);
    // Only a hidden panel rises; going from base to base just changes what it shows. It starts one
    // panel height away from its place: with place_ at y 0 and a height of 300, at y -300.
    if (!root_.visible()) {
        root_.setVisible(true);
        root_.setPosition(place_ - Vec2{0, root_.size().height});
        root_.run(moveTo(0.2f, place_).eased(Ease::Out), "rise");
    }
    refresh();
}

// Clears the ids too, so no base stays selected behind a hidden panel.
void QoRUIGuildWarPanelTarget::hide() {
    _curClanWarID = 0;
    _curSelectRoleID = 0;
    root_.setVisible(false);
}

void QoRUIGuildWarPanelTarget::refresh() {
    const QorGuildWarData* war = shownWar();
    const p_war_member* member = war ? war->GetClanMemberInfo(_curSelectRoleID) : nullptr;
    // The war or the member may be gone since the base was selected.
    if (!member) return hide();
    const std::string_view shown = pageFor(state_, side_);
    for (const std::string_view each : pages) bind_.widget(each).setVisible(each == shown);
    const Bind page = bind_.below(shown);
    page.label("Label_TargetName").setText(fmt::format("{}.{}", member->idx, member->name));
    // For prepareEnemy nothing is filled in beyond the name above.
    if (shown == prepareAllie) UpdatePanel_PrepareDayAllie(page, *war);
    if (shown == warAllie) UpdatePanel_WarDayAllie(page, *war);
    if (shown == warEnemy) UpdatePanel_WarDayEnemy(page, *war);
}

void QoRUIGuildWarPanelTarget::UpdatePanel_PrepareDayAllie(const Bind& page, const QorGuildWarData& war) {
    const Player& player = *game_.MyPlayer;
    const p_war_castle* known = war.GetMyClanDonateInfo(_curSelectRoleID);
    // An empty castle stands in for an unknown one, so the lines below need no test for null. The
    // count is then left blank and the default plea is shown.
    const p_war_castle castle = known ? *known : p_war_castle{};
    const int used = housingIn(player, castle);
    page.label("Label_ReinforceWord")
        .setText(castle.request_msg.empty() ? "救命啊！我需要增援部队！" : castle.request_msg);
    page.label("Label_Reinforce").setText(known ? fmt::format("{}/{}", used, castle.capacity) : "");
    ProgressBar& bar = page("ProgressBar_Reinforce");
    bar.setShare(used, castle.capacity);

    page.widget("Label_NoTroops").setVisible(castle.castle_troops.empty());
    ListView& list = page("ListView_CastleArmy");
    // The key joins donor, type and level, because the donor alone wouldn't tell apart two kinds
    // from the same player: type 2 at level 3 from role 7 gives "7 2 3".
    list.show(
        castle.castle_troops,
        [](const p_donated_troop& troop) {
            return fmt::format("{} {} {}", troop.donate_role_id, troop.type, troop.level);
        },
        [this](const p_donated_troop& troop, Widget& cell) { showCastleTroop(troop, cell); });

    Button& button = page("Button_Reinforce");
    button.setTitle(_curSelectRoleID == player.pId ? "请求增援" : "捐兵");
    // An unknown castle counts as having room. A known one with 20 of 25 places used leaves the
    // button usable, one with 25 of 25 doesn't.
    setUsable(button, (!known || used < castle.capacity) && war.IsMyClanMember(player.pId));
}

void QoRUIGuildWarPanelTarget::showCastleTroop(const p_donated_troop& troop, Widget& cell) {
    const Bind parts(game_.host.ui, cell, layout);
    showTroop(parts("troop"), {.type = troop.type, .level = troop.level, .count = troop.num});
    Widget& remove = parts("Button_delete");
    // Troops can be removed only from the player's own castle.
    remove.setVisible(_curSelectRoleID == game_.MyPlayer->pId);
    // troop is copied, because the castle it comes from is a local of
    // UpdatePanel_PrepareDayAllie() and is gone by the time of the tap.
    remove.onTap = [this, troop] { askToKick(troop.type, troop.level); };
}

void QoRUIGuildWarPanelTarget::UpdatePanel_WarDayAllie(const Bind& page, const QorGuildWarData& war) {
    showAttacks(page, war);
    const bool attacked =
        showBestAttack(page, "Panel_BestUnderAttack", war.GetDefenseEvent_BestAttack(_curSelectRoleID));
    page.widget("Button_Replay").setVisible(attacked);
}

void QoRUIGuildWarPanelTarget::UpdatePanel_WarDayEnemy(const Bind& page, const QorGuildWarData& war) {
    const Player& player = *game_.MyPlayer;
    showAttacks(page, war);
    showBestAttack(page, "Panel_BestAttack", war.GetDefenseEvent_BestAttack(_curSelectRoleID));
    showWarReward(page.below("Panel_WinReward"), war.CalculateExtraRewardNum(_curSelectRoleID));

    NoWarAttack reason = whyNoWarAttack(war, player.pId, _curSelectRoleID, player.clock.unixSeconds());
    // The debug switch lifts whatever reason was found, but only in the fighting state. This has
    // to come before the title and the usability are set, as both follow from reason.
    if (state_ == stateFighting && player.of<QorClanWarDataManager>().DEBUG_SWITCH_LOCAL_CLAN_WAR)
        reason = NoWarAttack::None;
    Button& attack = page("Button_Attack");
    attack.setTitle(wordsFor(reason));
    setUsable(attack, reason == NoWarAttack::None);
}

// Fills both blocks each time, so nothing stays from the base shown before. After a single attack
// the first block tells of it and the second reads "未使用", without a percentage or stars.
void QoRUIGuildWarPanelTarget::showAttacks(const Bind& page, const QorGuildWarData& war) const {
    const auto attacks = war.GetAttackEvent(_curSelectRoleID);
    constexpr std::array blocks{"Panel_FirstAttack", "Panel_SecondAttack"};
    for (std::size_t i = 0; i < blocks.size(); ++i) {
        if (i < attacks.size())
            SetControlInfo(page.below(blocks[i]), attacks[i].defender_name, attacks[i].damage, attacks[i].star);
        else
            SetControlInfo(page.below(blocks[i]), "未使用", 0, 0);
    }
}

void QoRUIGuildWarPanelTarget::step(int by) {
    const QorGuildWarData* war = shownWar();
    const WarSide* side = war ? war->sideOf(_curSelectRoleID) : nullptr;
    if (!side) return;
    const int count = side->GetMemberNum();
    // idx counts from 1, so it is taken down to 0 for the remainder and back up afterwards. Adding
    // count keeps the sum from going negative, since % in C++ keeps the sign. Of 10 bases, -1 from
    // the first gives 9 % 10 + 1 = 10, and +1 from the last gives 20 % 10 + 1 = 1.
    onStep((side->GetMemberInfo(_curSelectRoleID)->idx - 1 + by + count) % count + 1);
}

// Matches the title that UpdatePanel_PrepareDayAllie() gives the button: ask at one's own base,
// give at another's.
void QoRUIGuildWarPanelTarget::reinforce() {
    if (_curSelectRoleID == game_.MyPlayer->pId)
        game_.g_UIMgr->openPage(war_request_ui);
    else
        game_.g_UIMgr->openPage(war_reinforce_ui, {_curSelectRoleID});
}

void QoRUIGuildWarPanelTarget::askToKick(int type, int level) {
    const SoldierRow* row = g_CSVHashConfig.soldier.find(levelRow(type, level));
    // Without a table row there is no name to ask about, so no question appears.
    if (!row) return;
    const std::string text = fmt::format("是否确定要踢除接收的捐兵【{}({}级)】？", row->name, level);
    // The deed holds the player and the kind of troop but not the panel, so it still concerns the
    // same troops if another base is selected meanwhile.
    game_.dialogs->showPopup({.title = "踢除捐兵", .text = text, .picture = getUnitIcon(type, level)},
                             [&player = *game_.MyPlayer, type, level] { kickWarTroop(player, type, level); });
}

// Looks the best attack up again at the tap; without one, nothing happens.
void QoRUIGuildWarPanelTarget::CommunalReplayBattle() {
    const QorGuildWarData* war = shownWar();
    if (const p_war_event* best = war ? war->GetDefenseEvent_BestAttack(_curSelectRoleID) : nullptr)
        watchWarAttack(game_, _curClanWarID, *best);
}
