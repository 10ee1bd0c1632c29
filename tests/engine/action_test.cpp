#include "engine/node/action.h"

#include <gtest/gtest.h>

#include "engine/node/node.h"
#include "engine/node/stage.h"

namespace {
struct Actions : testing::Test {
    Stage stage;
    std::shared_ptr<Node> scene = std::make_shared<Node>();
    Node& node = scene->make<Node>();
    std::string log;

    Actions() { stage.runScene(scene); }
    Action note(char letter) {
        return call([this, letter] { log += letter; });
    }
};
}  // namespace

TEST_F(Actions, AMoveInXAndOneInYCombine) {
    node.run(moveTo(1, {100, 0}));
    node.run(moveBy(2, {0, 50}));
    stage.step(0.5);
    EXPECT_EQ(node.position(), (Vec2{50, 12.5f}));
    stage.step(2);
    EXPECT_EQ(node.position(), (Vec2{100, 50}));
}

TEST_F(Actions, ALaterMoveOfTheSameKindWins) {
    node.run(moveXTo(0.3f, 100));
    stage.step(0.1);
    node.run(moveXTo(0.3f, -300));
    for (int i = 0; i < 10; ++i) stage.step(0.05);
    EXPECT_EQ(node.position().x, -300);
}

TEST_F(Actions, TimeLeftOverGoesToTheNextStep) {
    node.run(sequence({delay(0.25f), note('a'), together({delay(0.2f), note('b')}), note('c'),
                       repeatForever(sequence({delay(0.1f), note('d')}))}));
    stage.step(0.4);
    EXPECT_EQ(log, "ab");
    stage.step(0.16);
    EXPECT_EQ(log, "abcd");
    stage.step(0.2);
    EXPECT_EQ(log, "abcddd");
}

TEST_F(Actions, AnEndlessActionThatTakesNoTimeRunsOnceAFrame) {
    node.run(repeatForever(note('x')));
    stage.step(1);
    stage.step(1);
    EXPECT_EQ(log, "xx");
}

TEST_F(Actions, WhatACallbackStopsRemovesOrDestroysGoesNoFurther) {
    node.run(sequence({call([&] { node.stopAllActions(); }), note('1')}));
    node.run(sequence({note('2')}));
    stage.step(1);
    Node& removed = scene->make<Node>();
    std::shared_ptr<Node> kept;
    removed.run(sequence({call([&] { kept = removed.removeFromParent(); }), note('3')}));
    removed.every(0.1, [&] { log += 't'; });
    stage.step(0.05);
    stage.step(1);
    EXPECT_EQ(log, "");
    scene->addChild(kept);  // goes on where it stood
    stage.step(0.06);
    EXPECT_EQ(log, "t3");
    kept.reset();

    Node& destroyed = scene->make<Node>();
    destroyed.run(sequence({call([&] { scene->removeAllChildren(); }), note('4')}));
    stage.step(1);
    EXPECT_EQ(log.find('4'), std::string::npos);
}

TEST_F(Actions, TimersAreStoppedByKeyFromTheirOwnCall) {
    int ticks = 0;
    node.every(
        0.01,
        [&] {
            if (++ticks == 3) node.stop("ticks");
        },
        "ticks");
    stage.step(1);
    EXPECT_EQ(ticks, 3);
    EXPECT_FALSE(node.running("ticks"));
}

TEST_F(Actions, HiddenNodesGoOnAndScenesThatAreNotShownStandStill) {
    node.setVisible(false);
    node.every(1, [&] { log += 'h'; });
    stage.step(1);
    stage.runScene(std::make_shared<Node>());
    stage.step(5);
    stage.runScene(scene);
    stage.step(1);
    EXPECT_EQ(log, "hh");
}

TEST_F(Actions, EveryEaseStartsAndEndsWhereItShould) {
    for (int ease = 0; ease <= static_cast<int>(Ease::ElasticOut); ++ease) {
        const auto at = [&](float progress) { return eased(static_cast<Ease>(ease), 0, progress); };
        EXPECT_NEAR(at(0.0001f), 0, 0.01) << ease;
        EXPECT_NEAR(at(0.9999f), 1, 0.01) << ease;
        EXPECT_NEAR(at(0.5f), at(0.5001f), 0.01) << ease;
    }
}
