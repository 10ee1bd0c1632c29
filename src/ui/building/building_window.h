/*
 * Declares the window that shows one building of the village, as information or as an upgrade
 * offer, and the function that registers the building windows. The page says which building and
 * which of the two views is wanted. Both views share the picture, the title and the text, while
 * the troop list and the upgrade panel are parts with a state of their own.
 */
#pragma once

#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "scene/village/village_commands.h"
#include "ui/building/troop_list.h"
#include "ui/building/upgrade_panel.h"
#include "ui/common/figure_bars.h"
#include "ui/common/window.h"

// These types are used only by reference here, so naming them is enough; a member that held one by
// value would need its full definition.
class Player;
class WindowRegistry;
struct BuildRecord;
struct BuildRow;
struct BuildingFigures;

// One building of the village that is shown: what it is and holds, or what its next level costs, asks for and brings.
class QoRBuildInfoUI : public Window {
public:
    QoRBuildInfoUI(Game& game, WindowHost& host);

    int getBuildServerId() const { return page_.serverId; }

protected:
    void opened(const std::any& page) override;
    void refresh() override;

private:
    // Holds references, so a Line can be added to lines_ but can't be assigned to afterwards.
    struct Line {
        Widget& frame;
        Label &name, &value;
    };

    Player& player() const;
    void showInformation(const BuildRecord& record);
    void showUpgrade(const BuildRecord& record);
    void showPicture(const BuildRow& row);
    void showTitle(const BuildRow& row);
    void showText(const BuildRecord& record, const BuildingFigures& figures);

    bool showArmy(const BuildRecord& record);
    void showComfireButton();
    void dismissMarked();
    void showUnlockList(int townHallLevel);
    void touchUpgradeBtnEvent();

    BuildingPage page_;
    Label &title_ = bind("UnitName"), &description_ = bind("Label_desc1"), &shortDescription_ = bind("Label_desc2");
    Widget& pictureFrame_ = bind("Image_Buildimgbg");
    ImageView& picture_ = bind("BuildImage");
    FigureBars bars_{bind, "Panel_InfoProcessBar", 5};
    Widget& properties_ = bind("Image_otherinfomation");
    std::vector<Line> lines_;

    Widget& army_ = bind("Panel_army");
    Label &armyCaption_ = bind("Label_Camp"), &dismissTip_ = bind("Label_Tips");
    Button &confirm_ = bind("Button_comfire"), &cancel_ = bind("Button_cancel");
    // Has no initialiser here because it needs the Ui and its ListView, which the constructor must
    // pass.
    TroopList troops_;

    UpgradePanel upgrade_{bind};
    Widget& unlocks_ = bind("Panel_unlockBuildBG");
    int unlocksOf_ = 0;  // the town-hall level whose cells stand in the strip
    ScrollView& unlockStrip_ = bind("ScrollView_unlockBuild");
};

void registerBuildingWindows(WindowRegistry& windows);
