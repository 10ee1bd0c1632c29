/*
 * Shows a treasure chest on the map and, while it is closed and off the screen, an arrow at the
 * edge of the screen towards it. The chest lies in the map's layer and moves with it, but the
 * arrow belongs to the scene, so point() has to place it anew in each frame. The destructor takes
 * both out of their parents.
 */
#include "scene/card/card_chest.h"

#include <array>
#include <string>
#include <utility>

#include "common/constants_files.h"
#include "common/facing.h"
#include "engine/figure/figure.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "magic/effect.h"
#include "scene/card/card_map.h"
#include "ui/common/depths.h"

CardChest::CardChest(CardMap& map, Node& scene, Vec2 place)
    : treasureSpr(addEffect(
          map.art(), std::string(jq_scene_fb_tx_path) + "jy_bx",
          {.parent = map.view().buildLayer(), .at = place, .depth = 9000, .scale = 0.5f, .movement = "jy_bx_a"})),
      pointer_(std::make_shared<Sprite>(map.art().pictures.get("res/ui/newui/Arrow.png"))) {
    pointer_->setVisible(false);
    scene.addChild(pointer_, depths::hud);
}

CardChest::~CardChest() {
    treasureSpr->removeFromParent();
    pointer_->removeFromParent();
}

void CardChest::open() {
    // Further calls change nothing, so the opening movement isn't started again.
    if (!std::exchange(isOpen_, true)) treasureSpr->play("jy_bx_a_run");
}

void CardChest::point() {
    struct Edge {
        float rotation;
        Vec2 inwards;
    };
    constexpr std::array<Edge, 4> edges{{{90, {1, 0}}, {0, {0, 1}}, {270, {-1, 0}}, {-180, {0, -1}}}};
    const Vec2 chest = treasureSpr->parent()->toWorld(treasureSpr->position());
    pointer_->setVisible(!isOpen_ && !Rect{{}, designSize}.contains(chest));
    if (!pointer_->visible()) return;
    const EdgePoint crossing = getXLine(chest.x, chest.y);
    // Edges are numbered from 1: edge 1 takes the first entry, whose arrow is turned by 90 and
    // pushed towards greater x.
    const Edge& edge = edges.at(crossing.l - 1);
    const Vec2 border{static_cast<float>(crossing.x), static_cast<float>(crossing.y)};
    pointer_->setRotation(edge.rotation);
    pointer_->setPosition(border + edge.inwards * (pointer_->size().height / 2));
}
