// Somebody taps, drags and presses Back at random in every scene, and follows wherever that leads.
#include <gmock/gmock.h>

#include "core/log.h"
#include "support/places.h"

class WildTaps : public testing::TestWithParam<Place> {
protected:
    Stage& stage() { return tour.client->stage; }

    static void collect(Node& node, std::vector<Vec2>& spots) {
        if (!node.visible()) return;
        if (auto* widget = dynamic_cast<Widget*>(&node); widget && widget->onTap)
            if (const auto box = targetOf(*widget).box()) spots.push_back(box->centre());
        for (const auto& child : node.children()) collect(*child, spots);
    }
    Vec2 anywhere() {
        return {static_cast<float>(random.between(0, 1279)), static_cast<float>(random.between(0, 719))};
    }
    // What is drawn last lies in front, and is chosen more often.
    Vec2 someControl() {
        std::vector<Vec2> spots;
        collect(*stage().scene(), spots);
        if (spots.empty()) return anywhere();
        return spots[std::max(random() % spots.size(), random() % spots.size())];
    }
    void act() {
        if (random.chance(0.05)) return stage().pressBack();
        stage().touchDown(0, random.chance(0.7) ? someControl() : anywhere());
        tour.play.step();
        if (random.chance(0.15)) stage().touchMove(0, anywhere());
        stage().touchUp(0);
    }

    LogCapture log;
    GameTour tour{traveller};
    Random random{5};
};

TEST_P(WildTaps, BreakNothing) {
    const TourResult arrived = tour.run(GetParam().wayThere);
    ASSERT_TRUE(arrived) << arrived.reason;
    for (int i = 0; i < 400 && !tour.client->over(); ++i) {
        act();
        for (int frames = random.between(1, 4); frames > 0; --frames) tour.play.step(0.1);
        ASSERT_THAT(tour.play.errors, testing::IsEmpty()) << "act " << i;
    }
    EXPECT_EQ(log.count(" failed: "), 0) << testing::PrintToString(log.lines());
    const TourResult again = tour.run("restart\nlog in");
    EXPECT_TRUE(again) << again.reason;
}

INSTANTIATE_TEST_SUITE_P(Scenes, WildTaps, testing::ValuesIn(everyPlace()),
                         [](const auto& info) { return info.param.name; });
