#pragma once

#include <memory>

class Game;
class Node;

// A scene with every cell, mark and small window that the windows share: tests/tours/pieces.tour shows them.
std::shared_ptr<Node> piecesDemo(Game& game);
