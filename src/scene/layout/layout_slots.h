#pragma once

#include <map>
#include <memory>
#include <optional>

#include "core/lifetime.h"
#include "scene/layout/build_edit_view.h"
#include "scene/layout/slot_card.h"
#include "scene/scenes.h"
#include "ui/common/pieces/tab_group.h"

class GameManager;

// The way into the layouts: they are fetched first, then their scene opens on this tab.
void getDataFromServer(Game& game, LayoutTab tab);

// The six layouts on two tabs, to edit, copy and put into use. The editor takes their place while it is open.
class LayoutSlots : public SceneView, public ShowsVillage {
public:
    LayoutSlots(Game& game, LayoutTab tab);

    std::shared_ptr<Node> root() override { return root_; }
    std::optional<Target> targetNamed(const std::string& name) override;
    VillageMap* shownMap() override { return editor_ ? &editor_->map() : nullptr; }
    BuildEditView* editor() { return editor_.get(); }

    void btn_edit_call(int slot);
    void btn_copy_call(int slot);
    void btn_use_call(int slot);
    void cancelCopyMap();
    void tapSlot(int slot);

private:
    void edit_init();
    void reset_ui_control();  // the slot in use is selected again
    void refresh();
    void showMarkers();
    void showButtons();
    bool mayStand(int layoutOf, int inSlot);  // otherwise it tells the player why not
    void copyOnto(int slot);
    void closeEditor();
    bool back();

    Player& player() const;
    LayoutTab tab() const { return static_cast<LayoutTab>(tabs_.chosen()); }
    int activeSlot() const;  // of the tab that is shown; 0: none

    Game& game_;
    MapArt art_;
    std::shared_ptr<Node> root_;
    std::shared_ptr<Widget> screen_;
    const Bind bind_;
    std::map<int, SlotCard> cards_;
    std::unique_ptr<BuildEditView> editor_;
    TabGroup tabs_;
    int selected_ = 0;
    std::optional<int> copySource_;  // while the player chooses where to copy it
    bool stale_ = false;
    Connections listening_;
    Lifetime life_;
};

void registerLayoutScene(GameManager& manager);
