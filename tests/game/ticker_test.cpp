#include "ui/common/ticker.h"

#include <gmock/gmock.h>

#include "engine/widget/label.h"
#include "support/design_tables.h"
#include "support/game_screen.h"
#include "ui/common/tips.h"

class TickerTest : public testing::Test, public GameScreen {
protected:
    TickerTest() { ticker.sys_msg_init(*stage.scene()); }

    Broadcast townHall(const std::string& name) { return {.type = 5, .params = {name, "8"}}; }
    // The line in the middle of the band.
    std::string line() {
        Widget* band = shown("Panel_Ticker");
        if (!band) return "";
        for (const auto& child : band->children())
            if (const auto* label = dynamic_cast<Label*>(child.get()); label && label->position().y == 26)
                return label->text();
        return "";
    }
    Ticker& ticker = game.tips->ticker;
};

TEST_F(TickerTest, ALineStaysLingersAndLeavesTheBandHidden) {
    ticker.sys_msg_pushData(townHall("甲"));
    EXPECT_EQ(line(), "开疆扩土！恭贺【甲】大本营达到8级");
    step(12.5);
    EXPECT_TRUE(ticker.shown());
    step(0.7);
    EXPECT_FALSE(ticker.shown());
}

TEST_F(TickerTest, AnAnnouncementGoesFirstOnceOthersWait) {
    const Broadcast news{.type = 1, .text = "今晚维护"};
    ticker.sys_msg_pushData(townHall("甲"));
    ticker.sys_msg_pushData(news);
    step(1);
    EXPECT_THAT(line(), testing::HasSubstr("甲")) << "nobody else waits: it takes its turn";
    ticker.sys_msg_pushData(townHall("乙"));
    ticker.sys_msg_pushData({.type = 1, .text = "马上维护"});
    step(1.1);
    EXPECT_EQ(line(), "马上维护");
    step(7.6);
    EXPECT_EQ(line(), "今晚维护");
    step(7.6);
    EXPECT_THAT(line(), testing::HasSubstr("乙"));
}

TEST_F(TickerTest, WhatWaitsComesWithTheNextSceneThatCarriesTheBand) {
    ticker.sys_msg_pushData(townHall("甲"));
    ticker.sys_msg_pushData(townHall("乙"));
    newScene();
    ticker.sys_msg_reset_parent(nullptr);
    ticker.sys_msg_pushData(townHall("丙"));
    step(20);
    ticker.sys_msg_reset_parent(&newScene());
    EXPECT_THAT(line(), testing::HasSubstr("乙"));
}

TEST_F(TickerTest, ABroadcastWithoutALineIsPassedOver) {
    ticker.sys_msg_pushData({.type = 2, .params = {"甲", "no item", "3"}});
    ticker.sys_msg_pushData({.type = 99});
    ticker.sys_msg_pushData(townHall("乙"));
    EXPECT_THAT(line(), testing::HasSubstr("乙"));
}

TEST(TickerLine, NamesTheItemInTheColourOfItsQuality) {
    const OtherRows<EquipRow> equip{
        &CSVConfig::equip, &CSVHashConfig::equip, {{.id = 4000, .name = "铁剑", .color = 3}}};
    const auto pieces = tickerLine({.type = 2, .params = {"甲", "4000", "3"}});
    ASSERT_EQ(pieces.size(), 5u);
    EXPECT_EQ(pieces[1].color, (Color{0, 255, 40}));
    EXPECT_EQ(pieces[3].text, "铁剑x3");
    EXPECT_EQ(pieces[3].color, (Color{0x4F, 0xB4, 0xFF}));
}
