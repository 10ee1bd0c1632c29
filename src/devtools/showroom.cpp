/*
 * Renders a page of buildings, units or a whole small village to a picture file without showing a
 * window. The entry function loads the tables, sets up a hidden display, picks the page by its
 * first word, runs the stage for some frames and saves the result. Pages are filled either by
 * laying out looks in rows or by building a player's records and deriving the views from them. The
 * showroom owns the scene, the views and that player, so it has to live until the picture is
 * saved.
 */
#include "devtools/showroom.h"

#include <sstream>

#include "build/build_view.h"
#include "common/constants_files.h"
#include "common/constants_map.h"
#include "common/game_types.h"
#include "config/tables.h"
#include "core/io/files.h"
#include "core/random.h"
#include "engine/draw/display.h"
#include "engine/figure/figure.h"
#include "engine/figure/iso_map.h"
#include "engine/layout/ui.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "engine/widget/label.h"
#include "net/requests.h"
#include "scene/map/wall_rows.h"
#include "soldier/village_life.h"

namespace {

using Looks = std::vector<BuildLook>;

// The id of a row holds the type in front of its last two digits: 1203 belongs to type 12. A type
// without rows gives an empty list.
Looks levelsOf(int type) {
    Looks looks;
    for (const BuildRow& row : g_CSVConfig.build)
        if (row.id / 100 == type) looks.push_back({.type = type, .level = row.Level});
    return looks;
}

// Both ends are included, and types that the table lacks simply add nothing.
Looks buildings(int from, int to) {
    Looks looks;
    for (int type = from; type <= to; ++type)
        for (BuildLook& look : levelsOf(type)) looks.push_back(std::move(look));
    return looks;
}

// Every sign and state once.
Looks states() {
    const BuildJob upgrade{BuildJob::Upgrade, 9300, 60, false, ""}, removal{BuildJob::Removal, 25, 80, false, ""};
    const BuildJob training{BuildJob::Production, 42, 35, false, "army_3.png"};
    return {{.type = TOWN_HALL, .level = 3, .job = upgrade},
            {.type = BARRACK, .level = 4, .working = true, .boosted = true, .job = training},
            {.type = BARRACK, .level = 4, .tag = BuildLook::NoTraining},
            {.type = LABORATORY, .level = 2, .tag = BuildLook::NoResearch},
            {.type = SPELL_FACTORY, .level = 2, .tag = BuildLook::NoSpell},
            {.type = ARMY_CAMP, .level = 2, .tag = BuildLook::CampFull},
            {.type = CLAN_CASTLE, .level = 1, .broken = true},
            {.type = CLAN_CASTLE, .level = 3, .tag = BuildLook::MayRequest},
            {.type = GOLD_MINE, .level = 5, .working = true, .goods = BuildLook::Ready},
            {.type = OIL_DRILL, .level = 2, .working = true, .goods = BuildLook::NoRoom},
            {.type = WATER_COLLECTOR, .level = 3, .working = true, .goods = BuildLook::Ready},
            {.type = GOLD_STORAGE, .level = 4, .fill = 4},
            {.type = WATER_STORAGE, .level = 4, .fill = 2},
            {.type = BOMB, .level = 1, .broken = true},
            {.type = CANNON, .level = 0, .job = upgrade},
            {.type = 907, .level = 1, .job = removal}};
}

class Showroom {
public:
    Showroom(MapArt& art, Size room) : art_(art), room_(room), scene_(makeLayer()) {
        auto& land = scene_->make<Sprite>(art.pictures.get("res/scene/main/d005.png"));
        land.setAnchor({0.5f, 0.5f});
        land.setSize({room.width * 1.6f, room.width * 1.28f});
        land.setPosition({designSize.width / 2, designSize.height / 2});
        // Buildings and units go on this layer and not on the scene, so the scale set later
        // enlarges them but not the land.
        layer_ = &scene_->make<Node>();
    }

    // Fills rows from left to right and from the top down, where y is the upper edge of the
    // current row.
    void place(const Looks& looks) {
        float x = 0, y = room_.height - 20, rowHeight = 0;
        for (const BuildLook& look : looks) {
            const float side = static_cast<float>(sideOf(look)), width = side * tilePngSize[0] + 24;
            const float height = side * tilePngSize[1] + 130;
            // In a room 1000 wide with items of 400, the third would end at 1200, so it starts a
            // new row. The step down is the height of the tallest item in the row just finished.
            if (x + width > room_.width) {
                x = 0;
                y -= rowHeight;
                rowHeight = 0;
            }
            rowHeight = std::max(rowHeight, height);
            add(look, {x + width / 2, y - height + 34});
            x += width;
        }
    }

    // Views are held by pointer, so the returned reference stays valid when the vector grows.
    BuildView& add(const BuildLook& look, Vec2 foot) {
        BuildView& view = *views_.emplace_back(std::make_unique<BuildView>(art_, *layer_, look));
        view.setPosition(foot);
        view.resetZorder();
        return view;
    }

    // A small village on the real grid, with a selected building and two that are being placed.
    void buildVillage() {
        auto& buildings = player_.buildModel.buildList;
        // Ids follow the number of records, so they stay unique as long as nothing is removed. The
        // record is returned so that the caller can change it further, such as giving an upgrade
        // time.
        const auto put = [&](int type, int level, MapPoint cell) -> BuildRecord& {
            const int id = static_cast<int>(buildings.size()) + 1;
            return buildings[id] = {.serverId = id, .bId = type, .pos = getNumByMapPoint(cell.x, cell.y), .lev = level};
        };
        put(TOWN_HALL, 6, {21, 21});
        put(CANNON, 5, {25, 20});
        put(MORTAR, 4, {17, 21});
        put(ARROW_TOWER, 7, {21, 25});
        put(GOLD_STORAGE, 5, {21, 17}).upgradeTime = 5000;
        put(BUILDER_HUT, 1, {24, 23});
        put(907, 1, {16, 25});
        player_.armyCampMgr.armyCampList[put(ARMY_CAMP, 4, {33, 22}).serverId] = {{1, 8, 1}, {2, 6, 4}, {9, 2, 1}};
        // Walls run along a square from 13 to 27. The loop passes over i = 13: the corners (27,
        // 13) and (13, 27) come with i = 27, and (13, 13) is put after it.
        for (int i = 13; i <= 27; ++i)
            for (const MapPoint cell : {MapPoint{i, 13}, {i, 27}, {13, i}, {27, i}})
                if (i != 13 && (i != 27 || cell.x == cell.y || cell.x == 13 || cell.y == 13)) put(WALL, 5, cell);
        put(WALL, 5, {13, 13});
        // Made once the walls are all placed, because the joint of a wall depends on its
        // neighbours.
        const WallMap walls(player_.buildModel);
        for (const auto& [id, record] : buildings) {
            const MapPoint cell = getMapPointByNum(record.pos);
            BuildView& view = add(lookOf(player_, record), footOf(cell));
            view.setJoint(walls.joint(cell));
            view.setSelected(record.bId == CANNON);
        }
        // The two buildings being placed are views without records, so the player's village does
        // not contain them.
        BuildView& placed = add({.type = BARRACK, .level = 3}, footOf({25, 16}));
        placed.showBuildBed(BuildView::Free);
        placed.showMenu([](bool) {});
        add({.type = HERO_HALL, .level = 3}, footOf({17, 17})).showBuildBed(BuildView::Taken);
        // Started last, when the player's records are complete. The two functions are inverses:
        // one turns a path cell into a point on the layer, the other a point back into its cell,
        // so both must use the same corner.
        life_.emplace(art_, random_, player_,
                      VillageGround::Points{
                          *layer_, [this](MapPoint cell) { return pathGrid_.centre({cell.x, cell.y}) - corner(); },
                          [this](Vec2 point) {
                              const Cell cell = pathGrid_.cellAt(point + corner());
                              return MapPoint{cell.x, cell.y};
                          }},
                      true);
        scene_->eachFrame([this](double seconds) { life_->mainTick(seconds); });
    }

    std::shared_ptr<Node> scene() { return scene_; }
    Node& layer() { return *layer_; }

private:
    // The shift that brings cell (20, 20), the middle of the 40 by 40 grid, to the middle of the
    // room. Whatever is placed by cells subtracts it.
    Vec2 corner() const { return grid_.centre({20, 20}) - Vec2{room_.width / 2, room_.height / 2}; }
    Vec2 footOf(MapPoint cell) const {
        return grid_.tileCorner({cell.x, cell.y}) + Vec2{grid_.tile.width / 2, 0} - corner();
    }

    MapArt& art_;
    Size room_;
    const IsoGrid grid_{40, 40, {static_cast<float>(tilePngSize[0]), static_cast<float>(tilePngSize[1])}};
    // Twice as many cells of half the size cover the same ground, so a building's cell is two path
    // cells wide and the two grids share their coordinates.
    const IsoGrid pathGrid_{80, 80, {grid_.tile.width / 2, grid_.tile.height / 2}};
    // The order of these members matters: requests_ is built from net_ and timers_, and player_
    // from clock_ and requests_.
    SystemClock clock_;
    Timers timers_;
    NetMgr net_;
    Requests requests_{net_, timers_};
    Player player_{clock_, requests_};
    // A fixed seed gives the same sequence of numbers on each run.
    Random random_{7};
    std::shared_ptr<Node> scene_;
    Node* layer_;
    std::vector<std::unique_ptr<BuildView>> views_;
    // Filled only for the village page. As the last member it is destroyed first, while the player
    // and the random numbers it was given still exist.
    std::optional<VillageLife> life_;
};

void addUnits(MapArt& art, Node& layer, Size room, bool heroes) {
    float x = 40, y = room.height - 80;
    std::vector<std::string> names;
    if (heroes)
        for (int hero = 50; hero <= 58; ++hero) names.push_back("hero_" + std::to_string(hero));
    else
        for (const auto& row : g_CSVConfig.soldierAction)
            if (std::ranges::find(names, row.ExportJson) == names.end()) names.push_back(row.ExportJson);
    for (const std::string& name : names) {
        // Three movements in eight directions make 24 figures for a name, played as "gua1" to
        // "act8".
        for (const char* movement : {"gua", "run", "act"})
            for (int facing = 1; facing <= 8; ++facing) {
                // In a room 1000 wide x runs from 40 to 936 in steps of 56, which makes 17 figures
                // to a row.
                if (x > room.width - 40) {
                    x = 40;
                    y -= 76;
                }
                Figure& figure = layer.add(art.figures.makeFrom(jq_solder_animation_path + name));
                figure.setPosition({x, y});
                figure.play(movement + std::to_string(facing));
                x += 56;
            }
    }
}

}  // namespace

bool drawShowroom(const std::string& page, const std::filesystem::path& picture, Size pixels, float scale) {
    const Files files(std::filesystem::temp_directory_path() / "showroom");
    // The tables must be read before a page is filled, as the buildings and soldiers are listed
    // from them.
    InitCSVRead(files);
    Pictures pictures(files);
    Stage stage;
    Display display(stage, {.title = "showroom", .pixels = pixels, .shown = false});
    Ui ui(files, pictures, display.density());
    Figures figures(files, pictures);
    MapArt art{files, pictures, ui, figures};

    // At a scale of 0.5 the room is twice the design size, so a layer filled to its edges just
    // fits the picture once scaled.
    const Size room{designSize.width / scale, designSize.height / scale};
    Showroom showroom(art, room);
    showroom.layer().setScale(scale);
    std::istringstream words(page);
    std::string kind;
    int from = 0, to = 0;
    words >> kind >> from >> to;
    if (kind == "buildings")
        showroom.place(buildings(from ? from : 1, to ? to : from ? from : 31));
    else if (kind == "states")
        showroom.place(states());
    else if (kind == "village")
        showroom.buildVillage();
    else if (kind == "units" || kind == "heroes")
        addUnits(art, showroom.layer(), room, kind == "heroes");
    else
        return false;
    stage.runScene(showroom.scene());
    // The village runs for about 33 seconds so that its life is under way in the picture; other
    // pages get a third of a second.
    for (int i = 0; i < (kind == "village" ? 2000 : 20); ++i) stage.step(1.0 / 60);
    // The result is also false when the picture could not be saved.
    return display.savePicture(picture) && display.picturesWritten();
}
