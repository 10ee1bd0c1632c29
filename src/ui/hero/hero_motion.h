#pragma once

#include <string_view>

class Game;
class Node;
class ProgressBar;

// How the panels of the hero windows trade places: the one that leaves goes first, and takes no touches from then on.
// Asking for the state that a panel has, or is on its way to, changes nothing.
enum class Pace { AtOnce, Moving };
void fadeZone(Node& zone, bool shown, Pace pace);
void slideZone(Node& zone, bool shown, Pace pace);  // through the lower edge of its parent, which it fills
void growButton(Node& button, bool shown, Pace pace);

void fillBar(ProgressBar& bar, double percent);  // it runs there while it can be seen

// Plays an effect once over the middle of `place`; with a depth below 0, behind it.
void playOver(Game& game, Node& place, std::string_view effect, float scale = 1, int depth = 6000);
