/*
 * Wires the buttons around the village once, at construction, and afterwards only re-evaluates
 * them. The constructor binds taps to pages and gathers tables that pair a widget with a function
 * of the player: one tells whether a button is shown, another counts what waits behind it.
 * refresh() runs these tables against the player it is given. The tables hold references into the
 * bound layout and the tap handlers capture this object, so the layout must stay alive while it is
 * used, and the object must not move.
 */
#include "ui/hud/hud_buttons.h"

#include "config/tables.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "guideline/guide_line.h"
#include "player/building/building_rules.h"
#include "player/building/shop_goods.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "player/reward/activities.h"
#include "player/reward/rewards.h"
#include "player/reward/sign_in.h"
#include "player/reward/vip.h"
#include "player/reward/wheel.h"
#include "player/social/friends.h"
#include "player/social/mail.h"
#include "scene/layout/layout_slots.h"
#include "scene/village/village_commands.h"
#include "ui/clan/pages.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window.h"
#include "ui/common/window_effects.h"
#include "ui/hud/pages.h"
#include "ui/hud/quick_panel.h"
#include "ui/mail/pages.h"
#include "ui/mission/pages.h"
#include "ui/reward/pages.h"
#include "ui/search/pages.h"
#include "ui/shop/pages.h"
#include "ui/social/pages.h"

namespace {

int waitingVipAwards(const Player& player) { return static_cast<int>(player.of<Vip>().untakeVipAward.size()); }
// Only Claim::Ready counts; every other state gives 0, so this fits the badge table beside the
// true counts.
int waitingFirstPayment(const Player& player) { return firstPaymentClaim(player) == Claim::Ready ? 1 : 0; }
// At most 1: it tells whether today's sign can still be made, not how many days were missed.
int missingSigns(const Player& player) { return player.of<SignMgr>().canSignToday() ? 1 : 0; }

}  // namespace

HudButtons::HudButtons(Game& game, WindowHost& windows, const Bind& bind)
    : game_(game), windows_(windows), vip_(bind("Label_VIP")) {
    openPages(bind);
    guard(bind);
    countNews(bind);
    nameForGuide(bind);
    highlight(game, bind("Button_VIP"), HighlightKind::Gift, 0.75f);
    highlight(game, bind("Button_31"), HighlightKind::Gift, 0.75f);
}

void HudButtons::openPages(const Bind& bind) {
    struct Way {
        const char* button;
        Opening page;
    };
    // Each handler copies its page, because this table is gone once the loop ends. Two buttons may
    // lead to one page, as Btn_Mission and Button_92 do.
    for (const Way& way : std::initializer_list<Way>{
             {"Btn_AugWorker", shop_goods_ui.with({.category = SHOP_RESOURCES, .building = BUILDER_HUT})},
             {"Btn_AugShield", shop_goods_ui.with({.category = SHOP_MALL, .goods = SHIELD})},
             {"Btn_AugGem", shop_goods_ui.with({.category = SHOP_TREASURE})},
             {"Panel_MyLevel", role_ui},
             {"Btn_BuildShop", shop_ui},
             {"Btn_Mission", achieve_ui},
             {"Button_92", achieve_ui},
             {"Button_Active", active_sign_ui},
             {"Button_91", active_sign_ui},
             {"Button_90", activity_ui},
             {"Button_93", hero_message_ui},
             {"Button_94", equip_message_ui},
             {"Button_VIP", vip_ui},
             {"Button_31", first_charge_ui},
             {"Btn_System", wheel_ui},
             {"Btn_Message", message_ui.with(MailPage::Unread)},
             {"Button_world", world_rank_ui},
         }) {
        bind.widget(way.button).onTap = [this, page = way.page] { windows_.openPage(page); };
    }
    // These taps act on the game or the player as they are at that moment, so they can't stand in
    // the table of openings prepared above.
    bind.widget("Btn_Friend").onTap = [this] { send_friend_online(game_); };
    bind.widget("Btn_slave").onTap = [this] { openSlavePanel(game_); };
    bind.widget("Btn_Help").onTap = [this] { windows_.openPage(ownProfilePages(*game_.MyPlayer)); };
    bind.widget("Btn_BuildEditMade").onTap = [this] {
        endSelection(game_);
        getDataFromServer(game_, LayoutTab::Village);
    };
}

void HudButtons::guard(const Bind& bind) {
    // Turns a feature into a test on the player, so the rule itself stays in checkUIOpenState()
    // and is asked afresh at each refresh.
    const auto unlocked = [](Feature feature) {
        return [feature](const Player& player) { return checkUIOpenState(player, feature); };
    };
    guarded_ = std::vector<Guarded>{
        {bind("Button_VIP"), unlocked(Feature::Vip)},
        {bind("Button_93"), unlocked(Feature::Heroes)},
        {bind("Button_94"), unlocked(Feature::Equipment)},
        {bind("Btn_System"), unlocked(Feature::Wheel)},
        {bind("Btn_Friend"), unlocked(Feature::Friends)},
        {bind("Button_91"), unlocked(Feature::SignIn)},
        {bind("Btn_slave"), unlocked(Feature::Conquest)},
        {bind("Button_31"),
         [](const Player& player) {
             // This button can also disappear again: once firstCharge is set it is hidden,
             // whatever the player's level.
             return !player.of<Activities>().firstCharge && checkUIOpenState(player, Feature::FirstPayment);
         }},
    };
    // The places are noted as the layout has them, before closeUp() moves a button. It hands out
    // these same places each time, so repeated refreshes don't make the row drift.
    for (const char* name : {"Panel_22", "Panel_Offers"}) {
        Group& group = groups_.emplace_back();
        Widget& panel = bind(name);
        for (const auto& button : panel.children()) {
            group.buttons.push_back(button.get());
            group.places.push_back(button->position());
        }
    }
}

void HudButtons::countNews(const Bind& bind) {
    // Several buttons have a child with the same plain name, such as Image, so it is looked up
    // below its own button.
    const auto quick = [&](const char* button) { return bind.below(button); };
    // One figure may feed two badges, as getUntakeAwardNum does for Image_Mission_Warn and for the
    // Image below Button_92.
    badges_ = std::vector<Badge>{
        {bind("Image_shopwarn"), [](const Player& player) { return getFreeBuildCount(player); }},
        {bind("Image_92"), newsOfExpeditions},
        {bind("Image_90"), newsOfExpeditions},
        {bind("Image_msgwarn"), [](const Player& player) { return getNumUnread(player).total(); }},
        {bind("Image_friendwarn"), newsOfFriends},
        {bind("Image_Mission_Warn"), getUntakeAwardNum},
        {quick("Button_92")("Image"), getUntakeAwardNum},
        {quick("Button_90")("Image"), getActiveIconVisible},
        {bind("Image_systemwarn"), spinsWithoutGems},
        {quick("Button_VIP")("badge"), waitingVipAwards},
        {quick("Button_31")("badge"), waitingFirstPayment},
        {quick("Button_91")("Image"), missingSigns},
        {quick("Button_93")("Image"), newsOfHeroes},
        {quick("Button_94")("Image"), newsOfEquipment},
    };
}

void HudButtons::nameForGuide(const Bind& bind) {
    // The left names are the keys under which the guide finds a button, the right ones those of
    // the layout. A button renamed in the layout must keep its key.
    for (const auto& [name, button] : {std::pair{"ButtonShop", "Btn_BuildShop"},
                                       {"BtnWorkerSale", "Btn_AugWorker"},
                                       {"BtnMessage", "Btn_Message"},
                                       {"ButtonActivity", "Button_Active"},
                                       {"BtnTask", "Button_92"}}) {
        Widget& widget = bind(button);
        game_.g_GuideLine->setKeyNode(name, targetOf(widget));
    }
}

void HudButtons::refresh(const Player& player) {
    // Visibility comes first, because closeUp() reads it to decide which buttons take a place.
    for (const Guarded& guarded : guarded_) guarded.button.setVisible(guarded.isShown(player));
    for (const Group& group : groups_) closeUp(group);
    for (const Badge& badge : badges_) showBadge(badge.badge, badge.count(player));
    vip_.setText(player.of<Vip>().vipLevel > 0 ? "VIP" + std::to_string(player.of<Vip>().vipLevel) : "首充");
}

// Gives the noted places, in order, to the visible buttons only. With places A, B and C and the
// second button hidden, the first stays at A and the third moves to B; when the second returns,
// the third goes back to C. There is one place for each button, so the iterator can't run past the
// end.
void HudButtons::closeUp(const Group& group) {
    auto place = group.places.begin();
    for (Node* button : group.buttons)
        if (button->visible()) button->setPosition(*place++);
}

// The thresholds are inclusive. Player level decides, except for SignIn and Conquest, which go by
// the town hall. A player of level 4 with a town hall of level 2 has Vip, FirstPayment, Friends,
// Wheel and SignIn, but not yet Heroes, Equipment or Conquest.
bool checkUIOpenState(const Player& player, Feature feature) {
    switch (feature) {
        case Feature::Vip:
        case Feature::FirstPayment: return player.lev >= 2;
        case Feature::Friends: return player.lev >= 3;
        case Feature::Wheel: return player.lev >= 4;
        case Feature::Heroes: return player.lev >= 5;
        case Feature::Equipment: return player.lev >= 6;
        case Feature::SignIn: return player.buildModel.townHallLevel() >= 2;
        case Feature::Conquest: return player.buildModel.townHallLevel() >= 3;
    }
    // Reached only by a value outside the enumeration. Leaving out a default case lets compilers
    // warn when a new feature isn't handled.
    return false;
}
