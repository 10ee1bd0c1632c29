/*
 * Draws one layout over a plain ground on a display that isn't shown, and saves the result as a
 * picture. The scene is filled first, then run and stepped, then saved. A file that `Ui` has no
 * element for ends it with false before a scene runs.
 */
#include "engine/preview.h"

#include "core/files.h"
#include "core/log.h"
#include "engine/pictures.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/ui.h"
#include "engine/widget.h"
#include "engine/display.h"

namespace {

constexpr Color meadow{92, 128, 62};

std::shared_ptr<Node> emptyScene() {
    auto scene = std::make_shared<Node>();
    scene->setAnchor({});
    scene->setSize(designSize);
    auto& ground = scene->make<ColorBox>(designSize, meadow);
    ground.setAnchor({});
    return scene;
}

bool showLayout(Ui& ui, const std::string& file, Node& scene) {
    if (!ui.element(file)) return false;
    ui.showSamples(true);
    scene.add(ui.load(file));
    return true;
}

}    // namespace

bool drawPreview(const std::string& file, const std::filesystem::path& picture, Size pixels) {
    const Files files(std::filesystem::temp_directory_path() / "preview");
    Pictures pictures(files);
    Stage stage;
    // Made before `Ui`, which needs its density.
    Display display(stage, {.title = "preview", .pixels = pixels, .shown = false});
    Ui ui(files, pictures, display.density());

    const auto scene = emptyScene();
    if (!showLayout(ui, file, *scene)) return false;
    stage.runScene(scene);
    // Passes 0.05 seconds of stage time without waiting for a clock.
    for (int i = 0; i < 3; ++i) stage.step(1.0 / 60);    // rows and packed texts find their places
    return display.savePicture(picture);
}
