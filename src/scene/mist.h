#pragma once

#include <functional>
#include <memory>

class Node;
class Pictures;
class Stage;

// Fog that rolls in over the whole screen, hides the change of scenes, and lifts again. Nobody can touch what it
// covers.
class Mist {
public:
    Mist(Stage& stage, Pictures& pictures) : stage_(stage), pictures_(pictures) {}
    ~Mist();
    void rollIn(std::function<void()> covered);
    void lift(std::function<void()> gone);

private:
    Stage& stage_;
    Pictures& pictures_;
    std::shared_ptr<Node> layer_;
};
