#pragma once

#include <array>
#include <string>

class ImageView;
class Random;
class Ui;

// Backgrounds of the login and the loading screen. A picture listed twice is seen twice as often.
inline constexpr std::array<const char*, 5> LoadingBGImage{
    "res/ui/update/loading_bd.png", "res/ui/update/loading_bd.png", "res/ui/update/loading_bd2.png",
    "res/ui/update/loading_bd4.png", "res/ui/update/loading_bd4.png"};
std::string anyBackground(Random& random);

// The picture covers the whole window, its shape kept.
void showCover(Ui& ui, ImageView& image, const std::string& file);
