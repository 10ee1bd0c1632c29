#include <gmock/gmock.h>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "support/game_screen.h"
#include "ui/common/pieces/number_picker.h"
#include "ui/common/pieces/popup_menu.h"
#include "ui/common/strips.h"

using testing::ElementsAre;

class SharedWidgetsTest : public testing::Test, public GameScreen {
protected:
    template <class Kind, class... More>
    Kind& put(Vec2 corner, More... more) {
        auto& widget = stage.scene()->make<Kind>(ui, more...);
        widget.setAnchor({});
        widget.setPosition(corner);
        return widget;
    }
    void swipe(Vec2 from, Vec2 way, double seconds) {
        stage.touchDown(1, from);
        const int frames = static_cast<int>(seconds / frame);
        for (int i = 1; i <= frames; ++i) {
            stage.touchMove(1, from + way * (static_cast<float>(i) / frames));
            step(frame);
        }
        stage.touchUp(1);
    }
    std::shared_ptr<Widget> card(int tag) {
        auto item = std::make_shared<Button>(ui);
        item->setSize({100, 120});
        item->tag = tag;
        return item;
    }
};

TEST_F(SharedWidgetsTest, ANumberAlwaysComesToRestInTheMiddle) {
    auto& picker = put<JQNumberList>({100, 100}, 8, Size{300, 80});
    int changes = 0;
    picker.callBack = [&] { ++changes; };
    picker.setSelectNum(5);
    picker.setSelectNum(9);
    EXPECT_EQ(picker.getChooseNum(), 5);
    EXPECT_EQ(changes, 0) << "code that chooses knows";

    struct Case {
        float way;
        double seconds;
        int number;
    };
    for (const auto [way, seconds, number] :
         {Case{-30, 0.5, 6}, Case{40, 0.5, 5}, Case{-2000, 0.4, 8}, Case{2500, 0.4, 1}}) {
        swipe({250, 140}, {way, 0}, seconds);
        step(3);
        EXPECT_EQ(picker.getChooseNum(), number) << "after a swipe by " << way;
        EXPECT_FLOAT_EQ(picker.scrolled(), 75.0f * (number - 1));
    }
    EXPECT_GT(changes, 0);
    stage.wheel({250, 140}, -1);
    step(1);
    EXPECT_FLOAT_EQ(picker.scrolled(), 75) << "a notch of the wheel leads to the next one";
    EXPECT_EQ(put<JQNumberList>({100, 300}, 0, Size{300, 80}).getChooseNum(), 0);
}

TEST_F(SharedWidgetsTest, StripItemsAreTappedScrolledOrPulledOut) {
    auto& strip = put<JQTableView>({100, 100});
    strip.setSize({400, 120});
    for (int tag = 1; tag <= 8; ++tag) strip.appendItem(card(tag));
    std::vector<std::string> seen;
    strip.touchCallBack = [&](int tag) { seen.push_back("tap " + std::to_string(tag)); };
    strip.pulledOut = [&](int tag, const Touch& touch) {
        seen.push_back("out " + std::to_string(tag));
        stage.handOver(touch.id, *stage.scene());
        strip.removeChildByTag(tag);
    };
    stage.scene()->touch().began = [](const Touch&) { return true; };

    step(frame);
    tap({270, 160});
    swipe({270, 160}, {0, 40}, 0.3);  // not far enough
    swipe({270, 160}, {0, 90}, 0.3);
    EXPECT_THAT(seen, ElementsAre("tap 2", "out 2"));
    EXPECT_FALSE(strip.getChildByTag(2));
    tap({270, 160});
    swipe({450, 160}, {-220, 8}, 0.5);
    step(2);
    EXPECT_GT(strip.scrolled(), 100);
    EXPECT_THAT(seen, ElementsAre("tap 2", "out 2", "tap 3")) << "the gap has closed; a swipe is no tap";

    int handedOut = 0;
    strip.pulledOut = [&](int, const Touch&) { ++handedOut; };  // the item stays: there are more of its kind
    strip.scrollTo(0);
    swipe({160, 160}, {0, 200}, 0.3);
    EXPECT_EQ(handedOut, 1);
}

TEST_F(SharedWidgetsTest, NewLinesOfALogComeOnTopAndMoveNothingUnderAFinger) {
    auto& log = put<JQListView>({100, 100});
    log.setSize({300, 100});
    const auto add = [&](int tag) {
        auto line = std::make_shared<Widget>();
        line->setSize({280, 20});
        line->tag = tag;
        log.appendItem(line);
    };
    for (int tag = 1; tag <= 8; ++tag) add(tag);
    step(0.5);
    EXPECT_EQ(log.row(0)->tag, 8);
    EXPECT_FLOAT_EQ(log.scrolled(), 0);

    stage.touchDown(1, {200, 150});
    stage.touchMove(1, {200, 170});
    stage.touchMove(1, {200, 190});
    step(frame);
    const auto place = log.content().childByTag(5)->worldBox();
    add(9);
    EXPECT_EQ(log.content().childByTag(5)->worldBox().origin.y, place.origin.y);
}

TEST_F(SharedWidgetsTest, AMenuStaysOnTheScreenAndClosesBeforeItActs) {
    std::vector<std::string> seen;
    PopupMenu menu(ui, *stage.scene(), "夜雨声烦",
                   {{"私聊", [&] { seen.push_back(shown("Panel_Menu") ? "open" : "closed"); }}, {"参观", {}}});
    menu.enableItem(1, false);
    for (const float height : {5.0f, 360.0f, 715.0f}) {
        menu.showAndPointTo({300, height});
        const Rect box = shown("Panel_Menu")->worldBox();
        EXPECT_GE(box.origin.y, 0) << height;
        EXPECT_LE(box.origin.y + box.size.height, 720) << height;
        EXPECT_NEAR(shown("Image_Arrow")->worldBox().centre().y, height, 0.1);
    }
    menu.showAndPointTo({300, 360});
    const Rect box = shown("Panel_Menu")->worldBox();
    tap({box.centre().x, box.origin.y + 50});  // the lower one, which is greyed
    EXPECT_TRUE(shown("Panel_Menu"));
    tap({box.centre().x, box.origin.y + 125});
    EXPECT_THAT(seen, ElementsAre("closed"));
    menu.open("阿银", {{"参观", [&] { seen.push_back("visit"); }}}, {1270, 360});
    const Rect turned = shown("Panel_Menu")->worldBox();
    EXPECT_LE(turned.origin.x + turned.size.width, 1270);
    EXPECT_FALSE(shown("Button_Menu2"));
    tap("Button_Menu1");
    EXPECT_THAT(seen, ElementsAre("closed", "visit"));
    menu.show({300, 300});
    tap(Vec2{20, 20});
    EXPECT_FALSE(shown("Panel_Menu"));
    menu.show({300, 300});
    tap(shown("Label_TargetName")->worldBox().centre());
    EXPECT_FALSE(shown("Panel_Menu"));
}
