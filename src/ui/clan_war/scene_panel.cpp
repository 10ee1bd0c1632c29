/*
 * Gives the panels over the war's map their common life: the layout is loaded hidden, drawn at
 * once when shown, and otherwise redrawn in a frame that finds it marked stale.
 */
#include "ui/clan_war/scene_panel.h"

#include <utility>

#include "engine/widget/label.h"
#include "game.h"

WarScenePanel::WarScenePanel(Game& theGame, Node& layer, std::string_view layout)
    : game(theGame), root(layer.add(game.host.ui.load(layout))), bind(game.host.ui, root, layout) {
    root.setVisible(false);
    root.eachFrame([this](double) {
        // The mark is cleared even while the panel is hidden; no change is lost, because
        // setVisible(true) refreshes anyway.
        if (std::exchange(stale_, false) && root.visible()) refresh();
    });
}

void WarScenePanel::setVisible(bool visible) {
    root.setVisible(visible);
    if (visible) refresh();
}

Player& WarScenePanel::player() const { return *game.MyPlayer; }

void showWarReward(const Bind& zone, const WarReward& reward) {
    zone.label("Label_GoldNum").setNumber(reward.gold);
    zone.label("Label_WaterNum").setNumber(reward.water);
    zone.label("Label_OilNum").setNumber(reward.oil);
}
