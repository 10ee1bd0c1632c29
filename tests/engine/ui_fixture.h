#pragma once

#include <gtest/gtest.h>

#include "core/io/files.h"
#include "core/log.h"
#include "core/scratch_folder.h"
#include "engine/draw/pictures.h"
#include "engine/layout/ui.h"
#include "engine/node/stage.h"
#include "engine/widget/widget.h"

// The project's own theme and parts, and layouts that a test writes.
struct UiTest : testing::Test {
    ScratchFolder scratch;
    Files files{scratch.path, {PROJECT_DIR}};
    LogCapture log;
    Pictures pictures{files};
    Ui ui{files, pictures};
    Stage stage;

    UiTest() { stage.runScene(std::make_shared<Node>()); }

    Widget& show(std::string_view layout) {
        files.writeWhole("test.json", layout);
        return stage.scene()->add(ui.load("test.json"));
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) stage.step(1.0 / 60);
    }
    void tap(Vec2 place) {
        while (stage.isStrayTap(place)) frames(1);  // so that it isn't taken for half of a double tap
        stage.touchDown(0, place);
        frames(2);
        stage.touchUp(0);
        frames(1);
    }
    void drag(Vec2 from, Vec2 by, int steps = 10) {
        stage.touchDown(0, from);
        for (int i = 1; i <= steps; ++i) {
            stage.touchMove(0, from + by * (static_cast<float>(i) / steps));
            frames(1);
        }
        stage.touchUp(0);
    }
};
