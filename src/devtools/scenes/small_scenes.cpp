// Trials of chance, of the path finder and of the camera, each on its own.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "core/random.h"
#include "devtools/scenes/test_scene.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "game.h"
#include "pather/pather.h"
#include "scene/map/map_camera.h"
#include "scene/map/map_touch.h"

namespace {

// Sets the ground's one began handler, so a second call on the same node replaces the first
// action.
void whenTouched(Node& ground, std::function<void(Vec2)> act) {
    ground.touch().began = [act = std::move(act)](const Touch& touch) {
        act(touch.place);
        return true;
    };
}

// A seed gives the same numbers every time.
class RandomScene : public TestScene {
public:
    explicit RandomScene(Game& game) : TestScene(game) {
        whenTouched(addGround(), [this](Vec2) { notice(series(10200) + '\n' + series(10001) + '\n' + series(1)); });
    }

private:
    // Starts a fresh generator on each call, so further touches show the same three rows again. A
    // row that changes between touches means that the generator depends on more than its seed.
    static std::string series(int seed) {
        Random random(seed);
        std::string numbers;
        for (int i = 0; i < 10; ++i) numbers += fmt::format(" {}", random.between(0, 100));
        return numbers;
    }
};

constexpr int mazeSide = 40;
constexpr char freeTile = 'A', wallTile = 'F';

std::string maze() {
    struct Block {
        int top, bottom, left, right;
    };
    // Rows and columns are inclusive at both ends, and the first four blocks form the outer frame.
    // A tile's index is y * 40 + x, so {4, 4, 11, 17} turns the tiles 171 to 177 into wall.
    constexpr Block blocks[] = {{0, 0, 0, 39},   {39, 39, 0, 39},  {0, 39, 0, 0},    {0, 39, 39, 39},
                                {4, 4, 11, 17},  {7, 7, 6, 34},    {28, 28, 6, 34},  {8, 27, 6, 6},
                                {8, 27, 34, 34}, {17, 17, 12, 25}, {23, 23, 16, 25}, {25, 25, 8, 15},
                                {33, 33, 5, 7},  {33, 33, 16, 19}, {36, 36, 16, 20}, {37, 37, 16, 30}};
    std::string tiles(mazeSide * mazeSide, freeTile);
    for (const Block& block : blocks)
        for (int y = block.top; y <= block.bottom; ++y)
            for (int x = block.left; x <= block.right; ++x) tiles[y * mazeSide + x] = wallTile;
    return tiles;
}

// Shows the way from the last touch to this one.
class PathScene : public TestScene {
public:
    explicit PathScene(Game& game) : TestScene(game) {
        Node& ground = addGround();
        for (int number = 0; number < mazeSide * mazeSide; ++number) {
            // One unit smaller than its tile each way, which leaves thin lines between the boxes.
            ColorBox& box = ground.make<ColorBox>(Size{tile.width - 1, tile.height - 1}, Color{});
            box.setAnchor({});
            // Row 0 belongs at the top while heights count upwards, so rows are turned over. Tile
            // 41 is column 1 of row 1 and stands 38 tile heights up.
            box.setPosition({tile.width * static_cast<float>(number % mazeSide),
                             tile.height * static_cast<float>(mazeSide - 1 - number / mazeSide)});
            tiles_.push_back(&box);
        }
        showMaze();
        whenTouched(ground, [this](Vec2 place) { searchTo(tileAt(place)); });
    }

private:
    static constexpr Size tile{designSize.width / mazeSide, designSize.height / mazeSide};

    static MapPoint tileAt(Vec2 place) {
        const auto inside = [](float count) {
            // A place right on a border goes to the lower number: 3.0 gives 2, while 3.2 gives 3.
            // At 0 the result would be -1, which the clamp brings back to the first tile; it also
            // keeps places beyond the far edge within the maze.
            return std::clamp(static_cast<int>(std::ceil(count)) - 1, 0, mazeSide - 1);
        };
        // The height is turned over just as in the constructor, so that the tile found is the one
        // drawn under the finger.
        return {inside(place.x / tile.width), inside(mazeSide - place.y / tile.height)};
    }
    void showMaze() {
        for (std::size_t i = 0; i < tiles_.size(); ++i)
            tiles_[i]->setColor(maze_[i] == freeTile ? Color{255, 255, 0} : Color{255, 0, 255});
    }
    void searchTo(MapPoint end) {
        // Paints all tiles anew, which wipes out the way of the last search.
        showMaze();
        for (const MapPoint step : pather_.getPoints(start_, end))
            if (const int number = step.y * mazeSide + step.x; maze_[number] == freeTile)
                tiles_[number]->setColor({255, 128, 128});
        notice(fmt::format("start x,y: {},{}   end x,y: {},{}", start_.x, start_.y, end.x, end.y));
        // Only after the search and the notice, as both still need the old start. The next way
        // then begins where this one ended.
        start_ = end;
    }

    // Must be declared before pather_, which is built from it.
    const std::string maze_ = maze();
    Pather pather_{maze_, {mazeSide, mazeSide}};
    std::vector<ColorBox*> tiles_;
    MapPoint start_{2, 2};
};

// The camera of all maps, with its figures on show.
class TouchScene : public TestScene {
public:
    explicit TouchScene(Game& game) : TestScene(game) {
        land_.setSize({1280, 1024});
        land_.setAnchor({});
        Sprite& tree = land_.make<Sprite>(game.host.pictures.get("res/ui/building/build_911_1.png"));
        tree.setAnchor({});
        tree.setPosition({designSize.width / 2, designSize.height / 2});
        camera_.smallest = 1;
        camera_.largest = 4;
        notice("请稍等");
        ground_.eachFrame([this, shown = land_.scale().x](double seconds) mutable {
            // Fingers come before the camera, so what they ask for in this frame can enter the
            // camera's step of the same frame.
            fingers_.step();
            camera_.step(seconds);
            // std::exchange stores the present scale and returns that of the last frame, so the
            // figures are written only in frames in which the scale has changed. Moving the map
            // alone does not renew them, and the first notice stays until the first zoom.
            if (std::exchange(shown, land_.scale().x) != land_.scale().x) showFigures();
        });
    }

private:
    void showFigures() {
        const Vec2 anchor = land_.anchor(), place = land_.position(), origin = land_.toWorld({});
        notice(
            fmt::format("AnchorPoint x: {:.2f},y: {:.2f} Position x: {:.0f},y: {:.0f}\n scale: {:.2f} bgOrigin x: "
                        "{:.0f}, y: {:.0f}",
                        anchor.x, anchor.y, place.x, place.y, land_.scale().x, origin.x, origin.y));
    }

    // These four depend on each other from top to bottom: the land hangs on the ground, the camera
    // moves the land, and the fingers join ground and camera. Their order must stay, and the
    // constructor's body can already use them all.
    Node& ground_ = addGround();
    Sprite& land_ = ground_.make<Sprite>(game.host.pictures.get("res/scene/main/d005.png", {1280, 1024}));
    MapCamera camera_{land_};
    MapTouch fingers_{ground_, camera_};
};

}  // namespace

std::unique_ptr<SceneView> testRandom(Game& game) { return std::make_unique<RandomScene>(game); }

std::unique_ptr<SceneView> testSearchPath(Game& game) { return std::make_unique<PathScene>(game); }

std::unique_ptr<SceneView> testTouches(Game& game) { return std::make_unique<TouchScene>(game); }
