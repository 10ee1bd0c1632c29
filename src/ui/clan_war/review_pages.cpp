// The two pages that look back on a war: every attack, and the figures of both sides.
#include <fmt/format.h>

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "config/design_config.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "guild/war/war_messages.h"
#include "ui/clan/clan_page.h"
#include "ui/clan_war/war_ways.h"
#include "ui/clan_war/war_windows.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/row_layout.h"

namespace {

// Both clans and the score, above a list.
class WarReviewPage : public ClanPage {
public:
    explicit WarReviewPage(const ClanPageSetup& setup) : ClanPage(setup, "res/ui/newui/guild_item_battle_title.json") {
        follow({Topic::ClanWar});
    }
    // Only takes the id, returns the list to its top and asks for rosters that are missing. The
    // drawing is left to refresh, which copes with a war that has no record yet.
    void Refresh(const ShownWar& war) {
        _warID = war.id;
        list.scrollTo(0);
        requestMissingRosters(player(), war.id);
        markStale();
    }
    static std::vector<ShownWar> examples(Game& game) { return {{exampleWar(game)}}; }

protected:
    // Called by refresh only when the record is known. An override has to fill `list`, because the
    // label for an empty page is decided from its row count right afterwards.
    virtual void showRows(const QorGuildWarData& war) = 0;
    void offerReplay(Button& button, const p_war_event& attack) {
        // The attack is captured by value, so the button does not depend on the event it was made
        // from. The war's id is read at the tap.
        button.onTap = [this, attack] { watchWarAttack(game, _warID, attack); };
    }

    ListView& list = bind("ListView_Rows");

private:
    void refresh() override {
        const QorGuildWarData* known = GetClanWarData(player(), _warID);
        bind.widget("Panel_Review").setVisible(known != nullptr);
        // Without a record the old rows must go as well, as they belong to whatever was shown
        // before.
        if (!known) return list.clear();
        showClanFlag(bind("Panel_OurGuild"), known->myClan.info.clan_flag, known->myClan.info.clan_name);
        showClanFlag(bind("Panel_EnemyGuild"), known->enemyClan.info.clan_flag, known->enemyClan.info.clan_name);
        bind.label("Label_Score")
            .setText(fmt::format("{}:{}", known->myClan.GetSumStarNum(), known->enemyClan.GetSumStarNum()));
        showRows(*known);
        // Has to follow showRows, since the count is that of the rows just put in.
        bind.widget("Label_Empty").setVisible(list.count() == 0);
    }

    std::int64_t _warID = 0;
};

// Draws one clan's half of an attack. The same event is drawn twice, with `attacks` true for the
// attacker's half and false for the defender's.
void showSideOfAttack(const Bind& side, const p_war_event& attack, bool attacks, int flag) {
    const bool succeeded = attack.star > 0;
    side.label("Label_PlayerName").setText(attacks ? attack.attacker_name : attack.defender_name);
    // With no icon for the flag, the picture already in the layout is left alone.
    if (const std::string icon = getClanFlagIcon(flag); !icon.empty()) side.image("Image_FlagGuild").setPicture(icon);
    // A side prevails if it attacked and won a star, or defended and gave none away. For 2 stars
    // the attacker gets s_gw_atk.0.png and the defender s_gw_def.1.png; for 0 stars the defender
    // has false == false, which is true, and gets s_gw_def.0.png.
    const bool prevailed = attacks == succeeded;
    side.image("Image_EventResult")
        .setPicture(fmt::format("s_gw_{}.{}.png", attacks ? "atk" : "def", prevailed ? 0 : 1));
    side.widget("Panel_Attack").setVisible(attacks);
    showStars(side("Panel_Stars"), attack.star);
    side.label("Label_Percent").setText(fmt::format("{}%", attack.damage));
    Label& defence = side("Label_DefenseResult");
    defence.setVisible(!attacks);
    defence.setText(succeeded ? "失败" : "防守成功");
}

class VynClanUIPanel_PlLvWarEvent : public WarReviewPage {
public:
    using WarReviewPage::WarReviewPage;

private:
    void showRows(const QorGuildWarData& war) override {
        // The rows may refer to `war`: its record stays in its place as long as the game runs.
        list.show(war.GetEventInfoList(), &p_war_event::id, [this, &war](const p_war_event& attack, Widget& holder) {
            const Bind row = holdLayout(ui(), holder, "res/ui/newui/guild_item_battle_event.json");
            // Decides both halves of the row: if the attacker is not of the own clan, the enemy's
            // half is drawn as the attacking one.
            const bool isAttack = war.IsMyClanMember(attack.attacker_id);
            showSideOfAttack(row.below("Panel_OurGuild"), attack, isAttack, war.myClan.info.clan_flag);
            showSideOfAttack(row.below("Panel_EnemyGuild"), attack, !isAttack, war.enemyClan.info.clan_flag);
            row.label("Label_CountDown").setText(timeLeftAfter(attack, war.GetTimestampMatched()));
            offerReplay(row("Button_Replay"), attack);
        });
    }
};

// One cell of the statistics. Without an attack in `replay` the cell shows its text alone and its
// button is hidden.
struct Figure {
    std::string text;
    std::optional<p_war_event> replay = {};
};
struct StatisticsRow {
    std::string title;
    bool isHeading = false;
    Figure ours = {}, theirs = {};
};

// Names the hero of a notable attack; `name` picks the attacker's or the defender's field. A null
// attack gives an empty figure, and one that cannot be replayed keeps the name but gets no button.
// The event is copied, so the figure outlives the pointer.
Figure memorable(const p_war_event* attack, std::string p_war_event::* name) {
    if (!attack) return {};
    return {attack->*name, attack->can_replay ? std::optional(*attack) : std::nullopt};
}

// Builds the page as plain data, headings included, in the order in which it is read. The helpers
// apply one function to both clans, so the two columns cannot follow different rules; `number`
// goes through `figure` after turning its result into text.
std::vector<StatisticsRow> statisticsOf(const QorGuildWarData& war) {
    std::vector<StatisticsRow> rows;
    const auto heading = [&](const char* title) { rows.push_back({.title = title, .isHeading = true}); };
    const auto figure = [&](std::string title, auto of) {
        // `of` may return a string, which becomes the text of a figure without a replay, or a
        // complete Figure as memorable does, which is taken as it is.
        rows.push_back(
            {.title = std::move(title), .ours = Figure{of(war.myClan)}, .theirs = Figure{of(war.enemyClan)}});
    };
    const auto number = [&](std::string title, auto of) {
        figure(std::move(title), [&](const WarSide& side) { return std::to_string(of(side)); });
    };
    heading("总攻击数");
    number("总进攻次数", [](const WarSide& side) { return side.GetAttackedNum(); });
    number("获胜进攻次数", [](const WarSide& side) { return side.GetWinNum(); });
    number("失败进攻次数", [](const WarSide& side) { return side.GetAttackedNum() - side.GetWinNum(); });
    number("剩余进攻次数", [](const WarSide& side) {
        // Attacks the whole side could make, less those made: with 10 members, 2 attacks each and
        // 13 made, 20 - 13 leaves 7.
        return g_DesignConfig.clan_war_attack_time * side.GetMemberNum() - side.GetAttackedNum();
    });
    heading("最佳攻击数");
    // Runs from the most stars down to 1, so the best attacks come first and attacks without a
    // star get no row of their own.
    for (int stars = mostStarsOfAnAttack; stars > 0; --stars)
        number(fmt::format("{}星胜利", stars), [stars](const WarSide& side) { return side.GetStarNum(stars); });
    heading("攻击统计数据");
    figure("每次攻击新增星星数量", [](const WarSide& side) { return fmt::format("{:.2f}", side.GetAvgStarNum()); });
    figure("平均摧毁程度", [](const WarSide& side) { return fmt::format("{:.2f}%", side.GetAvgDestroy()); });
    figure("攻击平均持续时间", [](const WarSide& side) {
        // The cast drops any fraction before the split: 125.8 becomes 125, which reads as 2
        // minutes and 5 seconds.
        const int seconds = static_cast<int>(side.GetAvgTimeDuration());
        return fmt::format("{}分钟{}秒", seconds / 60, seconds % 60);
    });
    heading("经典战役");
    figure("最英勇的进攻",
           [](const WarSide& side) { return memorable(side.GetWarBestAttackEvent(), &p_war_event::attacker_name); });
    figure("最顽强的防御",
           [](const WarSide& side) { return memorable(side.GetWarBestDefenseEvent(), &p_war_event::defender_name); });
    return rows;
}

class VynClanUIPanel_PlLvWarResult : public WarReviewPage {
public:
    using WarReviewPage::WarReviewPage;

private:
    void showRows(const QorGuildWarData& war) override {
        // The rows are computed anew at each refresh and passed as a temporary, so the callback
        // takes its values from `each` and captures nothing but the page.
        list.show(statisticsOf(war), &StatisticsRow::title, [this](const StatisticsRow& each, Widget& holder) {
            // A heading has its own layout with a title only; its two figures are empty and are
            // not read.
            if (each.isHeading) {
                const Bind row = holdLayout(ui(), holder, "res/ui/newui/guild_item_battle_separator.json");
                return row.label("Label_Title").setText(each.title);
            }
            const Bind row = holdLayout(ui(), holder, "res/ui/newui/guild_item_battle_statistics.json");
            row.label("Label_ItemTitle").setText(each.title);
            showFigure(each.ours, row("Label_NumberOurClan"), row("Button_ReplayOurClan"));
            showFigure(each.theirs, row("Label_NumberEnemyClan"), row("Button_ReplayEnemyClan"));
        });
    }
    void showFigure(const Figure& figure, Label& value, Button& replay) {
        value.setText(figure.text);
        // Visibility is set either way, while a handler is set only where there is an attack to
        // play.
        replay.setVisible(figure.replay.has_value());
        if (figure.replay) offerReplay(replay, *figure.replay);
    }
};

}  // namespace

// The page classes are local to this source, so other code reaches them only by the page names
// given here.
void registerWarReviewPages(ClanPages& pages) {
    pages.add<VynClanUIPanel_PlLvWarResult>(pageWarResult);
    pages.add<VynClanUIPanel_PlLvWarEvent>(pageWarEvent);
}
