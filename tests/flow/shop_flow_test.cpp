/*
 * Buys shop goods on a client that is connected to a server in the same process, and checks that
 * price, limits and outcome agree on both sides. The fixture logs in and gives 1000 gems. buyGoods
 * and checkGoods return a Missing, which counts as false when nothing stands in the way; after a
 * purchase, client.exchange() carries the request and brings the answer. The last test leaves the
 * fixture and looks at the shop window itself.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "common/gem_price.h"
#include "core/scratch_folder.h"
#include "player/building/shop_goods.h"
#include "player/building/storage_rules.h"
#include "player/shields.h"
#include "support/played_account.h"
#include "support/played_game.h"
#include "ui/common/window_registry.h"
#include "ui/shop/pages.h"

// Goods are bought on the client and sold by the server, at the same price and under the same conditions.
class ShopFlow : public testing::Test {
protected:
    void SetUp() override {
        client.logIn();
        client.give({GEM, 1000});
    }
    // The pair must name an existing row, as the result of findGoods is dereferenced unchecked.
    const ShopRow& goods(int itemFunc, int value) { return *findGoods(itemFunc, value); }
    server::Account& account() { return client.account(); }

    ScratchFolder scratch;
    ManualClock clock{2'240'000'000};  // dates from 2038 on need all 32 bits
    server::GameServer server{clock, Random(1), scratch.path};
    PlayedAccount client{server, clock};
    Player& player = client.player;
};

TEST_F(ShopFlow, AStorageIsFilledUpToItsShare) {
    const ShopRow& half = goods(FILL_GOLD, 50);
    // The goods' value of 50 is a percentage of the gold capacity, hence the division by 2. Only
    // the gap between this target and the gold already held is paid for.
    const int target = getAllRam(player.buildModel.buildList)[0] / 2, gems = player.gem;
    const int price = x_gem_exchange_resource(PriceKind::GoldOrWater, target - player.gold);
    EXPECT_EQ(fillOf(player, half).missing, target - player.gold);
    EXPECT_EQ(priceOf(player, half), (Cost{GEM, price}));
    EXPECT_FALSE(buyGoods(player, half));
    client.exchange();
    EXPECT_EQ(player.gold, target);
    EXPECT_EQ(player.gem, gems - price);
    EXPECT_EQ(buyGoods(player, half).what, Missing::Place) << "nobody pays for what doesn't fit";
    client.exchange();
    expectSame(player, account().village);
}

TEST_F(ShopFlow, AShieldGrowsAndThenIsOffTheShelfForDays) {
    const ShopRow &day = goods(SHIELD, 1), &two = goods(SHIELD, 2);
    EXPECT_FALSE(buyGoods(player, day));
    // The first shield is still unanswered, so a second purchase has to wait for the exchange.
    EXPECT_EQ(buyGoods(player, two).what, Missing::Unanswered);
    client.exchange();
    EXPECT_FALSE(buyGoods(player, two));
    client.exchange();
    // The two purchases add up: 1 + 2 days are 3 * 86400 = 259200 seconds.
    EXPECT_EQ(shieldSecondsLeft(player), 3 * 86400);
    EXPECT_EQ(account().shield_time, player.of<Shields>().shield_time);
    EXPECT_EQ(buyGoods(player, day).what, Missing::Busy);

    const int gems = player.gem;
    client.link->refusing = true;
    // The longer shield is a separate article and can still be bought while the short one is off
    // the shelf. Its refusal must return the gems, leave the three days alone and not start a wait
    // of its own.
    EXPECT_FALSE(buyGoods(player, goods(SHIELD, 7)));
    client.exchange();
    EXPECT_EQ(player.gem, gems);
    EXPECT_EQ(shieldSecondsLeft(player), 3 * 86400);
    EXPECT_FALSE(checkGoods(player, goods(SHIELD, 7))) << "it may be tried again";
}

TEST_F(ShopFlow, SlotsArePaidAndKept) {
    const int gems = player.gem;
    EXPECT_FALSE(buyGoods(player, goods(HERO_BAG_SLOTS, 5)));
    client.exchange();
    EXPECT_EQ(player.gem, gems - 50);
    EXPECT_EQ(account().boughtSlots[HERO_BAG_SLOTS], 5);
    EXPECT_TRUE(buyGoods(player, goods(ARENA_ATTEMPTS, 5))) << "not sold";
}

TEST_F(ShopFlow, BuildingsAreLimitedByTheTownHall) {
    const ShopRow& cannon = goods(NEW_BUILDING, CANNON);
    EXPECT_FALSE(checkGoods(player, cannon));
    const int free = getFreeBuildCount(player, SHOP_DEFENCE);
    // Put straight into the client's list, behind the server's back: checkGoods judges by the
    // player's own village, so no exchange is needed.
    for (int id : {501, 502}) player.buildModel.buildList[id] = {.serverId = id, .bId = CANNON, .lev = 1};
    EXPECT_EQ(checkGoods(player, cannon).what, Missing::Count);
    EXPECT_GT(townHallLevelFor(player, cannon), player.buildModel.townHallLevel());
    EXPECT_LT(getFreeBuildCount(player, SHOP_DEFENCE), free);
    // Here the limit is still zero, so the answer names the town hall level that allows the first
    // mortar instead of a full count.
    EXPECT_EQ(checkGoods(player, goods(NEW_BUILDING, MORTAR)), (Missing{Missing::Level, TOWN_HALL, 3})) << "none yet";

    const ShopRow& hut = goods(NEW_BUILDING, BUILDER_HUT);
    EXPECT_EQ(priceOf(player, hut), (Cost{GEM, 250}));
    // One more hut doubles the price, from 250 to 500 gems.
    player.buildModel.buildList[503] = {.serverId = 503, .bId = BUILDER_HUT, .lev = 1};
    EXPECT_EQ(priceOf(player, hut), (Cost{GEM, 500}));
}

TEST(ShopWindow, AGreyCardSaysWhyAndFollowsTheAccount) {
    PlayedGame game({.account = PreparedAccount{.townHall = 4}});
    game.play("log in\nwait 1");
    game.game().g_UIMgr->openPage(shop_goods_ui, {.category = SHOP_TREASURE});
    game.play(R"(wait 0.5
        expect ListView_BuildList[1]/Label_Price 超出最大量
        tap ListView_BuildList[1]
        wait 0.3
        expect Label_1 contains 黑铁已经达到)");
    Player& player = game.player();
    // The gold is taken from the player directly, so changed() has to announce it for the open
    // window to redraw its card.
    costResourse(player, {GOLD, player.gold});
    changed(player, Topic::Account);
    const int price = priceOf(player, *findGoods(FILL_GOLD, 10)).amount;
    game.play(fmt::format("wait 0.1\nexpect ListView_BuildList[1]/Label_Price {}", price));
}
