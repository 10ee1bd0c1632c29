/*
 * Plays seeded random taps, back presses and long waits through a client whose incoming packets
 * are held back, then checks that the client's village and the server's record of it tell the
 * same. The link wrapper delays what the client receives, while what it sends goes out at once.
 * The test logs in, gives both sides equal resources by hand, and runs rounds of hasty actions,
 * each followed by a pause long enough for late packets before the comparison. One round also cuts
 * the connection and logs in again.
 */
#include <gtest/gtest.h>

#include <fmt/format.h>

#include <deque>

#include "core/log.h"
#include "devtools/tours/local_play.h"
#include "engine/widget/label.h"
#include "player/player.h"
#include "scene/map/map_targets.h"

namespace {

// What the server says takes its time to arrive.
class SlowLink : public Link {
public:
    SlowLink(std::unique_ptr<Link> link, const Clock& clock) : link_(std::move(link)), clock_(clock) {}

    void send(std::string packet) override { link_->send(std::move(packet)); }
    void poll(std::vector<std::string>& packets) override {
        std::vector<std::string> fresh;
        link_->poll(fresh);
        // The delay counts from the poll that fetched the packet: one fetched at 10.0 is handed
        // over by the first poll at 10.4 or later. Since the delay is the same for all, the queue
        // stays sorted by due time, so looking at its front is enough and packets keep their
        // order.
        for (auto& packet : fresh) onTheWay_.emplace_back(clock_.steady() + 0.4, std::move(packet));
        for (; !onTheWay_.empty() && onTheWay_.front().first <= clock_.steady(); onTheWay_.pop_front())
            packets.push_back(std::move(onTheWay_.front().second));
    }
    State state() const override { return link_->state(); }
    void close() override { link_->close(); }

private:
    std::unique_ptr<Link> link_;
    // Held by reference, so the clock must outlive the link.
    const Clock& clock_;
    std::deque<std::pair<double, std::string>> onTheWay_;
};

// Names to pick from, whether or not they are on the screen: tap() does nothing for one it can't
// find.
const std::vector<std::string> tempting{"Button_Confirm",
                                        "btn_confirm_build",
                                        "Btn_BuildShop",
                                        "btnShop1",
                                        "btnShop2",
                                        "btnShop4",
                                        "btnShop6",
                                        "ListView_BuildList[1]",
                                        "ListView_BuildList[2]",
                                        "ListView_BuildList[3]",
                                        "ListView_BuildList[4]",
                                        "btn_back",
                                        "Button_upgrade",
                                        "operation_1/button",
                                        "operation_4/button",
                                        "operation_5/button",
                                        "operation_6/button",
                                        "operation_11/button",
                                        "operation_12/button",
                                        "Button_Cancel",
                                        "building_1",
                                        "building_3",
                                        "building_4",
                                        "building_5",
                                        "building_10",
                                        "cell_15_27",
                                        "cell_26_32",
                                        "Btn_Attack",
                                        "Panel_MyLevel",
                                        "Btn_AugWorker",
                                        "BTN_close",
                                        "btn_close"};

// A building counts as done while its last second runs out.
std::string told(const Village& village) {
    // Both sides are turned into text so that a failed comparison shows what differs. Obstacles
    // and records without config data are left out. A level 3 building under upgrade reads as
    // level 4, just like one that has finished.
    std::string all = fmt::format("{} {} {} {}", village.gold, village.water, village.oil, village.gem);
    for (const auto& [id, record] : village.buildModel.buildList)
        if (record.configData() && record.configData()->Type != OBSTACLE_CATEGORY)
            all +=
                fmt::format("\n{}: {} level {} at {}", id, record.bId, record.lev + record.isUpgrading(), record.pos);
    return all;
}

}  // namespace

// Somebody taps whatever is on the screen, faster than it can open, close or be answered.
class HastyTest : public testing::Test {
protected:
    // Every connection the client opens gets wrapped, also the one after a cut. The client owns
    // the link; line only borrows the newest one, for cutLine() to close.
    HastyTest() {
        play.client.host.connect = [this] {
            auto link = std::make_unique<SlowLink>(play.server.connect(), play.clock);
            line = link.get();
            return link;
        };
    }
    Stage& stage() { return play.client.stage; }
    Village& ours() { return *play.client.game->MyPlayer; }
    // The server's record of the same account, found by the client's player id.
    Village& theirs() { return play.server.accounts.change(play.client.game->MyPlayer->pId)->village; }
    bool says(const char* words) {
        const auto* label = dynamic_cast<Label*>(shownWidget(stage(), "Label_PromptText"));
        return label && label->text().find(words) != std::string::npos;
    }

    // A failed ASSERT leaves only this function, so callers go on unless they check for it. The
    // second that passes outlasts the link's delay.
    void comeBack() {
        ASSERT_TRUE(play.logIn());
        play.pass(1);
    }
    // Looks for a shown widget first, then for something in the village by that name. The box is
    // taken once, before the first touch, so later taps hit the same spot even if something else
    // has opened there.
    void tap(const std::string& name) {
        Widget* widget = shownWidget(stage(), name);
        const auto target = widget ? std::optional(targetOf(*widget)) : villageTarget(*play.client.game->Manager, name);
        const auto box = target ? target->box() : std::nullopt;
        if (!box) return;
        // One time in ten it is a burst of twenty taps, otherwise one or two.
        for (int times = random.chance(0.1) ? 20 : random.between(1, 2); times > 0; --times) {
            stage().touchDown(0, box->centre());
            play.pass(random.between(0, 3) / 60.0);
            stage().touchUp(0);
            play.pass(random.between(0, 9) / 60.0);
        }
    }
    // The check for Manager has to come first, as tap() dereferences it.
    void act() {
        if (!play.client.game->Manager) return comeBack();  // it was the button that logs out
        if (random.chance(0.05)) return stage().pressBack();
        if (random.chance(0.01)) return play.pass(300);
        // Both ends of between() can be drawn, hence the size less one.
        tap(tempting[static_cast<std::size_t>(random.between(0, static_cast<int>(tempting.size()) - 1))]);
    }
    void cutLine() {
        if (says("离开游戏")) stage().pressBack();  // that question lies above all
        line->close();
        ASSERT_TRUE(play.passUntil([&] { return says("9999"); }));
        // Pressed directly, without a touch at its place.
        shownWidget(stage(), "Button_Confirm")->press();
        play.step();
        comeBack();
    }
    // Back closes one thing after the other, and in the end asks whether to leave.
    void closeAll() {
        // Looks for the question before each press, so that one already open isn't dismissed by
        // the loop. The press after the loop answers it, and the game stays open.
        for (int times = 0; times < 8 && !says("离开游戏"); ++times) {
            stage().pressBack();
            play.pass(0.5);
        }
        ASSERT_TRUE(says("离开游戏"));
        stage().pressBack();
        play.pass(0.5);
    }

    // Stands before play, so it is built earlier and destroyed later.
    LogCapture log;
    Link* line = nullptr;
    LocalPlay play;
    // The fixed seed makes each run draw the same choices.
    Random random{7};
};

TEST_F(HastyTest, TheGameGoesOnAndBothSidesAgree) {
    comeBack();
    // Written into both villages directly, with no packet between them, so the amounts must be
    // equal or the comparison below fails.
    for (Village* village : {&ours(), &theirs()}) allocResourse(*village, {GEM, 3000});
    for (int round = 0; round < 5; ++round) {
        for (Village* village : {&ours(), &theirs()})
            for (const int resource : {GOLD, WATER}) allocResourse(*village, {resource, 1000});
        for (int i = 0; i < 50; ++i) act();
        // Longer than the link's 0.4 seconds, so that answers still on their way arrive before the
        // two sides are compared.
        play.pass(3);
        if (!play.client.game->Manager) comeBack();
        if (round == 2) {
            ASSERT_NO_FATAL_FAILURE(cutLine());
        }
        ASSERT_EQ(told(ours()), told(theirs())) << "round " << round;
        ASSERT_NO_FATAL_FAILURE(closeAll()) << "round " << round;
        // With everything closed, the shop must still open: a window left half closed or a lost
        // touch would show here.
        shownWidget(stage(), "Btn_BuildShop")->press();
        play.pass(0.5);
        ASSERT_TRUE(shownWidget(stage(), "btnShop2")) << "round " << round;
    }
    EXPECT_EQ(log.count("--------"), 0) << testing::PrintToString(log.lines());
}
