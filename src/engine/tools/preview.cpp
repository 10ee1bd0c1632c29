/*
 * Builds a scene from one layout, figure or map file and saves a picture of it, on a display that
 * isn't shown. The file's ending picks the way the scene is filled; the stage then runs it for a
 * few frames before the display saves it. The order counts: the scene is filled before it runs,
 * and stepped before its texts are checked and the picture is taken. Misplaced texts are only
 * logged and don't make the preview fail.
 */
#include "engine/tools/preview.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "core/io/files.h"
#include "core/log.h"
#include "engine/draw/display.h"
#include "engine/draw/pictures.h"
#include "engine/figure/figure.h"
#include "engine/figure/iso_map.h"
#include "engine/layout/ui.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "engine/tools/text_check.h"
#include "engine/widget/label.h"
#include "engine/widget/widget.h"

namespace {

constexpr Color meadow{92, 128, 62}, lightCell{150, 184, 96}, darkCell{124, 160, 78};

std::shared_ptr<Node> emptyScene() {
    auto scene = makeLayer();
    auto& ground = scene->make<ColorBox>(designSize, meadow);
    // With a zero anchor the ground starts at the scene's origin and so covers the whole design
    // area.
    ground.setAnchor({});
    return scene;
}

bool showLayout(Ui& ui, const std::string& file, Node& scene) {
    if (!ui.element(file)) return false;
    // Set before loading, so that the layout is built with its samples in it.
    ui.showSamples(true);
    scene.add(ui.load(file));
    return true;
}

// Every movement that the file has, with its name, in cells of equal size.
bool showFigures(Ui& ui, Figures& figures, const Files& files, const std::string& file, Node& scene) {
    // This is the gate for a bad file: the JSON is read a second time below only for the names,
    // without a check of its own.
    if (!figures.load(file)) return false;
    const auto json = nlohmann::json::parse(*files.read(file), nullptr, false);
    std::vector<std::pair<std::string, std::string>> all;
    for (const auto& [figure, plan] : json.at("figures").items())
        for (const auto& [movement, frames] : plan.at("movements").items()) all.emplace_back(figure, movement);
    // About 16 columns to 9 rows: 10 movements give sqrt(17.8) = 4.2, so 5 columns and 2 rows. At
    // least one column keeps the divisions below from dividing by zero.
    const int columns = std::max(1, static_cast<int>(std::ceil(std::sqrt(all.size() * 16.0 / 9))));
    const Size cell{designSize.width / columns,
                    designSize.height / std::ceil(static_cast<float>(all.size()) / columns)};
    for (std::size_t i = 0; i < all.size(); ++i) {
        // Cells fill from the top left while y grows upwards. With 5 columns and 2 rows, i = 7 is
        // column 2 of the lower row, whose corner has y = 0.
        const Vec2 corner{(i % columns) * cell.width, designSize.height - (i / columns + 1) * cell.height};
        Figure& figure = scene.add(figures.make(all[i].first));
        figure.setScale(
            std::min({4.0f, cell.width * 0.9f / figure.size().width, (cell.height - 26) / figure.size().height}));
        figure.setPosition(corner + Vec2{cell.width / 2, 24});
        figure.play(all[i].second);
        // The middle of the movement stands for all of it: of 9 frames, frame 4.
        figure.showFrame(figure.frameCount() / 2);
        auto& label = scene.add(std::make_shared<Label>(ui, "small"));
        label.setRoom({.fit = cell.width - 4});
        label.setText(all[i].second);
        label.setPosition(corner + Vec2{cell.width / 2, 12});
    }
    return true;
}

bool showMap(const Files& files, const std::string& file, Node& scene) {
    // Only the grid is taken from the file; the map that is shown is a new one on that grid, with
    // cells counted from 1.
    const IsoGrid grid = loadIsoMap(files, file)->grid();
    IsoMap& map = scene.make<IsoMap>(grid, true);
    for (int x = 1; x <= grid.columns; ++x)
        for (int y = 1; y <= grid.rows; ++y) map.setCellColor({x, y}, (x + y) % 2 ? lightCell : darkCell);
    map.setAnchor({0.5f, 0.5f});
    map.setScale(scaleInto(grid.size(), designSize));
    map.setPosition({designSize.width / 2, designSize.height / 2});
    return true;
}

// Whatever has neither of the two endings is taken for a layout.
bool show(Ui& ui, Figures& figures, const Files& files, const std::string& file, Node& scene) {
    if (file.ends_with(".ExportJson")) return showFigures(ui, figures, files, file, scene);
    if (file.ends_with(".tmx")) return showMap(files, file, scene);
    return showLayout(ui, file, scene);
}

}  // namespace

bool drawPreview(const std::string& file, const std::filesystem::path& picture, Size pixels) {
    const Files files(std::filesystem::temp_directory_path() / "preview");
    Pictures pictures(files);
    Stage stage;
    Display display(stage, {.title = "preview", .pixels = pixels, .shown = false});
    // The display has to exist by now, as its density goes into the Ui.
    Ui ui(files, pictures, display.density());

    Figures figures(files, pictures);

    const auto scene = emptyScene();
    if (!show(ui, figures, files, file, *scene)) return false;
    stage.runScene(scene);
    for (int i = 0; i < 3; ++i) stage.step(1.0 / 60);  // rows and packed texts find their places
    for (const auto& fault : misplacedTexts(*scene)) devLog("{}: {}", file, fault);
    return display.savePicture(picture) && display.picturesWritten();
}
