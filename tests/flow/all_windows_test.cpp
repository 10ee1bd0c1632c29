/*
 * Plays the game's client with time advanced by the tests themselves, once with a new account and
 * once with a full one. The main test takes the window registry's keys, opens each window with its
 * examples, checks where its texts lie and presses its controls one by one, answering dialogs and
 * going home after each press. Shorter tests cover a tap beside a window, the dismissal of troops
 * and the sign-in award.
 */
#include <gmock/gmock.h>

#include <set>

#include "core/log.h"
#include "devtools/tours/local_play.h"
#include "engine/tools/text_check.h"
#include "engine/widget/label.h"
#include "player/player.h"
#include "scene/scenes.h"
#include "ui/building/pages.h"
#include "ui/common/dialogs.h"
#include "ui/common/window_registry.h"

using testing::IsEmpty;

// Opens every window of the game with a new and with a full account, looks for texts out of their place, and presses
// whatever can be pressed. A window that is opened with something names its cases in its `examples`.
class AllWindowsTest : public testing::TestWithParam<bool> {
protected:
    AllWindowsTest() : play({.account = GetParam() ? fullAccount() : PreparedAccount{}, .developer = true}) {
        EXPECT_TRUE(play.logIn());
        play.pass(3);  // the mist clears
    }
    void TearDown() override { EXPECT_THAT(play.errors, IsEmpty()); }
    static PreparedAccount fullAccount() {
        return {.townHall = 10, .army = true, .spells = true, .heroes = true, .name = "夜雨声烦"};
    }
    WindowRegistry& windows() { return *play.client.game->g_UIMgr; }

    // Goes depth first, parents before children. A hidden node cuts off its whole subtree, while a
    // disabled widget is just left out itself and its children are still searched.
    static void collect(Node& node, std::vector<Widget*>& controls) {
        if (!node.visible()) return;
        auto* widget = dynamic_cast<Widget*>(&node);
        if (widget && widget->onTap && widget->enabled()) controls.push_back(widget);
        for (const auto& child : node.children()) collect(*child, controls);
    }
    // Collects anew on each call, because a press can change what is visible or enabled. The name
    // goes into pressed as the control is chosen, so two controls that share a name count as one.
    // Null means that nothing new is left and ends the caller's loop.
    Widget* notYetPressed(Window& window) {
        std::vector<Widget*> controls;
        collect(window.root(), controls);
        for (Widget* control : controls)
            if (pressed.insert(control->name).second) return control;
        return nullptr;
    }
    void answerDialogs() {
        const Dialogs& dialogs = *play.client.game->dialogs;
        // Confirming one dialog can bring up another, so the panels are gone through three times,
        // with a pause after each press.
        for (int i = 0; i < 3; ++i)
            for (const auto& dialog : {dialogs.mBoxPanel(), dialogs.popupPanel(), dialogs.shoppingPanel()})
                if (auto* confirm = dialog ? dynamic_cast<Widget*>(dialog->find("Button_Confirm")) : nullptr) {
                    confirm->press();
                    play.pass(0.3);
                }
    }
    // A button may have started a fight.
    void comeHome() {
        // Waits before it reads the scene's type, since a change may still be under way, and again
        // after its own change. A failed ASSERT_TRUE leaves just this method, not the calling
        // test.
        GameManager& manager = *play.client.game->Manager;
        const auto hasArrived = [&] { return !manager.changingScene() && !manager.awaitsScene(); };
        ASSERT_TRUE(play.passUntil(hasArrived));
        if (manager.currentSceneType() != ENUM_SCENE_TYPE::Village) manager.runScene(village_scene);
        ASSERT_TRUE(play.passUntil(hasArrived));
    }

    // Declared before play and so built before it: the capture exists when the constructor logs
    // in.
    LogCapture log;
    LocalPlay play;
    std::set<std::string> pressed;
};

TEST_P(AllWindowsTest, OpenShowAnswerAndClose) {
    for (const std::string_view key : windows().keys()) {
        // Cleared per window, not per example: a control pressed under the first example is
        // skipped under the second, but one that appears there for the first time is pressed.
        pressed.clear();
        for (const Opening& opening : windows().examples(key)) {
            windows().openPage(opening);
            play.pass(1.5);  // the slowest one has dropped in
            // This reference is used again after closeAll and openPage, so it relies on the
            // registry keeping the same Window object for a key.
            Window& window = *windows().find(key);
            EXPECT_THAT(misplacedTexts(window.root()), IsEmpty()) << key;
            while (Widget* control = notYetPressed(window)) {
                // Copied, because the press may destroy the control and the message still needs
                // the name.
                const std::string name = control->name;
                EXPECT_TRUE(control->press()) << key << ' ' << name;
                play.pass(0.1);
                answerDialogs();
                comeHome();
                windows().closeAll();
                windows().openPage(opening);
            }
            windows().closeAll();
            play.pass(0.4);
            EXPECT_FALSE(window.root().visible()) << key;
        }
    }
    EXPECT_EQ(log.count(" is missing"), 0) << testing::PrintToString(log.lines());
    EXPECT_EQ(log.count("is of another type"), 0);
}

TEST_P(AllWindowsTest, ATapBesideTheWindowClosesIt) {
    for (const std::string_view key : windows().keys())
        for (const Opening& opening : windows().examples(key)) {
            windows().openPage(opening);
            Window& window = *windows().find(key);
            if (!window.root().find("Panel_close")) continue;
            play.pass(1.5);
            play.client.stage.touchDown(0, {4, 400});
            play.pass(0.1);
            play.client.stage.touchUp(0);
            EXPECT_FALSE(window.isOpen()) << key;
            windows().closeAll();
        }
}

TEST_P(AllWindowsTest, TroopsAreMarkedAndDismissed) {
    const Player& player = *play.client.game->MyPlayer;
    const auto army = [&] { return player.armyCampMgr.troopList; };
    const int there = army().front().num, type = army().front().type;
    const auto press = [&](const char* name, int times = 1) {
        for (; times > 0; --times) ASSERT_TRUE(shownWidget(play.client.stage, name)->press()) << name;
        play.pass(0.1);
    };
    const auto shown = [&] {
        return dynamic_cast<Label&>(*shownWidget(play.client.stage, "ListView_camp[1]/count")).text();
    };

    windows().openPage(build_info_ui, {player.buildModel.firstOf(ARMY_CAMP)->serverId});
    play.pass(0.5);
    EXPECT_FALSE(shownWidget(play.client.stage, "Button_comfire"));
    // Two presses more than there are troops: with 10 in the camp it's 12, and the count has to
    // stop at x0.
    press("ListView_camp[1]/Button_delete", there + 2);
    EXPECT_EQ(shown(), "x0") << "not more than there are";
    press("Button_cancel");
    EXPECT_EQ(shown(), "x" + std::to_string(there));
    press("ListView_camp[1]/Button_delete", 2);
    press("Button_comfire");
    EXPECT_EQ(numOf(army(), type), there - 2);
    EXPECT_EQ(numOf(play.accountOf(play.client).village.armyCampMgr.troopList, type), there - 2);
    EXPECT_FALSE(shownWidget(play.client.stage, "Button_comfire"));
}

TEST_P(AllWindowsTest, TheAwardOfASignInIsShown) {
    sendDailySignReq(*play.client.game->MyPlayer, false);
    play.pass(0.5);
    auto* line = dynamic_cast<Label*>(shownWidget(play.client.stage, "Panel_Gained/Label_text"));
    ASSERT_TRUE(line);
    EXPECT_THAT(line->text(), testing::EndsWith(GetItem(signAwardItems(1).front().type_id)->name));
}

INSTANTIATE_TEST_SUITE_P(Accounts, AllWindowsTest, testing::Bool(),
                         [](const auto& info) { return info.param ? "Full" : "New"; });
