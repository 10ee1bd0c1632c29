#pragma once

#include <memory>

#include "engine/layout/bind.h"
#include "scene/scene_view.h"

class Game;

// The town: eight houses that lead to the card battles and to some windows of the village.
class LoginMainView : public SceneView {
public:
    explicit LoginMainView(Game& game);
    ~LoginMainView() override;
    std::shared_ptr<Node> root() override { return bgLayer; }

private:
    void wireHouses();
    void light(const char* house, const char* effect);
    void enterFB();
    void mainTick();

    Game& game_;
    std::shared_ptr<Node> bgLayer;
    std::shared_ptr<Widget> uiPanel;
    const Bind bind_;
    std::shared_ptr<Node> arrow_;  // over the mission board, while a reward waits
};
