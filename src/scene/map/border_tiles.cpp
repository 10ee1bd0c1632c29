/*
 * Shows border cells as tinted sprites and fades them out again. Sprites are made on demand and
 * reused by index, with `shown_` telling how many the last border took.
 */
#include "scene/map/border_tiles.h"

#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "scene/map/map_view.h"

namespace {

constexpr float fadeTime = 2;

struct TileLook {
    const char* picture;
    bool mirrored;
};
// Indexed by `BorderKind`, so the order must match that enum: `LowX` is 1 and takes buildBed4,
// `LowY` is 2 and takes it mirrored.
constexpr TileLook looks[] = {{"buildBed3.png", false}, {"buildBed4.png", false}, {"buildBed4.png", true},
                              {"buildBed5.png", false}, {"buildBed5.png", true},  {"buildBed6.png", false},
                              {"buildBed8.png", false}, {"buildBed7.png", false}, {"buildBed9.png", false}};

}  // namespace

Sprite& BorderTiles::tile(std::size_t index) {
    // Grows by one at a time, so indices must be asked for in rising order without gaps.
    if (index == tiles_.size()) tiles_.push_back(&map_.buildLayer().make<Sprite>());
    return *tiles_[index];
}

void BorderTiles::showBaseMap(const std::vector<BorderCell>& border, Color tint) {
    for (std::size_t i = 0; i < border.size(); ++i) {
        Sprite& shown = tile(i);
        const auto& [picture, mirrored] = looks[static_cast<int>(border[i].kind)];
        shown.setPicture(pictures_.get(picture));
        shown.setFlip(mirrored);
        shown.setColor(tint);
        shown.setPosition(map_.middleOf(border[i].cell));
        // A fade still running would go on to hide the reused tile.
        shown.stop("fade");
        shown.setOpacity(1);
        shown.setVisible(true);
    }
    // After 40 tiles, a border of 30 hides tiles 30 to 39.
    for (std::size_t i = border.size(); i < shown_; ++i) tiles_[i]->setVisible(false);
    shown_ = border.size();
}

void BorderTiles::removeAllBase() {
    for (std::size_t i = 0; i < shown_; ++i) tiles_[i]->run(sequence({fadeTo(fadeTime, 0), hide()}), "fade");
}
