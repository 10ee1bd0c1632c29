#pragma once

#include <optional>
#include <string>
#include <vector>

class Widget;

// Troops, spells and heroes, each in its cell. The cells are buttons and take the size that a layout gives them. The
// widgets inside keep the names that they have in the part.

struct TroopLook {
    int type = 0;              // of a troop or a spell; 0: an empty slot
    int level = 0;             // 0: none is shown
    std::optional<int> count;  // none: none is shown
    bool gray = false;         // "not now"
};
void showTroop(Widget& cell, const TroopLook& troop);  // part "troop"

// All that can be trained, in the order of their cells.
std::vector<int> troopTypes();
std::vector<int> profileUnits();  // and the spells

struct HeroLook {
    int type = 0;  // row of hero.csv; 0: an empty slot
    int color = 1;
    int level = 0;      // 0: the player lacks the hero, who is grey
    int stars = 0;      // 0: none are shown
    std::string state;  // on a plate in place of the stars: "驻守中"
    int news = 0;       // in the red badge
    bool chosen = false;
};
void showHero(Widget& cell, const HeroLook& hero);  // part "hero"

// Of a `Hero` of the account or a `p_hero` of a message.
HeroLook heroLook(const auto& hero) {
    return {.type = hero.type_id, .color = hero.color, .level = hero.level, .stars = hero.grade};
}
