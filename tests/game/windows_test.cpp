#include "ui/common/window_registry.h"

#include <gmock/gmock.h>

#include "engine/widget/label.h"
#include "net/requests.h"
#include "player/player.h"
#include "support/game_screen.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> diary;
constexpr Page<std::string> a{"a"}, b{"b"}, small{"c", Lies::Above};

template <char name>
class NoteWindow : public Window {
public:
    NoteWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/ui_tips.json") {
        note("made");
        follow({Topic::Army, Topic::Training});
    }
    void opened(const std::string& parameter) { note("opened " + parameter); }
    static std::vector<std::string> examples(Game&) { return {}; }

protected:
    void closed() override { note("closed"); }
    void refresh() override { note("drawn"); }

private:
    void note(const std::string& what) { diary.push_back(name + (" " + what)); }
};

}  // namespace

class WindowsTest : public testing::Test, public GameScreen {
protected:
    WindowsTest() {
        diary.clear();
        game.MyPlayer = std::make_shared<Player>(clock, requests);
        windows.add<NoteWindow<'A'>>(a);
        windows.add<NoteWindow<'B'>>(b);
        windows.add<NoteWindow<'C'>>(small);
    }
    std::vector<std::string> newEntries() { return std::exchange(diary, {}); }
    NetMgr net;
    Timers timers;
    Requests requests{net, timers};
    WindowRegistry& windows =
        *(game.g_UIMgr = std::make_unique<WindowRegistry>(game, stage.scene()->shared_from_this()));
};

TEST_F(WindowsTest, PagesComeBackAsTheyWereLeft) {
    EXPECT_THAT(newEntries(), IsEmpty()) << "none is made before somebody asks for it";
    windows.openPage(a, "1");
    windows.openPage(b, "2");
    EXPECT_THAT(newEntries(),
                ElementsAre("A made", "A opened 1", "A drawn", "B made", "A closed", "B opened 2", "B drawn"));
    stage.pressBack();
    EXPECT_THAT(newEntries(), ElementsAre("B closed", "A drawn"))
        << "not opened anew: its tabs and lists stand where they stood";

    windows.openPage(b, "3");
    windows.openPage(a, "4");
    newEntries();
    windows.closeTop();
    windows.closeTop();
    EXPECT_THAT(newEntries(), ElementsAre("A closed", "B drawn", "B closed", "A opened 1", "A drawn"))
        << "it showed something else in between";
    windows.closeTop();
    EXPECT_EQ(windows.topPage(), "");
    step(0.5);
    EXPECT_FALSE(shown("Panel_Shade"));
}

TEST_F(WindowsTest, OneAboveLeavesTheOtherInSight) {
    windows.openPage(a, "1");
    newEntries();
    windows.openPage(small, "2");
    EXPECT_THAT(newEntries(), ElementsAre("C made", "C opened 2", "C drawn"));
    const auto& order = windows.layer().children();
    EXPECT_EQ(order[order.size() - 2]->name, "Panel_Shade") << "it dims the lower one and takes its touches";

    windows.openPage(b, "3");
    EXPECT_THAT(newEntries(), ElementsAre("B made", "A closed", "C closed", "B opened 3", "B drawn"));
    stage.pressBack();
    EXPECT_THAT(newEntries(), ElementsAre("B closed", "A drawn", "C drawn"));
    windows.closePage(a.key);
    EXPECT_THAT(newEntries(), ElementsAre("A closed"));
    EXPECT_EQ(windows.topPage(), small.key);
}

TEST_F(WindowsTest, OneThatShrinksAwayStaysBetweenThoseThatItLayBetween) {
    const auto fromBelow = [this] {
        std::string names;
        for (const auto& node : windows.layer().children())
            for (const auto* key : {&a.key, &b.key, &small.key})
                if (node->visible() && node.get() == &windows.find(*key)->root()) names += *key;
        return names;
    };
    windows.openPage(a, "1");
    windows.openPage(small, "2");
    windows.closeTop();
    EXPECT_EQ(fromBelow(), "ac") << "its closing can be seen";
    windows.openPage(b.with("3").above());
    EXPECT_EQ(fromBelow(), "acb");
    step(0.5);
    EXPECT_EQ(fromBelow(), "ab");

    windows.openPage(small, "4");
    windows.closePage(b.key);
    EXPECT_EQ(fromBelow(), "abc") << "it closes under another one";
}

TEST_F(WindowsTest, ThoseOutOfSightLeaveTheBackKeyToOthers) {
    windows.openPage(a, "1");
    windows.layer().setVisible(false);
    stage.pressBack();
    EXPECT_EQ(windows.topPage(), a.key);
    windows.layer().setVisible(true);
    stage.pressBack();
    EXPECT_EQ(windows.topPage(), "");
}

TEST_F(WindowsTest, ManyChangesAreDrawnOnceAndOnlyWhileOpen) {
    windows.openPage(a, "1");
    newEntries();
    for (int i = 0; i < 5; ++i) changed(*game.MyPlayer, Topic::Army, Topic::Training);
    EXPECT_THAT(newEntries(), IsEmpty());
    step(0.1);
    EXPECT_THAT(newEntries(), ElementsAre("A drawn"));
    changed(*game.MyPlayer, Topic::Friends);
    step(0.1);
    EXPECT_THAT(newEntries(), IsEmpty()) << "it doesn't show friends";
    windows.closeTop();
    newEntries();
    changed(*game.MyPlayer, Topic::Army);
    step(0.1);
    EXPECT_THAT(newEntries(), IsEmpty());
}
