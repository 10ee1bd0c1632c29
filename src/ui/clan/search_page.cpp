/*
 * Lets the player look for clans by name or by conditions and lists what the server returns. Both
 * search buttons lead to search(), which locks them for a while, then to
 * SendMsg_request_guild_search(), which stops overlong names and repeats, and on to ask(), whose
 * reply fills the list in RefreshResult(). Suggestions for a player without a clan go to ask()
 * directly. The rows and the taps on them both read clans_, while shown_ remembers which search it
 * came from.
 */
#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "config/design_config.h"
#include "core/text.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/text_field.h"
#include "game.h"
#include "guild/clan_records.h"
#include "net/requests.h"
#include "ui/clan/clan_form.h"
#include "ui/clan/clan_frame.h"
#include "ui/common/icons.h"
#include "ui/common/tips.h"

namespace {

// Counts clans only: the row with the notice about too many results comes on top of these.
constexpr std::size_t mostRows = 50;
constexpr double secondsBetweenSearches = 2;
// Lets most_ be raised beyond clanMemberLimit, the value it starts with.
constexpr int noLimit = 1'000'000;

// The row of a clan; without a clan, the row that says that there were too many results.
void fillRow(const Bind& row, const p_clan_info* clan) {
    row.widget("Panel_Clan").setVisible(clan != nullptr);
    Label& tooMany = row("Label_TooMany");
    tooMany.setVisible(!clan);
    if (!clan) return tooMany.setText(g_DesignConfig.clan_war_tip_search_max);
    const std::string_view joinType = GetClanJoinType(clan->join_type);
    row.image("Image_Flag").setPicture(getClanFlagIcon(knownFlag(clan->clan_flag)));
    row.label("Label_GuildName").setText(clan->clan_name);
    row.label("Label_JoinType").setText(joinType.empty() ? GetClanJoinType(ANYONE) : joinType);
    row.label("Label_MemberNum").setNumber(clan->member_num);
    row.label("Label_Trophies").setNumber(clan->trophies);
}

class VynClanUIPanel_cpSearchClan : public ClanPage {
public:
    explicit VynClanUIPanel_cpSearchClan(const ClanPageSetup& setup);

private:
    void refresh() override;
    void closed() override { name_.stopWriting(); }
    void showAdvanced(bool shown);
    void ChangeLocation(int location);
    p_clan_condition GetSearchCondition() const;

    void search(std::optional<p_clan_condition> condition);
    void lock(bool locked);
    void SendMsg_request_guild_search(const c2s_clan_search& wanted);
    void ask(const c2s_clan_search& wanted, bool byThePlayer);
    void RefreshResult(const std::vector<p_clan_info>& found);

    TextField& name_ = bind("TextField_SearchName");
    Button& search_ = bind("Button_Search");
    Button& advancedSearch_ = bind("Button_AdvancedSearch");
    CheckBox& joinLimit_ = bind("CheckBox_OnlyMatchCondition");
    ListView& list_ = bind("ListView_SearchResult");
    Label& empty_ = bind("Label_Empty");
    Stepper frequency_{bind,
                       {"Button_SearchFrequencyLeft", "Button_SearchFrequencyRight", "Label_SearchFrequency"},
                       frequencyRange(),
                       GetClanWarFrequency};
    Stepper fewest_{bind,
                    {"Button_SearchMemberNumMinLeft", "Button_SearchMemberNumMinRight", "Label_SearchMemberNumMin"},
                    {.most = clanMemberLimit, .wraps = false}};
    Stepper most_{bind,
                  {"Button_SearchMemberNumMaxLeft", "Button_SearchMemberNumMaxRight", "Label_SearchMemberNumMax"},
                  {.least = 1, .most = noLimit, .wraps = false}};
    Stepper trophies_{bind,
                      {"Button_SearchLowestScoreLeft", "Button_SearchLowestScoreRight", "Label_SearchLowestScore"},
                      trophiesRange()};
    int location_ = 1;

    std::vector<p_clan_info> clans_;
    // Empty while a reply is awaited and after suggestions.
    std::optional<c2s_clan_search> shown_;  // the player's search whose results these are
    Connection unlock_;
};

VynClanUIPanel_cpSearchClan::VynClanUIPanel_cpSearchClan(const ClanPageSetup& setup)
    : ClanPage(setup, "res/ui/newui/rf_guild_panel_search_clan.json") {
    search_.onTap = [this] { search(std::nullopt); };
    name_.onEnter = [this] { search_.press(); };
    advancedSearch_.onTap = [this] { search(GetSearchCondition()); };
    bind.button("Button_ShowAdvancedSearch").onTap = [this] { showAdvanced(true); };
    bind.button("Button_HideAdvancedSearch").onTap = [this] { showAdvanced(false); };
    bind.button("Button_SearchLocation").onTap = [this] {
        frame.ShowPage(pageLocation, {true, location_, [this](int location) { ChangeLocation(location); }});
    };
    // The notice sits at index 50, just past the end of clans_, so a tap on it opens nothing.
    list_.onRow = [this](std::size_t row) {
        if (row < clans_.size()) frame.ShowPage(pageLookClan, {clans_[row].clan_id});
    };

    // These values agree with the ranges that the two steppers were built with, so they can be set
    // before the handlers below exist.
    fewest_.set(1);
    most_.set(clanMemberLimit);
    // Each stepper bounds the other, so that the fewest can't pass the most: with fewest_ at 10,
    // the least for most_ becomes 10; with most_ at 20, fewest_ may go up to 20.
    fewest_.onChange = [this] { most_.range.least = fewest_.value(); };
    most_.onChange = [this] { fewest_.range.most = most_.value(); };
    ChangeLocation(location_);
    empty_.setText("找到的联盟会列在这里");
    empty_.setVisible(true);
}

// Runs whenever the page is shown. A player without a clan gets suggestions.
void VynClanUIPanel_cpSearchClan::refresh() {
    showAdvanced(false);
    // Results from an earlier showing are kept. If the suggestions came back empty, the next
    // showing asks for them again.
    if (clans_.empty() && !IsJoinGuild(player())) ask({}, false);
}

void VynClanUIPanel_cpSearchClan::showAdvanced(bool shown) {
    bind.widget("Panel_AdvancedSearch").setVisible(shown);
    for (const char* name : {"Panel_Result", "Panel_AdvancedSearchMini", "Button_Search"})
        bind.widget(name).setVisible(!shown);
}

void VynClanUIPanel_cpSearchClan::ChangeLocation(int location) {
    location_ = knownLocation(location);
    bind.label("Label_SearchLocation").setText(GetClanLocation(location_));
}

p_clan_condition VynClanUIPanel_cpSearchClan::GetSearchCondition() const {
    return {.war_freq = frequency_.value(),
            .location = location_,
            .min_num = fewest_.value(),
            .max_num = most_.value(),
            .trophies = trophies_.value(),
            .join_limit = joinLimit_.checked()};
}

// Without a condition only the name is sent. The lock starts before the name is checked, so a
// refused or repeated search keeps the buttons grey for the two seconds as well.
void VynClanUIPanel_cpSearchClan::search(std::optional<p_clan_condition> condition) {
    lock(true);
    // The timer ends the lock, not the reply, so the buttons come back even if no answer arrives.
    unlock_ = game.timers.after(secondsBetweenSearches, [this] { lock(false); });
    // The text is copied into the request here, before the next line empties the field.
    SendMsg_request_guild_search({std::string(trimmed(name_.text())), condition});
    name_.setText("");
    showAdvanced(false);
}

void VynClanUIPanel_cpSearchClan::lock(bool locked) {
    for (Button* button : {&search_, &advancedSearch_}) {
        button->setEnabled(!locked);
        button->setGray(locked);
    }
}

void VynClanUIPanel_cpSearchClan::SendMsg_request_guild_search(const c2s_clan_search& wanted) {
    // size() counts bytes, so in UTF-8 a Chinese character takes three of them.
    if (wanted.name.size() > ClanNameMaxLength) return game.tips->showTips(clanNameTooLong);
    // A search whose results are already listed isn't sent again. An empty shown_ differs from any
    // search, so after suggestions the player's first one goes out.
    if (shown_ != wanted) ask(wanted, true);
}

void VynClanUIPanel_cpSearchClan::ask(const c2s_clan_search& wanted, bool byThePlayer) {
    // Forgotten before the request leaves: if no reply comes, the same search can be tried again
    // instead of passing for one already listed.
    shown_.reset();
    game.requests->request(wanted).then(life, [this, wanted, byThePlayer](const s2c_clan_search& reply) {
        // Suggestions use an empty search. If it were remembered, the player's own search with an
        // empty name would be dropped as a repeat.
        shown_ = byThePlayer ? std::optional(wanted) : std::nullopt;
        RefreshResult(reply.clan_lst);
    });
}

void VynClanUIPanel_cpSearchClan::RefreshResult(const std::vector<p_clan_info>& found) {
    clans_ = found;
    clans_.resize(std::min(found.size(), mostRows));
    std::vector<std::uint64_t> keys;
    for (const p_clan_info& clan : clans_) keys.push_back(static_cast<std::uint64_t>(clan.clan_id));
    // A full list gets one more row, with key 0, for the notice: 49 clans found give 49 rows, 50
    // or more give 51.
    if (clans_.size() == mostRows) keys.push_back(0);
    list_.showRows(std::move(keys), [this](std::size_t index, Widget& row) {
        // Only the notice row has an index outside clans_; the null pointer makes fillRow() show
        // the notice.
        fillRow(Bind(ui(), row, tag), index < clans_.size() ? &clans_[index] : nullptr);
    });
    list_.scrollTo(0);
    // Replaces the words from the constructor, so an empty list reads differently before and after
    // a search.
    empty_.setText("没有找到这样的联盟");
    empty_.setVisible(clans_.empty());
}

}  // namespace

void registerSearchPages(ClanPages& pages) {
    pages.add<VynClanUIPanel_cpSearchClan>(pageSearchClan);
    pages.add<VynClanUIPanel_cpSearchClan>(pageJoinClan);
}
