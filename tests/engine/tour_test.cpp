#include "engine/tools/tour.h"

#include <numeric>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "ui_fixture.h"

namespace {
struct Tours : UiTest {
    std::string pictures;

    TourResult play(std::string_view steps) {
        return playTour(steps, {.stage = [this]() -> Stage& { return stage; },
                                .step = [this](double seconds) { stage.step(seconds); },
                                .pass = [this](double seconds) { stage.step(seconds); },
                                .picture =
                                    [this](const std::string& name) {
                                        pictures += name;
                                        return true;
                                    }});
    }
};
}  // namespace

TEST_F(Tours, PlayAsAPlayerWould) {
    Widget& root = show(R"({ "size": [600, 400], "column": [
        { "name": "TextField_Name" }, { "name": "btn_ok", "text": "确定" }, { "name": "Label_Answer", "text": "…" }] })");
    dynamic_cast<Button*>(root.find("btn_ok"))->onTap = [&] {
        root.after(3, [&] { dynamic_cast<Label*>(root.find("Label_Answer"))->setText("你好 世界"); });
    };
    const auto result = play(
        "# a comment\n"
        "tap TextField_Name\n"
        "type 世界 和平\n"
        "expect TextField_Name 世界 和平\n"
        "tap btn_ok\n"
        "wait 3.1\n"
        "expect Label_Answer contains 好 世\n"
        "expect btn_ok enabled\n"
        "picture done\n");
    EXPECT_TRUE(result) << result.line << ": " << result.reason;
    EXPECT_EQ(pictures, "done");
}

TEST_F(Tours, ReachRowsOfLongLists) {
    auto& list = dynamic_cast<ListView&>(show(R"({ "name": "ListView_a", "size": [300, 400],
        "each": { "height": 80, "row": [{ "name": "btn_look", "size": [100, 64] }, { "name": "Label_Number" }] } })"));
    std::vector<int> numbers(40), looked;
    std::iota(numbers.begin(), numbers.end(), 1);
    list.show(numbers, std::identity(), [&](int number, Widget& row) {
        dynamic_cast<Label*>(row.find("Label_Number"))->setNumber(number);
        dynamic_cast<Button*>(row.find("btn_look"))->onTap = [&, number] { looked.push_back(number); };
    });
    const auto result =
        play("tap ListView_a[2]/btn_look\ntap ListView_a[30]/btn_look\nexpect ListView_a[30]/Label_Number 30");
    EXPECT_TRUE(result) << result.reason;
    EXPECT_EQ(looked, (std::vector<int>{2, 30}));

    const float before = list.scrolled();
    EXPECT_TRUE(play("wheel ListView_a by 3\nwait 1"));
    EXPECT_LT(list.scrolled(), before);
}

TEST_F(Tours, EndAtTheFirstStepThatFails) {
    Widget& root = show(
        R"({ "size": [600, 400], "stack": [{ "name": "btn_ok" }, { "name": "btn_over", "size": [600, 400], "hidden": true }] })");
    for (const auto& [steps, line, reason] : std::vector<std::tuple<const char*, int, const char*>>{
             {"wait 1\ntap btn_none", 2, "btn_none isn't shown"},
             {"wait for btn_none within 1", 1, "has not come"},
             {"expect btn_ok 好", 1, "btn_ok says \"\""},
             {"wait until btn_ok is gone within 1", 1, "is still there"},
             {"dance", 1, "there is no step \"dance\""},
             {"drag 1 2", 1, "drag to where"}}) {
        const auto result = play(steps);
        EXPECT_EQ(result.line, line) << steps;
        EXPECT_NE(result.reason.find(reason), std::string::npos) << result.reason;
    }
    root.find("btn_over")->setVisible(true);
    EXPECT_NE(play("tap btn_ok").reason.find("btn_over lies over btn_ok"), std::string::npos);
}
