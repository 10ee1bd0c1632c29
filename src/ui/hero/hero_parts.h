#pragma once

#include <functional>
#include <vector>

#include "engine/layout/bind.h"
#include "hero/hero_store.h"
#include "ui/common/pieces/figure_bars.h"

class Game;
class ListView;

// What the hero windows share: a hero's picture, his bars, and the list of all.

void showHeroPicture(const Bind& picture, const Village& village, HeroLine line);  // part "hero_picture"
void showHeroBar(const Bind& bar, const FigureBar& figure);                        // part "hero_bar"

Widget& loadInto(Ui& ui, Widget& place, std::string_view layout);  // into its middle

constexpr Color gainColor{123, 224, 74};  // of a figure that is enough, or rises

HeroLine lineOf(const Village& village, std::int64_t hero);  // nobody for an unknown one

// Part "hero_strip". A hero who has just joined is unlocked by the first tap on him.
class HeroList {
public:
    HeroList(Game& game, ListView& view);
    HeroList(const HeroList&) = delete;

    std::function<void(HeroLine)> onChoose;  // with nobody while a hero is being unlocked
    std::function<void(std::int64_t hero)> onUnlocked;
    std::function<int(std::int64_t hero)> newsOf;  // for his badge; may be empty

    void show(HeroLine chosen);

private:
    void Update(Widget& cell, HeroLine line, bool chosen) const;
    void tapped(std::size_t index);
    void unlock(Widget& cell, std::int64_t hero);

    Game& game_;
    ListView& view_;
    std::vector<HeroLine> lines_;
    std::int64_t unlocking_ = 0;
};
