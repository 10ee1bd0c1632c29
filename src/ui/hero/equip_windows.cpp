// The three windows that hold the smithy's page, two of them beside the page for wearing.
#include "config/design_config.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "item/item_tip.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/pages.h"
#include "ui/hero/pages.h"
#include "ui/hero/smithy_page.h"
#include "ui/hero/wear_page.h"

namespace {

class EquipWindow : public Window {
protected:
    EquipWindow(const WindowSetup& setup, std::string_view layout) : Window(setup, layout) {
        follow({Topic::Heroes, Topic::Equips, Topic::Items, Topic::Account});
    }
};

class SmithyWindow : public EquipWindow {
public:
    explicit SmithyWindow(const WindowSetup& setup) : EquipWindow(setup, "res/ui/newui/hero_armup.json") {
        closeWith({"Btn_Close", "Panel_close"});
        smithy_.onMaterial = [this](int item) { windows.openPage(ui_MaterialGuide, {item}); };
    }
    void opened(EquipMode mode) {
        smithy_.setMode(mode);
        smithy_.nameControlsForGuide();
    }
    static std::vector<EquipMode> examples(Game&) { return {EquipMode::Evolve, EquipMode::Strengthen}; }

private:
    void refresh() override { smithy_.update(); }

    VynHeroUIPanel_EvolveEquip smithy_{game, bind("Panel_Page")};
};

// The page for wearing and the smithy's page, as two tabs over one place.
class VynHeroUI_Equip : public EquipWindow {
public:
    explicit VynHeroUI_Equip(const WindowSetup& setup) : EquipWindow(setup, "res/ui/newui/hero_armbg.json") {
        closeWith({"Button_39"});
        nameForGuide("EquipClose", bind("Button_39"));
        smithy_.onMaterial = [this](int item) { showItemTip(game, item); };
        tabs_.onChoose = [this](std::size_t tab) { opened(tab == 0 ? pageWearEquip : pageUpgradeEquip); };
    }
    void opened(TblHeroPageTag page) {
        tabs_.choose(page - pageWearEquip);
        if (page == pageWearEquip) {
            nameForGuide("EvolveEquip", bind("Button_34"));
            return wear_.Refresh();
        }
        smithy_.Refresh();
        smithy_.nameControlsForGuide();
    }
    static std::vector<TblHeroPageTag> examples(Game&) { return {pageWearEquip, pageUpgradeEquip}; }

private:
    void refresh() override {
        wear_.update();
        smithy_.update();
    }

    VynHeroUIPanel_WearEquip wear_{game, bind("Panel_39")};
    VynHeroUIPanel_EvolveEquip smithy_{game, bind("Panel_39")};
    TabGroup tabs_{{{bind("Button_33"), &wear_.GetRootNode()}, {bind("Button_34"), &smithy_.GetRootNode()}}};
};

// The same two pages side by side, for a finger to turn.
class VynHeroUIFrameWork : public EquipWindow {
public:
    explicit VynHeroUIFrameWork(const WindowSetup& setup) : EquipWindow(setup, "res/ui/newui/hero_framework.json") {
        closeWith({"Btn_Close", "Panel_close"});
        nameForGuide("CloseHeroFramework", bind("Btn_Close"));
        smithy_.onMaterial = [this](int item) { showItemTip(game, item); };
        for (Widget* page : {&wear_.GetRootNode(), &smithy_.GetRootNode()}) pages_.addPage(page->removeFromParent());
        pages_.onTurned = [this](int page) { PageTurning(page); };
        tabs_.onChoose = [this](std::size_t tab) {
            PageTurning(static_cast<int>(tab));
            pages_.turnTo(static_cast<int>(tab));
        };
    }
    void opened() {
        wear_.Refresh();
        smithy_.Refresh();
        smithy_.nameControlsForGuide();
        pages_.turnTo(0, 0);
        PageTurning(0);
    }

private:
    void PageTurning(int page) {
        tabs_.choose(static_cast<std::size_t>(page));
        bind.label("Label_Title")
            .setText(page == 0 ? g_DesignConfig.ui_hero_framework_title_1 : g_DesignConfig.ui_hero_framework_title_2);
    }
    void refresh() override {
        wear_.update();
        smithy_.update();
    }

    PageView& pages_ = bind("PageView_Control");
    TabGroup tabs_{{{bind("Button_Wear")}, {bind("Button_Evolve")}}};
    VynHeroUIPanel_WearEquip wear_{game, pages_};
    VynHeroUIPanel_EvolveEquip smithy_{game, pages_};
};

}  // namespace

void registerEquipWindows(WindowRegistry& windows) {
    windows.add<SmithyWindow>(ui_Equip);
    windows.add<VynHeroUI_Equip>(equip_ui);
    windows.add<VynHeroUIFrameWork>(ui_HeroFramework);
}
