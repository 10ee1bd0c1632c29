/*
 * Writes the player's gold, water, oil and gems into labels looked up once, at construction, so
 * the layout behind the Bind has to outlive the object.
 */
#include "ui/shop/purse_figures.h"

#include "engine/widget/label.h"
#include "player/player.h"

PurseFigures::PurseFigures(const Bind& bind)
    : gold_(bind("Label_Gold")),
      water_(bind("Label_Water")),
      oil_(bind("Label_Oil")),
      gem_(bind("Label_Gem")),
      oilPanel_(bind("Panel_Oil")) {}

void PurseFigures::show(const Player& player) {
    gold_.setNumber(held(player, GOLD));
    water_.setNumber(held(player, WATER));
    oil_.setNumber(held(player, OIL));
    gem_.setNumber(held(player, GEM));
    oilPanel_.setVisible(held(player, OIL) > 0);
}
