#pragma once

#include <array>
#include <string>

#include "engine/layout/bind.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"

class Random;

// Backgrounds of the login and the loading screen. A picture listed twice is seen twice as often.
inline constexpr std::array<const char*, 5> LoadingBGImage{
    "res/ui/update/loading_bd.png", "res/ui/update/loading_bd.png", "res/ui/update/loading_bd2.png",
    "res/ui/update/loading_bd4.png", "res/ui/update/loading_bd4.png"};
std::string anyBackground(Random& random);

// The picture covers the whole window, its shape kept.
void showCover(Ui& ui, ImageView& image, const std::string& file);

// What the loading and the update screen show: a picture, a line to read, a bar that fills.
struct LoadingPanel {
    explicit LoadingPanel(Ui& ui) : root(ui.load(layout)), bind(ui, *root, layout) { bar.setPercent(0); }

    static constexpr const char* layout = "res/ui/update/loading.json";
    std::shared_ptr<Widget> root;
    Bind bind;
    ImageView& background = bind("Image_LaodImage");
    ProgressBar& bar = bind("ProgressBar_Load");
    Label& tip = bind("Label_Tips");
};
