#include "scene/map/map_touch.h"

#include <gtest/gtest.h>

#include "engine/node/node.h"
#include "engine/node/stage.h"
#include "engine/node/touch.h"
#include "scene/map/map_camera.h"

namespace {

struct MapTouchTest : testing::Test {
    Stage stage;
    std::shared_ptr<Node> area = std::make_shared<Node>();
    Node& map = area->make<Node>();
    Node& bubble = map.make<Node>();
    MapCamera camera{map};
    MapTouch fingers{*area, camera};
    int taps = 0, bubbleTaps = 0;

    void SetUp() override {
        area->setAnchor({});
        area->setSize(designSize);
        map.setAnchor({});
        map.setSize({2560, 2048});
        map.setPosition({-500, -500});
        bubble.setSize({60, 60});
        bubble.setPosition(map.toOwn({300, 300}));
        bubble.touch().began = [](const Touch&) { return true; };
        bubble.touch().ended = [this](const Touch&) { ++bubbleTaps; };
        fingers.tapped = [this](Vec2) { ++taps; };
        stage.runScene(area);
        stage.step(0.02);
    }
    void move(int id, Vec2 place) {
        stage.touchMove(id, place);
        fingers.step();
        camera.step(0.02);
    }
};

}  // namespace

TEST_F(MapTouchTest, AFingerThatStaysTapsAndOneThatMovesLooksAround) {
    stage.touchDown(1, {600, 300});
    stage.touchUp(1);
    EXPECT_EQ(taps, 1);
    stage.touchDown(1, {600, 300});
    move(1, {640, 330});
    stage.touchUp(1);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(map.position(), (Vec2{-460, -470}));
}

TEST_F(MapTouchTest, ABubbleIsTappedButDoesNotHoldTheMap) {
    stage.touchDown(1, {300, 300});
    stage.touchUp(1);
    EXPECT_EQ(bubbleTaps, 1);
    stage.touchDown(1, {300, 300});
    move(1, {330, 300});
    move(1, {370, 300});
    stage.touchUp(1);
    EXPECT_EQ(map.position(), (Vec2{-460, -500}));
    EXPECT_EQ(bubbleTaps, 1);
    EXPECT_EQ(taps, 0);
}

TEST_F(MapTouchTest, TwoFingersPinchWhereverTheyLie) {
    const Vec2 before = map.scale();
    stage.touchDown(1, {600, 300});
    stage.touchDown(2, {340 - 40, 300});
    move(2, {200, 300});
    stage.touchUp(1);
    stage.touchUp(2);
    EXPECT_GT(map.scale().x, before.x);
    EXPECT_EQ(taps + bubbleTaps, 0);
}

TEST_F(MapTouchTest, WhatIsHeldMovesInPlaceOfTheMap) {
    Vec2 dragged;
    int released = 0;
    fingers.pressed = [](Vec2 place) { return place.x > 700; };
    fingers.dragged = [&](Vec2 place) { dragged = place; };
    fingers.released = [&] { ++released; };
    stage.touchDown(1, {800, 300});
    move(1, {900, 320});
    EXPECT_EQ(dragged, (Vec2{900, 320}));
    stage.touchCancel(1);
    EXPECT_EQ(released, 1);
    EXPECT_EQ(map.position(), (Vec2{-500, -500}));
    EXPECT_EQ(taps, 0);
}

TEST_F(MapTouchTest, TheWheelTurnedAwayFromTheHandComesCloser) {
    map.setScale(0.8f);
    stage.wheel({600, 300}, 1);
    for (int i = 0; i < 20; ++i) camera.step(0.02);
    EXPECT_GT(map.scale().x, 0.81f);
}
