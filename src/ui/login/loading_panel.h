#pragma once

#include "engine/layout/bind.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"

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
