#pragma once

#include <memory>

class Game;
class Node;

// A scene with a button for every dialog, tip and strip that the windows share: tests/tours/dialogs.tour shows them.
std::shared_ptr<Node> dialogsDemo(Game& game);
