/*
 * One form class serves two pages: it founds a clan for gold, or changes the settings of the
 * player's own clan. `Refresh` fills the fields, and the flag and location pickers report their
 * choice through callbacks that update `flag_` and `location_`. Both ways of sending collect the
 * form through `withSettings`, so a setting added there reaches both requests. Founding checks the
 * price first, then forbidden words, then the name.
 */
#include <string>

#include "config/design_config.h"
#include "config/tables.h"
#include "core/text.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/text_field.h"
#include "game.h"
#include "guild/clan_records.h"
#include "guild/clan_requests.h"
#include "net/requests.h"
#include "player/player.h"
#include "ui/clan/clan_form.h"
#include "ui/clan/clan_frame.h"
#include "ui/common/dialogs.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/remedy.h"
#include "ui/common/tips.h"

namespace {

// Used for the price on the button as well as for the check in `create`, so that the two can't
// differ.
Cost priceOfClan() { return {GOLD, g_DesignConfig.clan_create_expend_money}; }

// The form of a clan: empty for founding one, or filled with the settings of the own one.
class VynClanUIPanel_cpCreateClan : public ClanPage {
public:
    explicit VynClanUIPanel_cpCreateClan(const ClanPageSetup& setup);
    void Refresh();

private:
    // Not to be confused with `Refresh`, which fills the whole form: this one only checks the name
    // again and leaves what has been typed.
    void refresh() override { watchName(); }
    void closed() override;
    // Fixed for the life of the page, since `tag` is const; that is why the constructor can settle
    // once which button is visible.
    bool founds() const { return tag == pageCreateClan.tag; }
    void watchName();
    void SetImageFlag(int flag);
    void ChangeLocation(int location);

    void create();
    void SendMsg_request_guild_create(const std::string& name);
    void SendMsg_request_guild_modify_info();
    template <class Request>
    Request withSettings(Request request) const;

    TextField& name_ = bind("TextField_GuildName");
    TextField& description_ = bind("TextField_Description");
    Button& create_ = bind("Button_Create");
    Stepper joinType_{bind, {"Button_Type_Left", "Button_Type_Right", "Label_Type"}, {ANYONE, NOBODY}, GetClanJoinType};
    Stepper trophies_{bind, {"Button_Cup_Left", "Button_Cup_Right", "Label_MinTrophies"}, trophiesRange()};
    Stepper frequency_{bind,
                       {"Button_Frequency_Left", "Button_Frequency_Right", "Label_BattleFrequency"},
                       frequencyRange(),
                       GetClanWarFrequency};
    int flag_ = 1, location_ = 1;
};

VynClanUIPanel_cpCreateClan::VynClanUIPanel_cpCreateClan(const ClanPageSetup& setup)
    : ClanPage(setup, "res/ui/newui/rf_guild_panel_create_clan.json") {
    // `withSettings` puts no name into a request, so while editing the field only shows the name.
    name_.setEnabled(founds());
    name_.setGray(!founds());
    name_.onChange = [this] { watchName(); };
    description_.setMaxLength(longestAnnouncement);
    bind.widget("Panel_EditZone1").setVisible(founds());
    create_.setVisible(founds());
    create_.onTap = [this] { create(); };
    Button& save = bind("Button_Save");
    save.setVisible(!founds());
    save.onTap = [this] { SendMsg_request_guild_modify_info(); };
    bind.button("Button_BrowseFlag").onTap = [this] {
        // The current flag goes along to be marked in the list. The callback refers to this page,
        // which therefore has to live on while the picker is shown.
        frame.ShowPage(pageFlag, {flag_, [this](int flag) { SetImageFlag(flag); }});
    };
    bind.button("Button_BrowseLocation").onTap = [this] {
        // `false` means that this isn't for a search, so the picker leaves out the rows below
        // `firstRealLocation`.
        frame.ShowPage(pageLocation, {false, location_, [this](int location) { ChangeLocation(location); }});
    };
    // The player's gold can change while the form is open, for instance by the purchase offered in
    // `create`; the price is then shown anew.
    hear<Changed>([this](const Changed& change) {
        if (change.topic == Topic::Account) showPrice(create_, priceOfClan(), player());
    });
}

void VynClanUIPanel_cpCreateClan::Refresh() {
    const QorGuildData* own = founds() ? nullptr : GetMyClanData(player());
    // Copies the settings, or takes the defaults of `GuildInfo` when founding and also when the
    // own clan's record isn't there.
    const GuildInfo clan = own ? own->info : GuildInfo{};
    name_.setText(clan.Name);
    description_.setText(clan.Description);
    SetImageFlag(clan.Flag);
    joinType_.set(clan.JoinType);
    trophies_.set(clan.JoinTrophies);
    frequency_.set(clan.WarFrequency);
    ChangeLocation(clan.Location);
    showPrice(create_, priceOfClan(), player());
}

void VynClanUIPanel_cpCreateClan::closed() {
    name_.stopWriting();
    description_.stopWriting();
}

void VynClanUIPanel_cpCreateClan::watchName() {
    // Blanks alone are no name: three spaces are trimmed to an empty text and the button stays
    // grey.
    const bool named = !trimmed(name_.text()).empty();
    create_.setEnabled(named);
    create_.setGray(!named);
    bind.label("Label_Hint").setText(named ? "创建后你就是首领。联盟名称不能再更改。" : "先给你的联盟起个名字吧。");
}

void VynClanUIPanel_cpCreateClan::SetImageFlag(int flag) {
    // The id is passed through `knownFlag` before it is stored, so the picture and the request use
    // the same value.
    flag_ = knownFlag(flag);
    bind.image("Image_Flag").setPicture(getClanFlagIcon(flag_));
}

void VynClanUIPanel_cpCreateClan::ChangeLocation(int location) {
    // As with the flag, what is stored and later sent is the result of `knownLocation`, not the
    // raw argument.
    location_ = knownLocation(location);
    bind.label("Label_GuildLocation").setText(GetClanLocation(location_));
}

// Buying the missing gold doesn't found the clan yet: the player presses again.
void VynClanUIPanel_cpCreateClan::create() {
    // Short of gold, the method ends here: neither the words nor the name are checked and nothing
    // is sent.
    if (const Missing missing = checkResourseEnough(player(), priceOfClan()))
        return offerResource(game, "购买资源吗?", missing, {[] { return Missing{}; }, {TO_FOUND_CLAN, 1}});
    // Trimmed as in `watchName`, so the name that is checked and sent is the one that enabled the
    // button.
    const std::string name(trimmed(name_.text()));
    if (!g_WordFilter.isClean(name) || !g_WordFilter.isClean(description_.text()))
        return game.dialogs->showMBox(popupText::hint, popupText::forbiddenWords);
    SendMsg_request_guild_create(name);
    name_.setText("");
    description_.setText("");
}

// Fits any request type with these six fields. The request is taken by value and returned, so what
// the caller has set before, such as `name`, is kept.
template <class Request>
Request VynClanUIPanel_cpCreateClan::withSettings(Request request) const {
    request.flag = flag_;
    request.announce = trimmed(description_.text());
    request.join_type = joinType_.value();
    request.require_trophy = trophies_.value();
    request.war_freq = frequency_.value();
    request.location = location_;
    return request;
}

void VynClanUIPanel_cpCreateClan::SendMsg_request_guild_create(const std::string& name) {
    // The returned text is both verdict and message: empty means that the name will do, otherwise
    // it is shown as a tip and no request is made.
    if (const std::string_view fault = faultOfClanName(name); !fault.empty()) return game.tips->showTips(fault);
    game.requests->request(withSettings(c2s_clan_create{.name = name})).holds(busy());
}

void VynClanUIPanel_cpCreateClan::SendMsg_request_guild_modify_info() {
    editClan(player(), withSettings(c2s_clan_modify_info{}));
    // Leads back without waiting here for an answer to the change.
    frame.BackPage();
}

}  // namespace

void registerCreatePages(ClanPages& pages) {
    pages.add<VynClanUIPanel_cpCreateClan>(pageCreateClan);
    pages.add<VynClanUIPanel_cpCreateClan>(pageEditInfo);
}
