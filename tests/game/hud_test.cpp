#include "ui/hud/hud.h"

#include "engine/widget/label.h"
#include "net/requests.h"
#include "player/attributes.h"
#include "player/player.h"
#include "support/design_tables.h"
#include "support/game_screen.h"
#include "ui/common/window_registry.h"
#include "ui/login/notice.h"

class HudTest : public testing::Test, public GameScreen {
protected:
    HudTest() {
        loadDesignTables();
        game.MyPlayer = std::make_shared<Player>(clock, requests);
        player().lev = 1;
        player().buildModel.buildList[1] = {.serverId = 1, .bId = TOWN_HALL, .lev = 1};
        enter();
    }
    void enter() { hud_init(game).attach(newScene()); }
    Player& player() { return *game.MyPlayer; }
    std::string text(std::string_view label) { return find<Label>(label).text(); }
    void hear(std::vector<p_key_value> changes) { receive_attr_change(player(), {std::move(changes)}); }

    NetMgr net;
    Timers timers;
    Requests requests{net, timers};
};

TEST_F(HudTest, FeaturesAppearWithTheLevels) {
    const auto seen = [this] {
        std::string all;
        for (const char* button : {"Button_VIP", "Button_31", "Btn_Friend", "Btn_System", "Button_93", "Button_94",
                                   "Button_91", "Btn_slave"})
            all += shown(button) ? '1' : '0';
        return all;
    };
    EXPECT_EQ(seen(), "00000000");
    for (const auto& [level, buttons] : std::map<int, const char*>{
             {2, "11000000"}, {3, "11100000"}, {4, "11110000"}, {5, "11111000"}, {6, "11111100"}}) {
        hear({{ATTR_LEVEL, level}});
        step(0.1);
        EXPECT_EQ(seen(), buttons) << "level " << level;
    }
    player().buildModel.buildList[1].lev = 2;
    changed(player(), Topic::Buildings);
    step(0.1);
    EXPECT_EQ(seen(), "11111110");
    player().buildModel.buildList[1].lev = 3;
    hear({{ATTR_FIRST_CHARGE, 1}});
    step(0.1);
    EXPECT_EQ(seen(), "10111111") << "the first payment is made once";
}

TEST_F(HudTest, FiguresCountToTheirNewValue) {
    player().gold = 800;
    enter();
    EXPECT_EQ(text("GoldNum"), "800") << "nothing counts when the village is entered";
    player().gold = 1300;
    player().gem = 70;
    changed(player(), Topic::Account);
    step(0.53);
    EXPECT_EQ(text("GoldNum"), "1050");
    EXPECT_EQ(text("GemNum"), "70");
    player().gold = 50;
    changed(player(), Topic::Account);
    step(0.13);
    EXPECT_EQ(text("GoldNum"), "950") << "from what is shown";
    step(1);
    EXPECT_EQ(text("GoldNum"), "50");
}

TEST_F(HudTest, TheWaysToWarCloseWithATapElsewhere) {
    tap("Btn_Attack");
    ASSERT_TRUE(shown("Button_Loot"));
    tap({480, 130});
    EXPECT_TRUE(shown("Button_Loot"));
    tap({640, 360});
    EXPECT_FALSE(shown("Button_Loot"));
}

TEST_F(HudTest, SwitchesHoldWhenTheWindowIsOpenedAgain) {
    const auto open = [this] {
        tap("Panel_MyLevel");
        tap("Button_CheckSetup");
        step(0.5);
    };
    open();
    tap("CheckBox_MusicSwitch");
    EXPECT_FALSE(shown("CheckBox_MusicSwitch")->find("Label_MusicOn")->visible());
    tap("Btn_Cls");
    step(0.5);
    open();
    EXPECT_FALSE(shown("CheckBox_MusicSwitch")->find("Label_MusicOn")->visible());
    EXPECT_TRUE(shown("CheckBox_SoundSwitch")->find("Label_MusicOn")->visible());
    EXPECT_FALSE(shown("Button_Help")) << "for developers only";
    EXPECT_FALSE(game.g_UIMgr->find("gm_cmd_ui"));
}

TEST(NewsSections, AreTitledAndHoldAText) {
    const auto line = [](const char* text, int type = 0) { return NoticeLine{.text = text, .type = type}; };
    const auto sections =
        newsSections({line("headline", 1), line("dear all"), line("A", 1), line("B", 1), line("one"), line("two")});
    ASSERT_EQ(sections.size(), 1u);
    EXPECT_EQ(sections[0].title, "B");
    EXPECT_EQ(sections[0].body, "one\ntwo");
}
