/*
 * Shows a player's profile in a given place, with the head, the army and the heroes. The
 * constructor loads two layouts, puts the army's into the list of the head and keeps the page
 * hidden. `Refresh` asks the server, and the answer goes through `Update`, which fills the three
 * parts and makes the page visible. The buttons read `_roleID`, `_roleName` and `clanId_` only
 * when tapped, so they follow the latest values without being set up again.
 */
#include "ui/clan/profile_page.h"

#include <algorithm>
#include <map>

#include "config/tables.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "guild/clan_rules.h"
#include "messages/role.h"
#include "net/requests.h"
#include "player/player.h"
#include "ui/clan/member_actions.h"
#include "ui/clan/pages.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/unit_cells.h"
#include "ui/common/window.h"

namespace {

constexpr std::string_view headLayout = "res/ui/newui/guild_item_role_baseinfo.json";
constexpr std::string_view armyLayout = "res/ui/newui/guild_item_role_armyinfo.json";

// The player's heroes, then one of each kind that he hasn't won yet.
std::vector<HeroLook> SortHero(const std::vector<p_hero>& owned) {
    // Sorted by kind; a multimap, because several owned heroes may have the same one. A hero whose
    // type isn't in the table is left out.
    std::multimap<int, HeroLook> byKind;
    for (const p_hero& hero : owned)
        if (const HeroRow* row = g_CSVHashConfig.hero.find(hero.type_id))
            byKind.emplace(row->hero_type, heroLook(hero));
    std::map<int, int> missing;  // the first of its kind
    for (const HeroRow& row : g_CSVConfig.hero)
        if (!byKind.contains(row.hero_type)) {
            // `try_emplace` keeps an entry that is already there, and the next line lowers it to
            // the smallest id: rows 12 and 11 of one kind leave 11, whatever their order.
            const auto [first, isNew] = missing.try_emplace(row.hero_type, row.id);
            first->second = std::min(first->second, row.id);
        }
    std::vector<HeroLook> heroes;
    for (const auto& [kind, hero] : byKind) heroes.push_back(hero);
    for (const auto& [kind, type] : missing) heroes.push_back({.type = type});
    return heroes;
}

}  // namespace

ProfilePage::ProfilePage(Game& game, WindowHost& windows, Node& place)
    : game_(game),
      page_(game.host.ui.load(headLayout)),
      bind_(game.host.ui, *page_, headLayout),
      army_(game.host.ui.load(armyLayout)),
      _btnVisitPlayer(bind_("Button_VisitPlayer")),
      _btnChatPlayer(bind_("Button_PrivateChat")),
      _btnCheckClan(bind_("Button_CheckClan")) {
    ListView& list = bind_("ListView_Army");
    list.append(army_);
    place.add(page_).setPosition({place.size().width / 2, place.size().height / 2});
    // The smaller ratio lets the whole page fit undistorted: a page of 1200 x 500 in a place of
    // 600 x 400 is scaled by min(0.5, 0.8) = 0.5.
    page_->setScale(std::min(place.size().width / page_->size().width, place.size().height / page_->size().height));
    page_->setVisible(false);
    _btnVisitPlayer.onTap = [this, &windows] { visitPlayer(game_, windows, _roleID, _roleName); };
    _btnChatPlayer.onTap = [this, &windows] { chatWithPlayer(game_, windows, _roleID, _roleName); };
    _btnCheckClan.onTap = [this, &windows] { windows.openPage(lookAtClan(clanId_)); };
}

void ProfilePage::Refresh(std::int64_t id, const std::string& name) {
    _roleID = id;
    // Hidden until the answer arrives, so that the former player's data isn't taken for the new
    // one's.
    page_->setVisible(false);
    game_.requests->request(c2s_role_profile{id, name}).then(life_, [this](const s2c_role_profile& profile) {
        // An answer may be overtaken by a newer `Refresh`: after asking for 7 and then 8, the
        // answer for 7 no longer matches `_roleID` and is dropped.
        if (profile.base_info.role_id == _roleID) Update(profile);
    });
}

void ProfilePage::Update(const s2c_role_profile& profile) {
    showBase(profile.base_info);
    showArmy(profile.lab_info);
    showHeroes(profile.hero_lst);
    page_->setVisible(true);
}

void ProfilePage::showBase(const p_role_profile& base) {
    const auto say = [this](const char* name, std::string_view text) { bind_.label(name).setText(text); };
    say("AtlasLabel_LevelNum", std::to_string(base.level));
    say("Label_PlayerName", base.role_name);
    say("Label_PlayerID", "用户ID(" + base.label + ")");
    say("Label_CupNum", std::to_string(base.trophy));
    say("Label_AtkWinNum", std::to_string(base.attack_won));
    say("Label_DefWinNum", std::to_string(base.defence_won));
    say("Label_AssistNum", std::to_string(base.donate_num));
    say("Label_TackNum", std::to_string(base.recv_num));

    // A clan id of 0 or less means no clan: the clan's name and the job are then shown empty and
    // the button to the clan is hidden.
    const bool inClan = base.clan_id > 0, own = base.role_id == game_.MyPlayer->pId;
    clanId_ = base.clan_id;
    // Replaces the name given to `Refresh` as far as the buttons are concerned: visit and chat use
    // the one from the server.
    _roleName = base.role_name;
    showClanFlag(bind_("Panel_Clan"), base.clan_flag, inClan ? base.clan_name : "");
    say("Label_ClanJob", inClan ? GetClanJobTitle(base.clan_job) : "");
    _btnCheckClan.setVisible(inClan);
    // On the player's own profile there is nobody to visit or to chat with.
    _btnVisitPlayer.setVisible(!own);
    _btnChatPlayer.setVisible(!own);
}

void ProfilePage::showArmy(const std::vector<p_technology>& levels) {
    int place = 0;
    for (const int unit : profileUnits()) {
        const auto known = std::ranges::find(levels, unit, &p_technology::type);
        // A unit that the answer doesn't list counts as level 0, which the call below draws grey.
        const int level = known == levels.end() ? 0 : known->level;
        // Cells are numbered from 1 in the order of `profileUnits()`, so the layout needs a cell
        // for each of these units.
        const std::string cell = numbered("Image_Army", ++place);
        showTroop(Bind(game_.host.ui, *army_, armyLayout)(cell), {.type = unit, .level = level, .gray = level == 0});
    }
}

void ProfilePage::showHeroes(const std::vector<p_hero>& owned) {
    // The strip lies in the army's layout, so it needs a `Bind` of its own; `bind_` is made for
    // the head.
    ListView& strip = Bind(game_.host.ui, *army_, armyLayout)("ListView_Heroes");
    strip.show(SortHero(owned), &HeroLook::type, [](const HeroLook& hero, Widget& cell) { showHero(cell, hero); });
}
