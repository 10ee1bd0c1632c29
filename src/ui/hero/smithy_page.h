#pragma once

#include <functional>
#include <optional>

#include "engine/layout/bind.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/hero/equip_grids.h"
#include "ui/hero/pages.h"

class CheckBox;
class Game;

// The pieces that the heroes wear, and what it takes to evolve or to strengthen the chosen one. A page of three
// windows, which call `update` when the account has changed.
class VynHeroUIPanel_EvolveEquip {
public:
    VynHeroUIPanel_EvolveEquip(Game& game, Widget& place);

    std::function<void(int item)> onMaterial;  // its picture was tapped

    void setMode(EquipMode mode);  // and `Refresh`
    void Refresh();                // no piece is chosen afterwards
    void update();
    void nameControlsForGuide();
    Widget& GetRootNode() { return root_; }

private:
    const p_equip* piece() const;
    std::optional<Prices> prices() const;  // none: no piece, or it can't get any better
    void updateContent();
    void updateContent_evolve();
    void updateContent_upgrade();
    void showPrices(const Bind& panel, std::string_view body);
    void celebrateGain();
    void order();

    Game& game_;
    Widget& root_;
    const Bind bind_;
    Widget &evolvePanel_, &upgradePanel_;
    const Bind evolve_, upgrade_;
    CheckBox& surely_;
    TabGroup tabs_;
    WearedEquipScrollView equipView_;
    EquipMode mode_ = EquipMode::Evolve;
    std::int64_t curEquipId_ = 0;
    p_equip drawn_;  // as it was shown last
};
