#include "ui/common/remedy.h"

#include <gmock/gmock.h>

#include "engine/widget/label.h"
#include "player/building/building_requests.h"
#include "support/game_screen.h"
#include "support/played_account.h"
#include "ui/common/dialogs.h"

// What a player lacks is offered for gems, and the order goes on by itself.
class RemedyTest : public testing::Test, public GameScreen {
protected:
    void SetUp() override {
        client.logIn();
        game.MyPlayer = std::shared_ptr<Player>(std::shared_ptr<void>(), &player);
        client.give({GEM, 100'000});
    }
    void answer(std::string_view button) {
        step(0.5);
        tap(button);
        client.pass(1);
        step(0.5);
    }
    std::string asked() { return shown("Label_PromptText") ? find<Label>("Label_PromptText").text() : ""; }

    server::GameServer server{clock, Random(1), scratch.path / "server"};
    PlayedAccount client{server, clock};
    Player& player = client.player;
};

TEST_F(RemedyTest, ABoughtResourceRepeatsTheOrderOnce) {
    const int lacking = 700;
    client.take({GOLD, held(player, GOLD)});
    int orders = 0, done = 0;
    attempt(game, [&] {
        ++orders;
        const Missing missing = checkResourseEnough(player, {GOLD, lacking});
        done += !missing;
        return missing;
    });
    EXPECT_EQ(asked(), "确定购买700黑铁吗?");
    const int gems = held(player, GEM);
    answer("Button_Confirm");
    EXPECT_EQ(orders, 2);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(held(player, GOLD), lacking);
    EXPECT_EQ(gems - held(player, GEM), priceOf({.kind = GOLD, .amount = lacking}));
    expectSame(player, client.account().village);
}

TEST_F(RemedyTest, NothingIsOfferedThatTheStoragesCannotHold) {
    attempt(game, [&] { return checkResourseEnough(player, {GOLD, 40'000}); });
    EXPECT_FALSE(game.dialogs->shoppingPanel());
    EXPECT_EQ(asked(), "黑铁不足\n仓库容量不足，请先建造或升级仓库");
}

TEST_F(RemedyTest, ABusyBuilderIsFreedForGems) {
    int orders = 0;
    const Command order = [&] { return ++orders == 1 ? Missing{Missing::Builder} : Missing{}; };
    attempt(game, order);
    EXPECT_EQ(asked(), "工人不足") << "there are none to free";
    answer("Button_Confirm");

    const auto obstacle =
        std::ranges::find_if(player.buildModel.buildList, [](const auto& entry) { return entry.second.bId >= 900; });
    ASSERT_FALSE(removeBuild(player, obstacle->first));
    orders = 0;
    attempt(game, order);
    EXPECT_EQ(asked(), "是否立即完成一个加速时间最少的建筑？");
    answer("Button_Confirm");
    EXPECT_THAT(asked(), testing::HasSubstr("的加速么?"));
    answer("Button_Confirm");
    EXPECT_EQ(orders, 2);
    EXPECT_EQ(getMinTimeUpdateBuild(player.buildModel.buildList).serverId, 0);
}

TEST_F(RemedyTest, ReasonsNameWhatIsNeeded) {
    EXPECT_EQ(reasonOf({Missing::Level, TOWN_HALL, 5}), "需要大本营达到5级");
    EXPECT_EQ(reasonOf({Missing::Resource, OIL, 10}), "魔金不足");
    for (int what = Missing::Builder; what <= Missing::Unknown; ++what)
        EXPECT_NE(reasonOf({static_cast<Missing::What>(what), 1, 1}), "") << what;
}
