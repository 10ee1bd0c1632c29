/*
 * Shows the profile of one player. Refresh() hides the page and asks the server; the answer fills
 * in the base data, the units and the heroes, and only then is the page shown. _roleID is the
 * player who was asked for last and decides which answers still count. The army layout is put into
 * the page's list once: later answers overwrite its unit cells but rebuild its strip of heroes.
 */
#include "ui/common/profile_page.h"

#include <algorithm>
#include <array>
#include <set>

#include "common/level_row.h"
#include "config/tables.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "hero/hero_config.h"
#include "messages/role.h"
#include "net/requests.h"
#include "player/player.h"
#include "ui/common/icons.h"

namespace {

constexpr std::string_view headLayout = "res/ui/newui/guild_item_role_baseinfo.json";
constexpr std::string_view armyLayout = "res/ui/newui/guild_item_role_armyinfo.json";
constexpr std::string_view heroLayout = "res/ui/newui/item_icon.json";
constexpr float heroScale = 0.8f, heroGap = 8;

// As their cells stand.
constexpr std::array units{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 100, 101, 102, 103, 105, 106, 5000, 5001, 5002, 5003, 5004};

const char* jobTitle(int job) {
    constexpr const char* titles[] = {"", "首领", "副首领", "长老", "成员"};
    // Jobs 1 to 4 have a title; 0 and anything out of range give an empty text instead of reading
    // past the array.
    return job > 0 && job < static_cast<int>(std::size(titles)) ? titles[job] : "";
}

struct ShownHero {
    int kind = 0, type = 0, color = 1, level = 0;  // level 0: the player lacks it
};

// Those that the player has, then one of each kind that is still to be won.
std::vector<ShownHero> SortHero(const std::vector<p_hero>& owned) {
    std::vector<ShownHero> heroes;
    std::set<int> kinds;
    // Heroes without a row in the table are left out, as createHeroIcon() uses the row unchecked.
    // Their kind isn't noted either.
    for (const p_hero& hero : owned)
        if (const HeroRow* row = g_CSVHashConfig.hero.find(hero.type_id)) {
            heroes.push_back({row->hero_type, row->id, hero.color, hero.level});
            kinds.insert(row->hero_type);
        }
    // Stable, so heroes of one kind keep the order in which they were sent.
    std::ranges::stable_sort(heroes, {}, &ShownHero::kind);
    std::map<int, int> missing;  // the first of its kind
    for (const HeroRow& row : g_CSVConfig.hero)
        if (!kinds.contains(row.hero_type)) {
            const auto [first, isNew] = missing.try_emplace(row.hero_type, row.id);
            // The lowest id wins, whatever the order of the table: for a kind with the rows 305,
            // 301 and 309, 305 is stored first and then replaced by 301. The map also sorts the
            // kinds.
            first->second = std::min(first->second, row.id);
        }
    // The colour and level that aren't given stay 1 and 0, and level 0 is what turns the icon
    // grey.
    for (const auto& [kind, type] : missing) heroes.push_back({kind, type});
    return heroes;
}

std::shared_ptr<Widget> createHeroIcon(Ui& ui, const ShownHero& hero) {
    auto icon = ui.load(heroLayout);
    const Bind bind(ui, *icon, heroLayout);
    ImageView &ground = bind("Image_RareBG"), &face = bind("Image_Icon"), &rim = bind("Image_Rim");
    ground.setPicture(GetHeroColorImage(hero.color));
    // Needs no check, because SortHero() passes on only ids that it has read from rows of heroes.
    face.setPicture(g_CSVHashConfig.hero.find(hero.type)->icon);
    rim.setPicture(GetHeroFrameImage(hero.color));
    Label &level = bind("Label_Level"), &count = bind("Label_Number");
    Widget& levelGround = bind("Image_Level");
    level.setNumber(hero.level);
    level.setVisible(hero.level > 0);
    levelGround.setVisible(hero.level > 0);
    count.setVisible(false);
    icon->setGray(hero.level == 0);
    icon->setScale(heroScale);
    return icon;
}

}  // namespace

ProfilePage::ProfilePage(Game& game, Node& place)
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
    page_->setVisible(false);
}

void ProfilePage::Refresh(std::int64_t id, const std::string& name) {
    // Set before the request is sent, since the answer is compared with it.
    _roleID = id;
    page_->setVisible(false);
    game_.requests->request(c2s_role_profile{id, name}).then(life_, [this](const s2c_role_profile& profile) {
        // If player 7 and then player 9 is asked for, a late answer about 7 finds 9 here and is
        // dropped, so it can't replace the page of 9.
        if (profile.base_info.role_id == _roleID) Update(profile);
    });
}

void ProfilePage::Update(const s2c_role_profile& profile) {
    showBase(profile.base_info);
    showArmy(profile.lab_info);
    showHeroes(profile.hero_lst);
    // Comes last, so that the former player's data is never seen beside the new.
    page_->setVisible(true);
}

void ProfilePage::showBase(const p_role_profile& base) {
    const auto say = [this](const char* name, const std::string& text) {
        Label& label = bind_(name);
        label.setText(text);
    };
    say("AtlasLabel_LevelNum", std::to_string(base.level));
    say("Label_PlayerName", base.role_name);
    say("Label_PlayerID", "用户ID(" + base.label + ")");
    say("Label_CupNum", std::to_string(base.trophy));
    say("Label_AtkWinNum", std::to_string(base.attack_won));
    say("Label_DefWinNum", std::to_string(base.defence_won));
    say("Label_AssistNum", std::to_string(base.donate_num));
    say("Label_TackNum", std::to_string(base.recv_num));

    const bool inClan = base.clan_id > 0, own = base.role_id == game_.MyPlayer->pId;
    const ClanFlagRow* flag = g_CSVHashConfig.clanflag.find(base.clan_flag);
    ImageView& logo = bind_("Image_ClanLogo");
    // An empty picture and empty texts are set on purpose for a player without a clan: the widgets
    // are reused and would still show the last player's clan.
    logo.setPicture(inClan && flag ? flag->path : "");
    say("Label_ClanName", inClan ? base.clan_name : "");
    say("Label_ClanJob", inClan ? jobTitle(base.clan_job) : "");
    _btnCheckClan.setVisible(inClan);
    // One can neither visit nor chat with oneself.
    _btnVisitPlayer.setVisible(!own);
    _btnChatPlayer.setVisible(!own);
}

void ProfilePage::showArmy(const std::vector<p_technology>& levels) {
    // The place in `units` picks the cell: units[0] goes to Image_Army1, and units[10], which is
    // 100, to Image_Army11. A change to the array must therefore match the cells of the layout.
    for (std::size_t i = 0; i < units.size(); ++i) {
        const int unit = units[i];
        const auto known = std::ranges::find(levels, unit, &p_technology::type);
        // A unit that the answer doesn't mention counts as level 0: it is grey and the ground of
        // its level is hidden, but a troop still gets its picture of level 1.
        const int level = known == levels.end() ? 0 : known->level;
        const Bind cell = Bind(game_.host.ui, *army_, armyLayout).below("Image_Army" + std::to_string(i + 1));
        ImageView& icon = cell("Image_Icon");
        icon.setPicture(isSpell(unit) ? getMagicIcon(unit) : getSoldierIcon(levelRow(unit, std::max(level, 1))));
        icon.setGray(level == 0);
        Widget& ground = cell("Image_Level");
        ground.setVisible(level > 0);
        Label& number = cell("Label_LevelNum");
        number.setNumber(level);
    }
}

void ProfilePage::showHeroes(const std::vector<p_hero>& owned) {
    Widget& strip = Bind(game_.host.ui, *army_, armyLayout)("Panel_HeroList");
    strip.removeAllChildren();
    float x = 0;
    for (const ShownHero& hero : SortHero(owned)) {
        Widget& icon = strip.add(createHeroIcon(game_.host.ui, hero));
        // With the anchor at the middle of the left edge, x is where the icon begins.
        icon.setAnchor({0, 0.5f});
        icon.setPosition({x, strip.size().height / 2});
        // The size is multiplied by the scale to get the width as drawn: icons 100 wide start at
        // 0, 88 and 176.
        x += icon.size().width * heroScale + heroGap;
    }
}
