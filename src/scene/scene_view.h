#pragma once

#include <any>
#include <functional>
#include <memory>

class Game;
class Node;

enum class ENUM_SCENE_TYPE {
    None = 0,
    Village = 1,
    Visit = 2,
    Battle = 3,
    Replay = 4,
    ClanWarMap = 5,
    ClanWarScouting = 6,
    CardBattle = 7,
    TownHub = 8,
    CardArenaBattle = 9,
    Expedition = 10,
    Layouts = 11,
};

// One shown scene. The game manager makes it, shows its root and destroys it; what it holds ends with it.
class SceneView {
public:
    virtual ~SceneView() = default;
    virtual std::shared_ptr<Node> root() = 0;               // goes onto the stage
    virtual Node* tickerLayer() { return root().get(); }    // the broadcast band hangs there; null: not in this scene
    virtual bool refill(const std::any&) { return false; }  // shows other data of its kind in place, without the mist
    virtual void receive(const std::any&) {}  // a message of the server that only the fight on the screen can use
};

// Scenes register under their type; a type that nobody has registered leads home with a tip.
using SceneFactory = std::function<std::unique_ptr<SceneView>(Game& game, const std::any& data)>;
