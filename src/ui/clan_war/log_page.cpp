/*
 * Lists the clan's past wars with flags, stars, outcome and age, and opens the details of those
 * that can be replayed. Refresh() only scrolls up and marks the page stale; the rows are built in
 * refresh(), which reads the sorted log anew, and showWar() fills each one.
 */
#include <vector>

#include "config/design_config.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "guild/war/war_record.h"
#include "player/player.h"
#include "ui/clan/clan_page.h"
#include "ui/clan_war/war_ways.h"
#include "ui/clan_war/war_windows.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/row_layout.h"

namespace {

// The clan's past wars, the newest first.
class VynClanUIPanel_LvClanWarLog : public ClanPage {
public:
    explicit VynClanUIPanel_LvClanWarLog(const ClanPageSetup& setup)
        : ClanPage(setup, "res/ui/newui/guild_war_log.json") {
        follow({Topic::ClanWar});
        bind.label("Label_Empty").setText(g_DesignConfig.clan_war_tip_clanwar_log);
    }
    void Refresh() {
        list_.scrollTo(0);
        markStale();
    }

private:
    void refresh() override {
        const std::vector<p_war_log>& wars = player().of<QorClanWarLog>().GetSortedClanWarLogList();
        bind.widget("Panel_Empty").setVisible(wars.empty());
        // battle_id is the key that tells the rows apart.
        list_.show(wars, &p_war_log::battle_id, [this](const p_war_log& war, Widget& holder) {
            showWar(holdLayout(ui(), holder, "res/ui/newui/guild_item_battle_record.json"), war);
        });
    }

    void showWar(const Bind& row, const p_war_log& war) {
        showClanFlag(row("Panel_Allie"), war.clan_flag, war.clan_name);
        showClanFlag(row("Panel_Enemy"), war.enemy_clan_flag, war.ememy_clan_name);
        row.label("Label_GuildAllieStar").setNumber(war.star);
        row.label("Label_GuildEnemyStar").setNumber(war.enemy_star);
        // The three conditions exclude each other, so one outcome shows: 20 stars against 18 leave
        // only Label_Won visible.
        row.widget("Label_Won").setVisible(war.star > war.enemy_star);
        row.widget("Label_Drawn").setVisible(war.star == war.enemy_star);
        row.widget("Label_Lost").setVisible(war.star < war.enemy_star);
        row.label("Label_DaysAgo").setText(timeSinceWar(war.start_time, player().clock.unixSeconds()));
        // This note and the details button are opposites, so a row has one or the other.
        row.widget("Label_NoDetailInfo").setVisible(!war.can_replay);
        Button& details = row("Button_DetailInfo");
        details.setVisible(war.can_replay);
        // The id is copied, as the log that war refers to may have changed by the time of the tap.
        details.onTap = [this, id = war.battle_id] { openPastWar(game, windows, id); };
    }

    ListView& list_ = bind("ListView_Wars");
};

}  // namespace

void registerWarLogPage(ClanPages& pages) { pages.add<VynClanUIPanel_LvClanWarLog>(pageWarLog); }
