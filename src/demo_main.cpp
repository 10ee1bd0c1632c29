/*
 * Builds the game's surroundings by hand, shows the dialogs scene and lets a tour drive it. The
 * tour gets two callbacks: one moves time on, the other saves a picture into the output folder.
 * Time comes from a manual clock and chance from a fixed seed, so neither differs from run to run.
 * The exit code is 2 for a wrong call, 1 for a tour that failed and 0 otherwise.
 */
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "core/clock.h"
#include "core/files.h"
#include "core/http_client.h"
#include "core/random.h"
#include "core/settings.h"
#include "devtools/dialogs_demo.h"
#include "engine/display.h"
#include "engine/pictures.h"
#include "engine/sound_engine.h"
#include "engine/stage.h"
#include "engine/tour.h"
#include "engine/ui.h"
#include "game.h"
#include "native.h"

// demo TOUR OUT-FOLDER [WIDTH]: plays a tour through what all windows share, without a screen and without a server.
int main(int count, char** words) {
    if (count < 3) {
        std::cerr << "usage: demo TOUR OUT-FOLDER [WIDTH]\n";
        return 2;
    }
    const std::filesystem::path out = words[2];
    std::filesystem::create_directories(out);
    const float width = count > 3 ? std::stof(words[3]) : designSize.width;

    ManualClock clock;
    Random random(1);
    Files files(std::filesystem::temp_directory_path() / "demo");
    Settings settings(files.writable() / "settings.json");
    Pictures pictures(files);
    Stage stage;
    // The height follows from the width, so the design's proportions hold at whatever width is
    // asked for.
    Display display(stage, {.title = "demo", .pixels = {width, width * designSize.height / designSize.width}, .shown = false});
    Ui ui(files, pictures, display.density());
    SoundEngine sounds(files, clock);
    HttpClient http;
    Native native;
    Host host{.clock = clock, .random = random, .files = files, .settings = settings, .stage = stage, .ui = ui,
              .sounds = sounds, .http = http, .native = native};
    Game game(host);
    stage.runScene(dialogsDemo(game));

    std::stringstream tour;
    tour << std::ifstream(words[1]).rdbuf();
    const TourResult result = playTour(tour.str(), {
        .stage = stage,
        .step = [&](double seconds) {
            // Clock and stage move by the same amount, the clock first, so code run by the stage
            // already reads the new time.
            clock.advance(seconds);
            stage.step(seconds);
        },
        .picture = [&](const std::string& name) { return display.savePicture(out / (name + ".png")); },
    });
    // File, line and reason, in the form compilers use for their messages.
    if (!result) std::cerr << words[1] << ":" << result.line << ": " << result.reason << "\n";
    return result ? 0 : 1;
}
