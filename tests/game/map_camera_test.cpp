#include "scene/map/map_camera.h"

#include <gtest/gtest.h>

#include "engine/node/node.h"

namespace {

struct MapCameraTest : testing::Test {
    MapCameraTest() {
        map.setSize({2560, 2048});
        map.setAnchor({0, 0});
        map.setPosition({-300, -580});
    }
    void glide(int frames) {
        for (int i = 0; i < frames; ++i) camera.step(1 / 60.0);
    }
    Node map;
    MapCamera camera{map};
};

}  // namespace

TEST_F(MapCameraTest, PansByLargeMovesAndStopsAtTheEdge) {
    for (int i = 0; i < 50; ++i) EXPECT_FALSE(camera.pan({4, -4}));
    EXPECT_EQ(map.position(), (Vec2{-300, -580}));
    EXPECT_TRUE(camera.pan({100, 20}));
    EXPECT_EQ(map.position(), (Vec2{-200, -560}));
    camera.pan({900, 0});
    EXPECT_EQ(map.position(), (Vec2{0, -560}));
    camera.pan({-9000, -9000});
    EXPECT_EQ(map.position(), (Vec2{1280 - 2560, 720 - 2048}));
}

TEST_F(MapCameraTest, GlidesForThreeFramesAtNineHundredPixelsASecond) {
    camera.pan({-30, 0});
    glide(2);
    camera.released();  // 30 pixels in 2 frames: 900 a second
    const float start = map.position().x;
    glide(30);
    EXPECT_NEAR(map.position().x - start, -(900 + 600 + 300) / 60.0f, 0.01f);
}

TEST_F(MapCameraTest, TouchThatEndsInItsFirstFrameDoesNotGlide) {
    camera.pan({-30, 0});
    camera.released();
    EXPECT_FALSE(camera.gliding());
}

TEST_F(MapCameraTest, PinchGrowsAboutTheFingersAndWithinBounds) {
    const Vec2 middle{640, 360}, held = map.toOwn(middle);
    camera.pinch({Vec2{585, 360}, Vec2{695, 360}}, {Vec2{590, 360}, Vec2{690, 360}});
    EXPECT_NEAR(map.scale().x, 1.07f, 0.001f);
    EXPECT_NEAR(map.toWorld(held).x, middle.x, 0.1f);
    EXPECT_NEAR(map.toWorld(held).y, middle.y, 0.1f);
    EXPECT_FALSE(camera.pan({20, 0}));  // the finger that is still down

    camera.pinch({Vec2{0, 360}, Vec2{1280, 360}}, {Vec2{600, 360}, Vec2{680, 360}});
    EXPECT_FLOAT_EQ(map.scale().x, 1.2f);
    camera.pinch({Vec2{600, 360}, Vec2{680, 360}}, {Vec2{640, 360}, Vec2{640, 360}});  // both had been on one spot
    EXPECT_FLOAT_EQ(map.scale().x, 1.2f);
    for (int i = 0; i < 9; ++i) camera.pinch({Vec2{600, 360}, Vec2{680, 360}}, {Vec2{0, 360}, Vec2{1280, 360}});
    EXPECT_FLOAT_EQ(map.scale().x, 0.5f);
}

TEST_F(MapCameraTest, WheelZoomsOutAboutThePointer) {
    camera.wheel({640, 360}, 1);
    glide(30);
    EXPECT_LT(map.scale().x, 0.9f);
    EXPECT_GT(map.scale().x, 0.6f);
}
