#pragma once

class Figure;
class Game;
class Node;
class Widget;

// How windows come and go. Nothing happens to a hidden one.
void openWindowAction(Node& window);
void stopWindowAction(Node& window);   // it stands as it does once it has opened
void closeWindowAction(Node& window);  // ends hidden
void closeSmallWindowAction(Node& window);

// Dialogs, menus and everything else that lies on a shade of its own. `frame` pops up while `all` fades in.
void popUp(Node& all, Node& frame);
void popAway(Node& all, Node& frame);  // removes `all` in the end

// A light on a button, which moves and hides with it: rays behind the picture of a gift, stars around a way to take.
enum class HighlightKind { Gift, Way };
Figure& highlight(Game& game, Widget& button, HighlightKind kind, float scale);
