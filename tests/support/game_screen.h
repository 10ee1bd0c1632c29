/*
 * Runs the whole game in a test, without a window to look at. The members are the parts that a
 * Host refers to, made in order in a scratch folder, and the Game is built on them. A test moves
 * time with step(), which advances the clock and the stage together, and acts through tap() and
 * find(), which look widgets up by name.
 */
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "core/clock.h"
#include "core/io/files.h"
#include "core/io/http_client.h"
#include "core/random.h"
#include "core/scratch_folder.h"
#include "core/settings.h"
#include "engine/draw/pictures.h"
#include "engine/figure/figure_art.h"
#include "engine/layout/ui.h"
#include "engine/node/stage.h"
#include "engine/sound_engine.h"
#include "engine/widget/widget.h"
#include "game.h"
#include "platform/native.h"

// A game on a stage that nobody sees: its clock runs as fast as the test steps, its player taps where widgets stand.
class GameScreen {
public:
    GameScreen() { newScene(); }

    Node& newScene() {
        auto scene = std::make_shared<Node>();
        scene->setAnchor({});
        scene->setSize(designSize);
        stage.runScene(scene);
        return *stage.scene();
    }
    void step(double seconds) {
        // Cuts the time into frames: 0.025 seconds become one of 1/60 and a rest of about 0.0083.
        // The small limit keeps a rounding error from counting as one more frame.
        for (double left = seconds; left > 1e-9; left -= frame) {
            clock.advance(std::min(left, frame));
            stage.step(std::min(left, frame));
        }
    }
    void tap(Vec2 place) {
        while (stage.isStrayTap(place)) stage.step(frame);  // so that it isn't taken for half of a double tap
        stage.touchDown(1, place);
        stage.touchUp(1);
    }
    void tap(std::string_view name) {
        Widget* widget = shown(name);
        // On failure this returns from tap, so the null pointer isn't used below.
        ASSERT_TRUE(widget) << name << " is not shown";
        tap(widget->worldBox().centre());
    }
    // The front-most shown widget of this name.
    Widget* shown(std::string_view name) {
        // What lies on the stage's top layer comes before anything in the scene.
        Widget* above = shownBelow(stage.top(), name);
        return above ? above : shownBelow(*stage.scene(), name);
    }
    template <class Kind>
    Kind& find(std::string_view name) {
        // The widget must be shown, since the pointer isn't checked here. One of another kind
        // throws std::bad_cast.
        return dynamic_cast<Kind&>(*shown(name));
    }

    // A member only so that it runs before `sounds` is made: members are initialised in the order
    // in which they are declared.
    const int quiet = setenv("SDL_AUDIODRIVER", "dummy", 1);
    static constexpr double frame = 1.0 / 60;
    ScratchFolder scratch;
    ManualClock clock;
    Random random{7};
    Files files{scratch.path};
    Settings settings{scratch.path / "settings.json"};
    Stage stage;
    Pictures pictures{files};
    Figures figures{files, pictures};
    Ui ui{files, pictures};
    SoundEngine sounds{files, clock};
    HttpClient http;
    Native native;
    Host host{.clock = clock,
              .random = random,
              .files = files,
              .settings = settings,
              .stage = stage,
              .pictures = pictures,
              .figures = figures,
              .ui = ui,
              .sounds = sounds,
              .http = http,
              .native = native,
              .environment = [](const char*) { return "127.0.0.1:1"; }};  // nobody answers
    // Stays last: it is made when all parts of the host are there, and destroyed before them.
    Game game{host};

private:
    // Goes through the children from last to first, and into each before looking at the node
    // itself, so the first match is the one in front.
    static Widget* shownBelow(Node& node, std::string_view name) {
        for (auto child = node.children().rbegin(); child != node.children().rend(); ++child)
            if (Widget* found = shownBelow(**child, name)) return found;
        return node.name == name && node.shownOnStage() ? dynamic_cast<Widget*>(&node) : nullptr;
    }
};
