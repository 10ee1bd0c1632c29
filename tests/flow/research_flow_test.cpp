/*
 * Plays a scripted session on a prepared account: one technology is researched although water is
 * short, a second one's window reports that research is busy, and gems finish the job. The
 * player's state is then compared with the account on the server.
 */
#include <gtest/gtest.h>

#include "game.h"
#include "player/player.h"
#include "support/played_game.h"

TEST(ResearchWindows, BuyWhatIsMissingKeepOthersWaitingAndFinishForGems) {
    static constexpr int swordsman = 1, material = 10401;
    PlayedGame game({.account = PreparedAccount{.townHall = 5, .gems = 5000, .then = [](server::Account& account) {
                                                    account.village.items[material] = 9;
                                                    // Leaves exactly 100 water, whatever amount the
                                                    // prepared village starts with.
                                                    costResourse(account.village, {WATER, account.village.water - 100});
                                                }}});
    game.play(R"(
        log in
        tap building:laboratory
        wait 0.6
        tap action:research
        wait 0.6
        tap tech_1/btn_trainarmy
        wait 0.6
        tap Button_upgrade
        wait 0.5
        tap Button_Confirm
        wait 1
        expect Label_upgraddingname 步兵(等级2)
        tap tech_2/btn_trainarmy
        wait 0.3
        expect Label_1 其他科技正在升级中
        tap Button_immediate
        wait 0.5
        tap Button_Confirm
        wait 1
        expect Label_tips1 shown
        expect tech_1/Label_ArmyLevel 2)");

    const Player& player = game.player();
    const Village& kept = game.account().village;
    EXPECT_EQ(getTechnologyLevelByType(kept.labMgr, swordsman), 2);
    // Nine were given and six are left, so the one upgrade used up three.
    EXPECT_EQ(player.items.at(material), 6);
    // The gem price isn't pinned: both sides must agree and something must have been spent.
    EXPECT_EQ(player.gem, kept.gem);
    EXPECT_LT(player.gem, 5000);
}
