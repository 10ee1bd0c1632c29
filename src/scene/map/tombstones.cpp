/*
 * Shows tombstones as sprites on the building layer and turns them all into water or oil at one
 * touch. tombs_ holds the stones on show, at most one to a cell. Collecting empties it, takes in
 * the gains and sends a single request for all.
 */
#include "scene/map/tombstones.h"

#include <algorithm>
#include <cstdlib>

#include "common/constants_files.h"
#include "common/constants_map.h"
#include "common/constants_rules.h"
#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "engine/widget/label.h"
#include "host.h"
#include "player/building/building_requests.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "scene/map/map_view.h"

namespace {

constexpr int givesWater = 1;
constexpr Color waterColor{255, 0, 0}, oilColor{0, 0, 0};

TextStyle gainStyle(Ui& ui) {
    TextStyle style = ui.textStyle("number");
    style.size = 20;
    style.outline = 0;  // red and black need none
    style.shadow = false;
    return style;
}

}  // namespace

void Tombstones::displayAllTomb(const std::vector<p_tombstone>& tombstones) {
    for (const auto& [type, x, y] : tombstones) {
        const MapPoint cell{x, y};
        // A list may be shown again: cells that already have a stone keep it.
        if (!onGrid(cell) || std::ranges::find(tombs_, cell, &Tomb::cell) != tombs_.end()) continue;
        auto stone = std::make_shared<Sprite>(host_.pictures.get(jq_config_tomb_png[type == givesWater ? 0 : 1]));
        stone->setAnchor({0.5f, 0});
        stone->setPosition(map_.footOf(cell));
        map_.buildLayer().addChild(stone, depthAt(stone->position().y));
        tombs_.push_back({cell, type, std::move(stone)});
    }
}

bool Tombstones::touched(MapPoint cell) const {
    return std::ranges::any_of(tombs_, [&](const Tomb& tomb) {
        // A stone at (10, 10) is touched from (9, 11), but not from (8, 10).
        return std::abs(tomb.cell.x - cell.x) <= 1 && std::abs(tomb.cell.y - cell.y) <= 1;
    });
}

bool Tombstones::collect(MapPoint cell, Player& owner) {
    if (!touched(cell)) return false;
    clear(owner);
    send_remove_tomb(owner);
    return true;
}

void Tombstones::clear(Player& owner) {
    // Room is measured once, and both purses go through every takeIn, so that one message after
    // the loop speaks for all stones.
    Purse room = roomIn(owner), lost{};
    // The member is empty before the first stone is handled; the old list lives on until the loop
    // ends.
    for (const auto& tomb : std::exchange(tombs_, {})) {
        const bool water = tomb.type == givesWater;
        const Cost price = water ? Cost{WATER, jq_config_tomb_price1} : Cost{OIL, jq_config_tomb_price2};
        auto gain = std::make_shared<Label>(host_.ui, gainStyle(host_.ui));
        gain->setNumber(takeIn(room, price, lost));
        gain->setTextColor(water ? waterColor : oilColor);
        gain->setAnchor({0.5f, 0});
        // The number starts at the foot of its stone, rises by 30 in half a second and then
        // removes itself.
        gain->setPosition(tomb.stone->position());
        gain->run(sequence({moveBy(0.5f, {0, 30}), removeSelf()}));
        map_.buildLayer().addChild(gain, jq_config_max_zorder);
        tomb.stone->removeFromParent();
    }
    tellLoss(owner, lost);
}
