#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/connection.h"
#include "engine/layout/bind.h"
#include "scene/scene_view.h"

class Game;
class GameManager;

// What the scenes of developers share: a line for what they have to say, and the way back to the village.
class TestScene : public SceneView {
public:
    std::shared_ptr<Node> root() override { return root_; }

protected:
    explicit TestScene(Game& game, std::string_view layout = "res/ui/newui/test_scene.json");
    void notice(const std::string& text);
    Node& addGround();  // fills the screen, below the controls

    Game& game;

private:
    std::shared_ptr<Node> root_;
    std::shared_ptr<Widget> controls_;
    Connection backKey_;

protected:
    const Bind bind;
};

// Shows one node, with the way back over it.
template <class Shown>
class NodeScene : public TestScene {
public:
    explicit NodeScene(Game& game) : TestScene(game) { addGround().addChild(std::make_shared<Shown>(game)); }
};

using MakeTestScene = std::function<std::unique_ptr<SceneView>(Game&)>;
inline constexpr SceneKey<MakeTestScene> developer_scene{ENUM_SCENE_TYPE::Developer};
void registerDeveloperScene(GameManager& manager);

// The console runs these scenes: manager.runScene(developer_scene, testRandom).
std::unique_ptr<SceneView> makeMapEditor(Game& game);
std::unique_ptr<SceneView> testCreateBuilder(Game& game);
std::unique_ptr<SceneView> testDialogs(Game& game);  // a button for every dialog, tip and strip that the windows share
std::unique_ptr<SceneView> testPieces(Game& game);   // the cells, marks and small windows that windows share
std::unique_ptr<SceneView> testRandom(Game& game);
std::unique_ptr<SceneView> testSearchPath(Game& game);
std::unique_ptr<SceneView> testTouches(Game& game);
std::unique_ptr<SceneView> testUpdate(Game& game);
