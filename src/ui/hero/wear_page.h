#pragma once

#include "engine/layout/bind.h"
#include "hero/hero_store.h"
#include "ui/hero/equip_grids.h"

class Game;

// Where a hero puts on a piece of the bag, or takes one off. A page of two windows, which call `update` when the
// account has changed.
class VynHeroUIPanel_WearEquip {
public:
    VynHeroUIPanel_WearEquip(Game& game, Widget& place);

    void Refresh();  // with the first hero, and no piece chosen
    void update();
    Widget& GetRootNode() { return root_; }

private:
    const Hero* hero() const;
    const p_equip* bagPiece() const;
    const p_equip* comparedPiece() const;  // worn where the bag's piece would go, or in the chosen slot

    void showEquipPopup(std::int64_t bagPiece, int wornSlot);
    void hideEquipPopup() { showEquipPopup(0, 0); }
    void initHeroPages();
    void updateHeroData();
    void showFigure(std::string_view figure, int number, int now, int property);
    void describe(std::string_view card, const p_equip* piece);

    Game& game_;
    Widget& root_;
    const Bind bind_;
    EquipScrollView equipView_;
    std::int64_t curHeroId_ = 0, curEquipId_ = 0;
    int choosedWearedEquip_ = 0;  // a slot; never together with a piece of the bag
};
