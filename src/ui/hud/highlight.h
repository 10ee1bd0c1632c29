#pragma once

#include <memory>
#include <string_view>

class Figure;
class Game;
class Widget;

// A light on a button, which moves and hides with it: rays behind the picture of a gift, stars around a way to take.
enum class HighlightKind { Gift, Way };
Figure& highlight(Game& game, Widget& button, HighlightKind kind, float scale);
