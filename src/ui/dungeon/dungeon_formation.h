#pragma once

#include "ui/dungeon/formation_grid.h"

class Player;
class WindowHost;

// The formation for dungeons and the world boss in a part "formation". Its window follows Topic::Cards and Heroes.
class DungeonFormationUI {
public:
    DungeonFormationUI(Widget& part, Player& player);

    void refresh();
    void chooseHeroes(WindowHost& windows);

private:
    Player& player_;
    FormationGrid grid_;
};

inline HeroLook lentCardLook(const p_friend_card& card) {
    return {.type = card.type_id, .color = card.card_color, .level = card.card_level, .stars = card.card_grade};
}
