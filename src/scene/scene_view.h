#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/node/target.h"

class Node;
class WindowRegistry;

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
    Developer = 100,  // the map editor and the test scenes
};

struct NoSceneData {};

// The key of a scene, and what it is built from. All of them stand in scenes.h.
template <class Data = NoSceneData>
struct SceneKey {
    ENUM_SCENE_TYPE type;
};

// One shown scene. The game manager makes it, shows its root and destroys it; what it holds ends with it.
class SceneView {
public:
    virtual ~SceneView() = default;
    virtual std::shared_ptr<Node> root() = 0;  // goes onto the stage

    // For tours and the console.
    // Finds what is no widget, like a building or a cell.
    virtual std::optional<Target> targetNamed(const std::string&) { return std::nullopt; }
    virtual WindowRegistry* ownWindows() { return nullptr; }  // null: it shows those of the village, or none
};

// A scene that is also this shows other data of its kind in place, without the mist.
template <class Data>
class Refills {
public:
    virtual bool refill(const Data& data) = 0;  // false: it wants to be built anew after all

protected:
    ~Refills() = default;
};

// A scene that is also this gets a message of the server that only the fight on the screen can use.
template <class Message>
class Receives {
public:
    virtual void receive(const Message& message) = 0;

protected:
    ~Receives() = default;
};
