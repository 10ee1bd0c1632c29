/*
 * Checks the arena from its price and honour formulas up to its windows. The flow tests share a
 * played game with heroes at town hall 6 and reach the arena in two ways: through the client, by
 * calls and scripted taps, or through ask, which puts a request straight to the server for this
 * account. What a test changes in the account by hand reaches the client through a restart and a
 * new login.
 */
#include <gmock/gmock.h>

#include "common/calendar.h"
#include "item/item_icon.h"
#include "player/attributes.h"
#include "player/card/arena.h"
#include "player/card/arena_rules.h"
#include "player/player.h"
#include "player/reward/awards.h"
#include "support/played_game.h"
#include "ui/arena/pages.h"
#include "ui/common/window_registry.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The levels sit at the edges of the price steps: 399 still costs 10 and 400 costs 100, 3199 costs
// 800 and 3200 costs 1000, as does 5000. Honour is 30 between equals, 41 against a lead of 400,
// and 9 for a player who is 735 or 1000 ahead.
TEST(ArenaRules, PricesAndHonourFollowTheArenaLevel) {
    for (const auto& [level, price] :
         std::vector<std::pair<int, int>>{{-1, 10}, {399, 10}, {400, 100}, {3199, 800}, {3200, 1000}, {5000, 1000}})
        EXPECT_EQ(arenaPrice(level), price) << level;
    for (const auto& [own, other, honour] : std::vector<std::array<int, 3>>{
             {0, 0, 30}, {0, 400, 41}, {0, 525, 45}, {700, 0, 10}, {735, 0, 9}, {1000, 0, 9}, {36, 0, 28}})
        EXPECT_EQ(expectedHonour(own, other), honour) << own << " against " << other;
}

class ArenaFlow : public testing::Test, protected PlayedGame {
protected:
    ArenaFlow() { play("log in town hall 6 with heroes\n"); }
    template <class Request>
    server::Answer ask(const Request& request) {
        return tour.play.server.act(account().id, request);
    }
};

TEST_F(ArenaFlow, AnOlderReplyDoesNotBringTheFormerTeamBack) {
    requestArenaTeam(player());
    // Six of the seven heroes are kept, 9 8 7 6 5 4. Slots count from 1, so swapping 1 and 6 gives
    // 4 8 7 6 5 9, and slot 7 is refused. The reply to the first request comes in during the pass
    // below and must not undo this.
    callbackSelecteAttackHero(player(), std::vector<std::int64_t>{9, 8, 7, 6, 5, 4, 3});
    EXPECT_TRUE(swapArenaSlots(player(), 1, 6));
    EXPECT_FALSE(swapArenaSlots(player(), 1, 7));
    tour.play.pass(0.5);
    EXPECT_THAT(player().of<Arena>().team.ownHeroes(), ElementsAre(4, 8, 7, 6, 5, 9));

    callbackSelecteAttackHero(player(), std::vector<std::int64_t>{1, 1});  // refused: the stored team comes back
    tour.play.pass(0.5);
    EXPECT_THAT(player().of<Arena>().team.ownHeroes(), ElementsAre(4, 8, 7, 6, 5, 9));
}

TEST_F(ArenaFlow, FiveFightsADayPayWhatWasAnnouncedAndOutlastALogin) {
    for (auto& [id, hero] : account().village.heroes) hero.level = 90;
    int honour = 0;
    for (int fight = 0; fight < arenaFightsADay; ++fight) {
        const auto offer = ask(c2s_card_pvp_match{false}).find<s2c_card_pvp_match>();
        const auto battle = ask(c2s_card_pvp_battle{}).find<s2c_card_pvp_battle>();
        ASSERT_TRUE(offer && battle);
        EXPECT_EQ(battle->def.role_name, offer->role_name);
        // The honour won so far serves as the own level, so the expected sum changes from fight to
        // fight: 0 before the first one, then what the first has paid, and so on.
        EXPECT_EQ(battle->honor, expectedHonour(honour, offer->role_pvplvl));
        honour += battle->honor;
    }
    EXPECT_FALSE(ask(c2s_card_pvp_battle{}));
    play("restart\nlog in\n");
    EXPECT_EQ(player().of<Arena>().honourValue, honour);
    EXPECT_EQ(player().of<Arena>().pvpLevel, honour);
    EXPECT_EQ(player().of<Arena>().pvpTimes, 0);
    play("wait 86400\n");
    EXPECT_EQ(player().of<Arena>().pvpTimes, arenaFightsADay);
}

TEST_F(ArenaFlow, WithoutAFightLeftThePanelStaysUsableAndShowsTheOfferOfMore) {
    // Set on the server's side, so the client has to log in again to learn of it.
    account().counts[ATTR_PVP_TIMES] = 0;
    play("restart\nlog in\n");
    tour.game().g_UIMgr->openPage(pvp_start_ui);
    play("wait 1\ntap Button_StartBattle\nwait 1\nexpect Label_LimitValue 0/5\n");
    play("tap Button_Buy\nwait 1\nexpect ListView_BuildList[1]/Label_Text 购买5次PvP次数\n");
    play("tap btn_back\nwait 1\ntap Button_ChangeTarget\n");
}

TEST_F(ArenaFlow, AFightThatComesAfterTheTimeLimitIsShownAndPaid) {
    for (auto& [id, hero] : account().village.heroes) hero.level = 90;
    tour.game().g_UIMgr->openPage(pvp_start_ui);
    play("wait 1\n");
    tour.play.serverIsStalled = true;
    // The wait of 25 seconds outlasts the client's time limit while the first request is still
    // held back, so the second tap falls on a button that can be used again.
    play("tap Button_StartBattle\nwait 25\ntap Button_StartBattle\nwait 1\n");
    tour.play.serverIsStalled = false;
    play("wait for Panel_Announcement\n");
    EXPECT_EQ(player().of<Arena>().pvpTimes, arenaFightsADay - 1) << "the second tap has asked for no second fight";
    EXPECT_GT(player().of<Arena>().honourValue, 0);
    EXPECT_EQ(player().of<Arena>().honourValue, account().honor);
}

TEST_F(ArenaFlow, HonourBuysNewGoodsAndWhatIsPricedInIt) {
    account().honor = 1000;
    play("restart\nlog in\n");
    tour.game().g_UIMgr->openPage(main_attack_ui);
    play("wait 1\ntap Button_Buy\nwait 1\ntap Button_BuyNow\nwait 1\nexpect Label_HonourValue 1000\n");

    // Starting at -10 makes n refreshes cost 10 * (n - 1): the first brings the sum to 0, the
    // second to 10. The loop gives up at 500, after 51 refreshes, which leaves half of the 1000
    // honour for the goods.
    int spent = -arenaPrice(0);  // the day's first refresh is free
    std::optional<p_shop_slot> ware;
    while (!ware && spent < 500) {
        play("tap Button_Refresh\nwait 1\n");
        spent += arenaPrice(0);
        const auto shelf = ask(c2s_card_pvp_shop{}).find<s2c_card_pvp_shop>();
        for (const p_shop_slot& slot : shelf->item_lst)
            if (slot.money_type == honourItem) ware = slot;
    }
    ASSERT_TRUE(ware);
    const int owned = GetItemNum(player().items, ware->item_id);
    play("tap Panel_Item" + std::to_string(ware->id) + "\nwait 1\n");
    play("tap Button_BuyNow\nwait 1\ntap Button_BuyNow\nwait 1\nexpect Button_BuyNow gray\n");
    EXPECT_EQ(GetItemNum(player().items, ware->item_id), owned + ware->item_num);
    EXPECT_EQ(account().honor, 1000 - spent - ware->money);
    play("expect Label_HonourValue " + std::to_string(account().honor) + "\n");

    // Yesterday's goods are still shown.
    tour.play.pass(secondsADay);
    // The tap falls on goods of the day before. Instead of a purchase, the window has to show
    // today's first item, still unsold on the server.
    play("tap Panel_Item1\ntap Button_BuyNow\nwait 1\n");
    const p_shop_slot today = ask(c2s_card_pvp_shop{}).find<s2c_card_pvp_shop>()->item_lst.front();
    EXPECT_FALSE(today.is_buy);
    play("expect Label_Name1 " + getItemName(today.item_id) + "\nexpect Button_BuyNow gray\n");
}

}  // namespace
