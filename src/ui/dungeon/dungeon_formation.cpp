/*
 * Joins the player's dungeon formation to the grid that draws it. refresh() turns the stored slots
 * into looks, while drags and the hero selection write back to the player's formation; the grid
 * shows such a change at the next refresh().
 */
#include "ui/dungeon/dungeon_formation.h"

#include "player/card/card_dungeons.h"
#include "player/player.h"
#include "ui/arena/pages.h"
#include "ui/arena/team_cells.h"
#include "ui/common/window.h"

namespace {

// A card that the client doesn't know leaves its slot looking empty.
FormationGrid::Cards getFormationHeroInfoList(const Player& player) {
    FormationGrid::Cards cards;
    for (const p_stance& slot : player.of<CardDungeons>().formationPosList.slots()) {
        // Slot positions count from 1. A slot that is neither own nor lent, or whose lender is no
        // longer found, keeps the default look.
        HeroLook& card = cards[slot.pos - 1];
        if (isOwn(slot)) card = ownHeroLook(player, slot.hero_id);
        if (const p_friend_card* lent = isLent(slot) ? getFriendByRoleId(player, slot.role_id) : nullptr) {
            card = lentCardLook(*lent);
            card.state = "助战";
        }
    }
    return cards;
}

}  // namespace

DungeonFormationUI::DungeonFormationUI(Widget& part, Player& player) : player_(player), grid_(part) {
    grid_.swapped = [&player](int from, int to) { changeFormationPos(player, from, to); };
}

void DungeonFormationUI::refresh() { grid_.show(getFormationHeroInfoList(player_)); }

void DungeonFormationUI::chooseHeroes(WindowHost& windows) {
    // Captures the player instead of `this`, so the selection can still report back when this
    // object is gone. The player must outlive the selection.
    const auto chosen = [&player = player_](const auto& heroes) { setFormationHeroes(player, heroes); };
    windows.openPage(hero_select_ui,
                     {.selected = player_.of<CardDungeons>().formationPosList.ownHeroes(), .chosen = chosen});
}
