/*
 * Plays a clan war between two devices on one server and checks what the war's windows show. The
 * fixture's constructor brings both players into the war and leaves device 1 active with the pages
 * open, and the tests go on from there. They mix scripted play with direct changes to the server's
 * records, after which the client has to fetch the data anew. A script acts on the device named
 * last, and the helpers turn members into row names for it.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/widget/button.h"
#include "game.h"
#include "guild/war/war_messages.h"
#include "net/requests.h"
#include "player/player.h"
#include "scene/layout/layout_slots.h"
#include "scene/visit/scouting_view.h"
#include "server/clan/war/war.h"
#include "server/fight/fight.h"
#include "server/fight/recordings.h"
#include "support/played_game.h"
#include "ui/clan_war/war_ways.h"
#include "ui/clan_war/war_windows.h"
#include "ui/common/window.h"

namespace {

// 阿青 and 老白 are each in a clan of neighbours, and these two clans prepare for war.
class WarPagesTest : public testing::Test, protected PlayedGame {
protected:
    WarPagesTest() {
        // Device 1 comes last because later steps go to the device named last. Both clans must
        // search before there is a war whose pages can be opened.
        play(R"(device 2
            log in town hall 3 name 老白
            join clan 2
            wait 11
            device 1
            log in town hall 6 with army name 阿青
            join clan 1
            wait 11
            search for a war
            device 2
            search for a war
            console close()
            device 1
            open the war's pages
            wait 0.5)");
    }

    // Dereferenced unchecked, so call it only once the player has a current war.
    const QorGuildWarData& war() { return *GetCurClanWarData(player()); }
    // devices counts from 0 and scripts from 1, so devices[1] is the script's device 2.
    std::int64_t foe() { return tour.devices[1]->game->MyPlayer->pId; }

    // Only these two fight, so that every figure is known.
    void beginQuietBattleDay() {
        // Must come before the skip, so that the battle day begins with an empty plan.
        tour.play.server.records<server::War>().change(war().GetClanWarID())->plan.clear();
        play("skip to the war's next stage");
    }
    // Works for members of either clan: one whose idx is 3 gives ListView_Members[3].
    std::string rowOf(std::int64_t role) {
        return fmt::format("ListView_Members[{}]", war().GetClanMemberInfo(role)->idx);
    }
    std::string menu() {
        std::string items;
        // Stops at the first number that isn't shown, so without a menu the result is empty. The
        // cast to a reference throws if the widget isn't a Button.
        for (int item = 1; Widget* button = shownWidget(tour.client->stage, numbered("Button_Menu", item)); ++item)
            items += (item > 1 ? " " : "") + dynamic_cast<Button&>(*button).title();
        return items;
    }
};

TEST_F(WarPagesTest, ARostersMenuOffersJobsOnlyInTheOwnClanAndLeadsToTheMap) {
    const std::int64_t mate = war().myClan.GetMemberIdByIndex(2);
    // Changed on the server alone, which is why the clan's info is requested next: the client has
    // to learn of the new job before the menu opens.
    tour.play.server.records<server::Clan>().change(1)->members.at(mate).job = ELDER;
    player().requests.request(c2s_clan_basic_info{1});
    play("wait 0.2\ntap " + rowOf(player().pId) + "\nwait 0.3");
    EXPECT_EQ(menu(), "");
    play("tap ListView_Members[2]\nwait 0.3");
    EXPECT_EQ(menu(), "更多信息 在地图中显示 晋升为副首领 降职为成员");
    play("back\ntap btn_menu_2\nwait 0.5\ntap ListView_Members[3]\nwait 0.3");
    EXPECT_EQ(menu(), "更多信息 在地图中显示");

    WarBaseWanted wanted;
    // wanted is declared first so that it outlives the connection, whose lambda writes to it.
    const Connection listening = player().events.connect(
        [&](const Event& event) { on<WarBaseWanted>(event, [&](const WarBaseWanted& base) { wanted = base; }); });
    play("tap Button_Menu2\nwait 0.5\nexpect ListView_Members hidden");
    EXPECT_FALSE(wanted.own);
    EXPECT_EQ(wanted.selectIndex, 3);
}

TEST_F(WarPagesTest, TheWarLayoutIsWhatTheEnemyScoutsAndAttacks) {
    server::Account& defender = tour.play.accountOf(*tour.devices[1]);
    Layout mirrored = defaultFormation(defender.village.buildModel.buildList);
    // Swapping the coordinates, as from (10, 25) to (25, 10), gives a layout that can be told from
    // the village's own.
    for (auto& [id, entry] : mirrored) std::swap(entry.pos_x, entry.pos_y);
    defender.layouts.formationList[firstClanLayout + 1] = mirrored;
    play("device 2");
    getDataFromServer(tour.game(), LayoutTab::ClanWar);
    play(
        "wait for Button_3\nwait 1.5\ntap Panel_Mid_P2/Panel_Bg_2\ntap Button_3\nwait 0.5\nexpect Button_3 "
        "gray\ndevice 1");

    beginQuietBattleDay();
    GameManager& manager = *tour.game().Manager;
    manager.entries.send_watch_guild(foe(), {{foe()}, war().GetClanWarID(), true, {}, {}});
    play("wait for Button_AttackNow\nwait 1.5");
    const BuildList& scouted = manager.sceneAs<ScoutingView>()->shownMap()->model().buildList;
    // An empty formation is a subset of anything, hence the first matcher.
    EXPECT_THAT(defaultFormation(scouted),
                testing::AllOf(testing::Not(testing::IsEmpty()), testing::IsSubsetOf(mirrored)));

    play("tap Button_AttackNow\nwait for Army_1");
    const server::Fight* fight = server::openFightOf(tour.play.server, player().pId);
    ASSERT_TRUE(fight);
    BuildList attacked;
    for (const auto& building :
         tour.play.server.records<server::Recording>().find(fight->recording)->replay.defender.buildings)
        attacked[building.index] = x_cf_decode_p_building_info(building);
    EXPECT_EQ(defaultFormation(attacked), mirrored);
}

TEST_F(WarPagesTest, ABeatenOffAttackShowsOnEveryPageOfBothSidesAndCanBeWatched) {
    beginQuietBattleDay();
    play(R"(console close()
        attack the war base of device 2
        wait for Army_1
        wait 2
        tap Army_1
        hold cell_40_22 4
        wait 20
        tap Button_Exit
        wait 0.4
        tap Button_Confirm
        wait for Button_Backhome
        wait 1
        device 2
        open the war's pages
        wait 0.5)");
    ASSERT_EQ(war().GetEventInfoList().size(), 1);
    // A copy, because the war goes on in the script below and its data may change.
    const p_war_event attack = war().GetEventInfoList().front();
    ASSERT_EQ(attack.star, 0);
    // Device 2 is the defender, so {0} is on its own roster and {1} on the enemy's, behind
    // btn_menu_2. A clan has 20 attacks in all: its own has used none and keeps 20, the enemy's
    // has used one and keeps 19.
    play(fmt::format(R"(expect {0}/Label_Defense 1/1
        expect {0}/Panel_AttackTargetFirst/Label_TargetName 未使用
        tap btn_menu_2
        wait 0.5
        expect {1}/Panel_AttackTargetFirst/Label_TargetName 老白
        expect {1}/Panel_AttackTargetFirst/Label_Percent {2}%
        skip to the war's next stage
        console close()
        open the war's pages
        wait 0.5
        expect ListView_Rows[5]/Label_NumberOurClan 20
        expect ListView_Rows[5]/Label_NumberEnemyClan 19
        tap btn_menu_2
        wait 0.5
        expect ListView_Rows[1]/Panel_OurGuild/Label_DefenseResult 防守成功
        expect ListView_Rows[1]/Panel_EnemyGuild/Label_PlayerName 阿青
        tap ListView_Rows[1]/Button_Replay
        wait for Button_PlayMode)",
                     rowOf(attack.defender_id), rowOf(attack.attacker_id), attack.damage));
    EXPECT_EQ(player().of<CurrentReplayRole>().roleid, attack.defender_id);
}

}  // namespace
