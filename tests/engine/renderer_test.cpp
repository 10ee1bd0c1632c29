#include "canvas.h"

TEST_F(Canvas, ShowsEachPictureInItsPlace) {
    add(plain(red), {0, 0}, {100, 100});
    Sprite& middle = add(plain(green), {50, 0}, {100, 100});
    add(plain(blue, 1500), {1180, 620}, {100, 100});  // as large as a sheet: on another page
    draw();
    EXPECT_EQ(at({10, 10}), red);
    EXPECT_EQ(at({60, 10}), green);
    EXPECT_EQ(at({1270, 710}), blue);
    EXPECT_EQ(at({1270, 735}), black);
    EXPECT_EQ(at({500, 300}), black);

    middle.setClipping(true);
    middle.add(std::make_shared<Sprite>(plain(blue)), -1).setSize({400, 400});  // behind it, and no larger than it
    middle.setGlobalDepth(-1);
    draw();
    EXPECT_EQ(at({60, 10}), red);
    EXPECT_EQ(at({120, 10}), green);
    EXPECT_EQ(at({160, 10}), black);
    stage.scene()->make<ColorBox>(Size{20, 20}, Color{0, 0, 0, 128}).setPosition({10, 10});
    draw();
    EXPECT_NEAR(at({10, 10}) & 0xff, 127, 2);  // the red one shines through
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
    EXPECT_LE(renderer->atlas()->megabytes(), 80) << "a page for sheets and one for pictures";
}

TEST_F(Canvas, GivesTheMemoryOfEmptyPagesBack) {
    add(plain(red), {0, 0}, {100, 100});
    draw();
    const double before = renderer->atlas()->megabytes();
    add(plain(green, 2500), {200, 0}, {100, 100});  // larger than a page: one of its own size
    draw();
    EXPECT_EQ(at({250, 50}), green);
    EXPECT_NEAR(renderer->atlas()->megabytes(), before + 2500 * 2500 * 4.0 / (1 << 20), 0.1);
    stage.scene()->children().back()->removeFromParent();
    draw();
    EXPECT_EQ(renderer->atlas()->megabytes(), before);
}

TEST_F(Canvas, ScalesDownWhatIsTooLargeForTheDevice) {
    const int tooWide = renderer->atlas()->largest() + 1000;
    Surface pixels(SDL_CreateRGBSurfaceWithFormat(0, tooWide, 8, 32, SDL_PIXELFORMAT_RGBA32));
    const SDL_Rect left{0, 0, tooWide / 2, 8}, right{tooWide / 2, 0, tooWide, 8};
    SDL_FillRect(pixels.get(), &left, red);
    SDL_FillRect(pixels.get(), &right, green);
    const auto texture = std::make_shared<Texture>(std::move(pixels));
    add({texture, {{}, texture->size()}, texture->size(), {{}, texture->size()}}, {0, 0}, {400, 100});
    draw();
    EXPECT_EQ(at({190, 50}), red);
    EXPECT_EQ(at({210, 50}), green);
    int width = 0;
    SDL_QueryTexture(texture->on(*renderer).page, nullptr, nullptr, &width, nullptr);
    EXPECT_LE(width, renderer->atlas()->largest());
}

TEST_F(Canvas, RoomThatLowPicturesHaveLeftServesAHighOne) {
    Atlas& atlas = *renderer->atlas();
    std::vector<Atlas::Place> low;
    for (int i = 0; i < 5; ++i) low.push_back(atlas.take(2000, 500));
    const Atlas::Place staying = atlas.take(200, 200);
    for (const Atlas::Place& place : low) atlas.give(place);
    const Atlas::Place high = atlas.take(1800, 2600);
    EXPECT_EQ(high.page, staying.page);
    EXPECT_FALSE(SDL_HasIntersection(&high.rect, &staying.rect));
}

TEST_F(Canvas, ShowsWhatIsWrittenLater) {
    const Picture picture = plain(red, 64);
    add(picture, {0, 0}, {128, 128});
    draw();
    const std::vector<std::uint32_t> pixels(32 * 32, green);
    std::const_pointer_cast<Texture>(picture.texture)->write(0, 0, 32, 32, pixels.data());
    draw();
    EXPECT_EQ(at({10, 110}), green);  // its upper left
    EXPECT_EQ(at({110, 110}), red);
    renderer->forgetTextures();
    draw();
    EXPECT_EQ(at({10, 110}), green);
}
