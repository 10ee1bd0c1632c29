#pragma once

#include <memory>
#include <string_view>

class Figure;
class Game;
class Widget;

// A light that turns around a button. It moves and hides with it.
enum class HighlightKind { Gift, Way };
Figure& highlight(Game& game, Widget& button, HighlightKind kind, float scale);
