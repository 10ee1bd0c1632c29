#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/layout/bind.h"
#include "engine/node/target.h"
#include "player/expedition/expedition_rules.h"

class Game;

// What stands on the expedition map. The map's node holds their widgets, and must outlive them.

// One expedition: its village, name and stars, and the dotted road that leads to it.
class ExpeditionPointUI {
public:
    // `from`: the expedition before it on the road, if any. A chapter's chief is drawn larger.
    ExpeditionPointUI(Game& game, Node& map, const ExpeditionRow& row, const ExpeditionRow* from, bool isChief);

    void setLock(bool unlocked);
    void setStarCount(int stars);  // those that are new since the last call are stamped in
    void setMarked(bool marked);
    void setRequirement(const std::string& text);  // empty: none
    void refresh(const ExpeditionRules& rules);    // today's entries, and who waits there

    bool showsNoVictory() const { return stars_ == 0; }  // false before it has shown anything
    Button& button() const { return bind_("Button_point"); }
    Target target() const;  // for the guide, which lights the village together with its name

private:
    void arrange();

    Game& game_;
    const ExpeditionRow& row_;
    const bool isChief_;
    Widget& root_;
    const Bind bind_;
    Node& road_;
    Node* marker_ = nullptr;
    std::optional<int> stars_;
};

// A chapter's chest, with the stars that were gathered towards it.
class ChapterChest {
public:
    ChapterChest(Game& game, const Bind& map, int number);

    void show(const ExpeditionRules& rules, const ExpeditionPageRow* page);  // hidden without a page
    void showOpening();

    int chapterId() const { return chapterId_; }
    Button& button() const { return button_; }

private:
    Game& game_;
    Widget& root_;
    Button& button_;
    ImageView& picture_;
    Label& stars_;
    Node& glow_;
    int chapterId_ = 0;
};
