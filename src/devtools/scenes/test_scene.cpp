/*
 * Gives the developer scenes their common frame: a layout with a home button and a notice panel,
 * and a layer for the ground beneath it. The button and the stage's back key share one handler,
 * which leads to the village.
 */
#include "devtools/scenes/test_scene.h"

#include "engine/node/stage.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "scene/scenes.h"
#include "ui/common/depths.h"

TestScene::TestScene(Game& game, std::string_view layout)
    : game(game), root_(makeLayer()), controls_(game.host.ui.load(layout)), bind(game.host.ui, *controls_, layout) {
    root_->add(controls_, depths::hud);
    const auto goHome = [&game] {
        game.Manager->runScene(village_scene);
        return true;
    };
    bind.widget("Button_Home").onTap = goHome;
    backKey_ = game.host.stage.onBack(goHome);
    notice("");
}

void TestScene::notice(const std::string& text) {
    constexpr float margin = 24;
    Widget& panel = bind("Panel_Notice");
    Label& words = bind("Label_Notice");
    // The text must be set before the height is read, because the panel is fitted to it.
    words.setText(text);
    panel.setVisible(!text.empty());
    panel.setSize({panel.size().width, words.size().height + margin});
    words.setPosition({words.position().x, panel.size().height / 2});
}

Node& TestScene::addGround() { return root_->add(makeLayer(), depths::map); }

void registerDeveloperScene(GameManager& manager) {
    // The scene's argument is the function that makes the trial, so one registration serves them
    // all.
    manager.registerScene(developer_scene, [](Game& game, const MakeTestScene& make) { return make(game); });
}
