/*
 * Builds the ground of a card battle: background, scenery, wave marks and fog, with a touch layer
 * that reports taps as path cells. The constructor sets up the view and the scenery; waves are
 * marked afterwards through a CardField got from field(). Fog lies there only after initFog(), and
 * revealAround() then takes it away tile by tile. mapFogList links the number of a coarse cell to
 * its tile, which the fog_ node owns.
 */
#include "scene/card/card_map.h"

#include <algorithm>

#include "common/constants_files.h"
#include "common/constants_map.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "engine/node/touch.h"
#include "host.h"
#include "ui/common/depths.h"

namespace {

constexpr int groundDepth = 1, fogDepth = 9000;
constexpr int fogReach = 3;  // a square of five cells

// Most dungeons share one field. Its stones and trees are the meadow's, and become those of the dungeon's land.
int sceneryOn(std::string_view land, int type) {
    constexpr std::array meadow{901, 903, 906, 909, 910, 911, 912, 913};
    static const std::map<std::string_view, int> firstOfLand{
        {"d002", 920}, {"d008", 928}, {"d007", 936}, {"d006", 944}, {"d003", 952}};
    const auto kind = std::ranges::find(meadow, type);
    const auto first = firstOfLand.find(land);
    if (kind == meadow.end() || first == firstOfLand.end()) return type;
    // The scenery of each land is numbered in the same order as the meadow's. 906 is the third
    // there, so on "d008" it becomes 928 + 2 = 930. The order of the array must therefore stay as
    // it is. Other types and lands keep their number.
    return first->second + static_cast<int>(kind - meadow.begin());
}

MapPlan planOf(const DungeonRow& dungeon) {
    MapPlan plan = mapPlanOf(ENUM_SCENE_TYPE::CardBattle);
    // A dungeon that names no map keeps the background of the general plan.
    if (!dungeon.map.empty()) plan.background = "res/scene/main/" + dungeon.map + ".png";
    plan.scale = static_cast<float>(jq_battle_view_scale);
    return plan;
}

}  // namespace

CardMap::CardMap(Host& host, const DungeonRow& dungeon, Node& scene)
    : art_{host.files, host.pictures, host.ui, host.figures},
      row_(cardFieldOf(dungeon.id)),
      view_(std::make_shared<MapView>(host, planOf(dungeon))),
      fog_(view_->buildLayer().add(std::make_shared<Node>(), fogDepth)) {
    for (const std::string& sheet : dungeon.res_plist)
        sheets_.push_back(host.pictures.sheet(jq_scene_fb_build_path + sheet));
    scene.add(view_, depths::map);
    // The view's own touches are paused, and a layer added after it takes the taps instead.
    view_->pauseTouches(true);
    TouchArea& touch = scene.add(makeLayer(), depths::map).touch();
    // The touch has to be accepted here for its end to be reported.
    touch.began = [](const Touch&) { return true; };
    touch.ended = [this](const Touch& finger) {
        // Looked up at the time of the tap, so the handler may be set after construction or not at
        // all.
        if (tapped) tapped(view_->pathCellAt(finger.place));
    };
    initBuild(dungeon.map);
}

void CardMap::initBuild(std::string_view land) {
    for (const auto& [type, cell] : row_.jq_card_battle_build) {
        const BuildLook look{.type = sceneryOn(land, type), .level = 1};
        // Rows without a known look or with a cell off the grid are passed over, so one bad entry
        // costs one piece of scenery.
        if (!buildRowOf(look) || !onGrid(getMapPointByNum(cell))) continue;
        BuildView& building =
            *scenery_.emplace_back(std::make_unique<BuildView>(art_, view_->buildLayer(), look, land));
        building.setPosition(view_->footOf(getMapPointByNum(cell)));
        building.resetZorder();
    }
}

// The two functions hold a reference to the view, so the field, and a playback made from it, must
// not be used after this map is gone.
CardField CardMap::field() {
    MapView& view = *view_;
    return {row_,
            {.getPositionByXY = [&view](MapPoint cell) { return view.convertPointToTilePoint(cell); },
             .cellAt = [&view](Vec2 point) { return view.pathCellOf(point); }}};
}

void CardMap::markWave(const CardField& field, int wave) {
    const WavePlaces& places = field.wave(wave);
    const Vec2 own = field.pointOf(places.own.effect), opposing = field.pointOf(places.opposing.effect);
    Sprite& earth = view_->buildLayer().add(std::make_shared<Sprite>(art_.pictures.get("fb_earth.png")), groundDepth);
    earth.setPosition((own + opposing) * 0.5f);

    // The banners stand behind the opposing side, one to each hand. If that side lies (200, 100)
    // from the own one, back is (70, 35) and across is (98, -49), so the feet are at (168, -14)
    // and (-28, 84) from its centre.
    const Vec2 back = (opposing - own) * 0.35f, across{back.x * 1.4f, back.y * -1.4f};
    for (const Vec2 foot : {opposing + back + across, opposing + back - across}) {
        Sprite& banner = view_->buildLayer().add(std::make_shared<Sprite>(art_.pictures.get("fb_banner.png", {8, 64})),
                                                 depthAt(foot.y));
        // Anchored at the lower edge, so that the foot of the pole stands on the point that also
        // gave the depth.
        banner.setAnchor({0.5f, 0});
        banner.setScale(0.5f);
        banner.setPosition(foot);
    }
}

void CardMap::initFog() {
    constexpr Color dark{0, 0, 0};
    constexpr std::array cornerScales{60.0f, 48.0f, 60.0f, 47.0f};
    constexpr std::array<Vec2, 4> corners{{{0, 0}, {0, bg_height}, {bg_width, 0}, {bg_width, bg_height}}};
    // Old fog goes first, so that a second call doesn't lay two layers, of which revealAround()
    // could only find the new one.
    removeFog();
    for (std::size_t i = 0; i < corners.size(); ++i) {
        // The four corner clouds aren't entered in mapFogList, so they stay until removeFog().
        Sprite& cloud = fog_.make<Sprite>(art_.pictures.get("res/build/mw2.png"));
        cloud.setColor(dark);
        cloud.setOpacity(200 / 255.0f);
        cloud.setScale(cornerScales[i] / 2);
        cloud.setPosition(corners[i]);
    }
    const Picture tile = art_.pictures.get("res/build/mw.png");
    for (int cell = 1; cell <= gridWidth * gridWidth; ++cell) {
        Sprite& sprite = fog_.make<Sprite>(tile);
        sprite.setColor(dark);
        sprite.setPosition(view_->middleOf(getMapPointByNum(cell)));
        mapFogList[cell] = &sprite;
    }
}

// May be called in each frame: without fog it returns at once, and a tile that is already gone is
// simply not found.
void CardMap::revealAround(Vec2 place) {
    if (mapFogList.empty()) return;
    const MapPoint fine = view_->pathCellOf(place);
    // Brings the fine cell back to its coarse one: (5, 9) and (6, 10) both give (3, 5).
    for (const int cell : getPosListByCenterPosAndRange(getNumByMapPoint((fine.x + 1) / 2, (fine.y + 1) / 2), fogReach))
        if (const auto tile = mapFogList.extract(cell)) tile.mapped()->removeFromParent();
}

void CardMap::removeFog() {
    // The list holds plain pointers to children of fog_, so both must be emptied together.
    mapFogList.clear();
    fog_.removeAllChildren();
}
