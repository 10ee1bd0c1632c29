#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/layout/bind.h"

class Game;

struct GuideTalkEntry {
    std::optional<std::string> name;  // none: the player's own name
    std::string msg, icon;
    bool myself = false;  // the player speaks
};
GuideTalkEntry newbieTalk(int row);  // of newbiechat, from 1

// The dialogue box: a speaker and a line; each tap on the box shows the next.
class GuideLineTalk {
public:
    GuideLineTalk(Game& game, Node& parent);

    void talk_sequence(const std::vector<GuideTalkEntry>& entries);  // in place of what was still to be said
    bool ended() const { return entries_.empty(); }
    std::optional<Rect> box() const;  // where a tap goes on

private:
    void showFirst();
    void talk(const GuideTalkEntry& entry);

    Game& game_;
    Widget& ui_;
    Bind bind_;
    Widget& shield_;
    std::deque<GuideTalkEntry> entries_;  // the first one is shown
};
