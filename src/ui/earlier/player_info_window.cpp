#include <fmt/format.h>

#include <algorithm>

#include "config/tables.h"
#include "core/log.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "guild/clan_rules.h"
#include "player/player.h"
#include "ui/clan/pages.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/unit_cells.h"
#include "ui/common/window_registry.h"
#include "ui/earlier/pages.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/playerinfo.json";
constexpr int starsInARow = 5;

// One player at a glance: figures, research and achievements.
class QoRPlayerInfoUI : public Window {
public:
    explicit QoRPlayerInfoUI(const WindowSetup& setup) : Window(setup, layout) {
        closeWith({"Button_Close", "Panel_close"});
    }
    static std::vector<PlayerInfo> examples(Game& game);
    void opened(const PlayerInfo& info) {
        showClan(info.base);
        showFigures(info.base);
        showArmy(info.army);
        showAchievements(info.achievements);
    }

private:
    void showClan(const p_role_profile& base);
    void showFigures(const p_role_profile& base);
    void showArmy(const std::vector<p_technology>& army);
    void showAchievements(const std::vector<p_achieve>& achievements);
};

// The own player with the first step of each achievement, and a member of a clan with one to ten stars.
std::vector<PlayerInfo> QoRPlayerInfoUI::examples(Game& game) {
    const Player& own = *game.MyPlayer;
    PlayerInfo alone{{.role_id = own.pId, .role_name = own.name, .level = own.lev, .trophy = own.trophy}};
    std::ranges::copy_if(own.labMgr.technologyList, std::back_inserter(alone.army), &p_technology::level);
    for (const AchieveRow& row : g_CSVConfig.achieve)
        if (row.id == row.type * 10 + 1) alone.achievements.push_back({row.type, 1, row.type % 2 * row.actioncount});
    PlayerInfo member = alone;
    member.base = {.role_name = "阿青",
                   .level = 42,
                   .trophy = 1500,
                   .attack_won = 31,
                   .defence_won = 7,
                   .donate_num = 120,
                   .recv_num = 80,
                   .clan_id = 1,
                   .clan_name = "黑铁同盟",
                   .clan_job = 3,
                   .clan_flag = 1};
    member.army.clear();
    for (int type = 1; type <= 10; ++type) member.army.push_back({.type = type, .level = 11 - type});
    return {alone, member};
}

void QoRPlayerInfoUI::showClan(const p_role_profile& base) {
    bind.widget("Panel_Clan").setVisible(!base.clan_name.empty());
    bind.widget("Label_NoClan").setVisible(base.clan_name.empty());
    bind.image("Image_ClanLogo").setPicture(getClanFlagIcon(base.clan_flag));
    bind.label("Label_ClanName").setText(base.clan_name);
    bind.label("Label_ClanJob").setText(GetClanJobTitle(base.clan_job));
    bind.widget("Button_CheckClan").onTap = [this, clan = base.clan_id] { windows.replaceTop(lookAtClan(clan)); };
}

void QoRPlayerInfoUI::showFigures(const p_role_profile& base) {
    bind.label("Label_PlayerName").setText(base.role_name);
    for (const auto& [name, figure] : {std::pair{"Label_CupNum", base.trophy},
                                       {"Label_AtkWinNum", base.attack_won},
                                       {"Label_DefWinNum", base.defence_won},
                                       {"Label_AssistNum", base.donate_num},
                                       {"Label_TackNum", base.recv_num},
                                       {"AtlasLabel_LevelNum", base.level}})
        bind.label(name).setNumber(figure);
}

void QoRPlayerInfoUI::showArmy(const std::vector<p_technology>& army) {
    const std::vector<int> units = profileUnits();
    for (const p_technology& entry : army)
        if (std::ranges::count(units, entry.type) == 0) devLog("error: army icon of type {} not found.", entry.type);
    for (std::size_t i = 0; i < units.size(); ++i) {
        const auto entry = std::ranges::find(army, units[i], &p_technology::type);
        const bool isKnown = entry != army.end();
        const Bind icon = bind.below(numbered("Panel_Army", static_cast<int>(i) + 1));
        showTroop(icon("Image_Head"), {.type = units[i], .gray = !isKnown});
        const int stars = isKnown ? entry->level : 0;
        showStars(icon("Panel_Stars"), stars, stars);
        showStars(icon("Panel_MoreStars"), stars - starsInARow, stars - starsInARow);
    }
}

void QoRPlayerInfoUI::showAchievements(const std::vector<p_achieve>& achievements) {
    ListView& list = bind("ListView_Achieve");
    list.show(achievements, &p_achieve::type, [this](const p_achieve& entry, Widget& cell) {
        const AchieveRow* found = g_CSVHashConfig.achieve.find(entry.type * 10 + entry.level);
        const AchieveRow row = found ? *found : AchieveRow{};
        const bool isDone = found && entry.counter >= row.actioncount;
        const Bind part(ui(), cell, layout);
        part.label("Label_AchieveName").setText(row.name);
        part.label("Label_Condition").setText(row.desc);
        showStars(part("Panel_Stars"), entry.level);
        part.widget("Label_Progress1").setVisible(isDone);
        ProgressBar& bar = part("ProgressBar_Progress2");
        bar.setVisible(found && !isDone);
        bar.setShare(entry.counter, row.actioncount);
        bar.setText(fmt::format("{}/{}", entry.counter, row.actioncount));
    });
    list.scrollTo(0);
}

}  // namespace

void registerPlayerInfoWindow(WindowRegistry& windows) { windows.add<QoRPlayerInfoUI>(player_info_ui); }
