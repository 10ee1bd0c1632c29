#pragma once

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/draw/renderer.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"

// A picture of one colour; bytes are red, green, blue, opacity.
inline Picture plain(std::uint32_t color, int side = 8) {
    Surface pixels(SDL_CreateRGBSurfaceWithFormat(0, side, side, 32, SDL_PIXELFORMAT_RGBA32));
    SDL_FillRect(pixels.get(), nullptr, color);
    const auto texture = std::make_shared<Texture>(std::move(pixels));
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
