#include "engine/renderer.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/sprite.h"
#include "engine/stage.h"

namespace {
// A picture of one colour; bytes are red, green, blue, opacity.
Picture plain(std::uint32_t color, int side = 8) {
    const auto texture = std::make_shared<Texture>(side, side);
    const std::vector<std::uint32_t> pixels(static_cast<std::size_t>(side) * side, color);
    texture->write(0, 0, side, side, pixels.data());
    const Size size{static_cast<float>(side), static_cast<float>(side)};
    return {texture, {{}, size}, size, {{}, size}};
}

// Half the design size, with bars above and below.
struct Canvas : testing::Test {
    Surface surface{SDL_CreateRGBSurfaceWithFormat(0, 640, 400, 32, SDL_PIXELFORMAT_RGBA32)};
    SDL_Renderer* target = SDL_CreateSoftwareRenderer(surface.get());
    std::unique_ptr<Renderer> renderer = std::make_unique<Renderer>(target);
    Stage stage;

    Canvas() { stage.runScene(std::make_shared<Node>()); }
    ~Canvas() override {
        renderer.reset();
        SDL_DestroyRenderer(target);
    }
    Sprite& add(const Picture& picture, Vec2 place, Size size) {
        Sprite& sprite = stage.scene()->make<Sprite>(picture);
        sprite.setAnchor({});
        sprite.setPosition(place);
        sprite.setSize(size);
        return sprite;
    }
    void draw() {
        SDL_SetRenderDrawColor(target, 0, 0, 0, 255);
        SDL_RenderClear(target);
        renderer->begin({640, 400});
        stage.draw(*renderer);
        renderer->end();
        SDL_RenderPresent(target);
    }
    std::uint32_t at(Vec2 place) const {
        const int x = static_cast<int>(place.x / 2), y = static_cast<int>(380 - place.y / 2);
        return static_cast<const std::uint32_t*>(surface->pixels)[y * surface->pitch / 4 + x];
    }
};
constexpr std::uint32_t black = 0xff000000, red = 0xff0000ff, green = 0xff00ff00, blue = 0xffff0000;
}    // namespace

TEST_F(Canvas, ShowsEachPictureInItsPlace) {
    add(plain(red), {0, 0}, {100, 100});
    Sprite& middle = add(plain(green), {50, 0}, {100, 100});
    add(plain(blue, 700), {1180, 620}, {100, 100});    // as large as a sheet: on another page
    draw();
    EXPECT_EQ(at({10, 10}), red);
    EXPECT_EQ(at({60, 10}), green);
    EXPECT_EQ(at({1270, 710}), blue);
    EXPECT_EQ(at({1270, 735}), black);
    EXPECT_EQ(at({500, 300}), black);

    middle.setClipping(true);
    middle.add(std::make_shared<Sprite>(plain(blue)), -1).setSize({400, 400});    // behind it, and no larger than it
    middle.setGlobalDepth(-1);
    draw();
    EXPECT_EQ(at({60, 10}), red);
    EXPECT_EQ(at({120, 10}), green);
    EXPECT_EQ(at({160, 10}), black);
    middle.showGray(true);
    draw();
    EXPECT_EQ(at({120, 10}) & 0xff, at({120, 10}) >> 8 & 0xff);
}

TEST_F(Canvas, UsesThePlaceOfPicturesThatHaveGone) {
    for (int round = 0; round < 40; ++round) {
        stage.scene()->removeAllChildren();
        const std::uint32_t color = round % 2 ? red : green;
        add(plain(color, 600), {0, 0}, {100, 100});
        add(plain(color, 500 + round), {200, 0}, {100, 100});
        add(plain(blue, 2000), {400, 0}, {100, 100});
        draw();
        ASSERT_EQ(at({50, 50}), color);
        ASSERT_EQ(at({250, 50}), color);
        ASSERT_EQ(at({450, 50}), blue);
    }
    EXPECT_LE(renderer->atlas()->pages(), 2);
}

TEST_F(Canvas, ShowsWhatIsWrittenLater) {
    const Picture picture = plain(red, 64);
    add(picture, {0, 0}, {128, 128});
    draw();
    const std::vector<std::uint32_t> pixels(32 * 32, green);
    std::const_pointer_cast<Texture>(picture.texture)->write(0, 0, 32, 32, pixels.data());
    draw();
    EXPECT_EQ(at({10, 110}), green);    // its upper left
    EXPECT_EQ(at({110, 110}), red);
    renderer->forgetTextures();
    draw();
    EXPECT_EQ(at({10, 110}), green);
}
