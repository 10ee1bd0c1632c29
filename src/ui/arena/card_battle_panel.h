/*
 * Declares the overlay of a card battle and the life bar data it takes. Callers pass whole lists
 * each time, and the panel compares them with the copy kept for each side. Its buttons are public,
 * so the owner can reach them directly.
 */
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/layout/bind.h"

class CheckBox;
class Game;
class ListView;

struct BloodBar {
    int figure = 0, cardId = 0;
    int life = 0, allLife = 0;
    friend bool operator==(const BloodBar&, const BloodBar&) = default;
};

// What lies over a card battle. It is told what to show in every frame, and redraws what differs.
class CardBattlePanel {
public:
    CardBattlePanel(Game& game, Node& scene);

    void showFight(int round, std::vector<BloodBar> own, std::vector<BloodBar> opposing);
    void hideFight();
    void showPlace(std::string_view dungeon, int wave, int waves);
    void showSides(std::string_view attacker, std::string_view defender);
    void showPace(bool shown, int step);
    void showAutomatic(bool shown);
    void showSearch(bool shown);

    enum News { Start, Treasure };
    void announce(News news, double seconds);

private:
    struct Bars {
        ListView& list;
        const char *layout, *head, *name;
        std::vector<BloodBar> shown;
    };
    void show(Bars& bars, std::vector<BloodBar> wanted);
    void setText(std::string_view label, std::string_view text);

    Game& game_;
    // Must stay declared before bind_, the bars and the buttons: members are initialised in order
    // of declaration, and those are all found in this tree.
    std::shared_ptr<Widget> root_;
    const Bind bind_;
    Bars own_, opposing_;

public:
    Button &attack, &formation, &waiver, &exit, &speed;
    CheckBox& automatic;
};
