/*
 * Describes one troop or spell, either as it stands or with what its next level brings and costs,
 * and starts that research. opened stores the page; refresh then finds the row of the next level,
 * has unitSheet turn type and mode into texts and figures, and spreads these over the layout.
 * Whether the summoned unit is shown instead is a second piece of state, which a button flips and
 * which back clears before the window is left. The upgrade button wraps the research in a command
 * that can be run again once what was missing has been supplied.
 */
#include <fmt/format.h>

#include "core/time_text.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "hero/items.h"
#include "item/award_cell.h"
#include "player/building/building_rules.h"
#include "player/player.h"
#include "ui/army/pages.h"
#include "ui/army/unit_sheet.h"
#include "ui/common/dialogs.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/remedy.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/pages.h"

namespace {

constexpr int barsShown = 4, propertiesShown = 6;
// Types whose summoned units have picture slots of their own in showIcon.
constexpr int splittingGiant = 103, necromancer = 105;

// A troop or a spell: its figures and what it is good for, or what its next level brings and costs.
class QoRArmyInfoUI : public Window {
public:
    explicit QoRArmyInfoUI(const WindowSetup& setup);
    void opened(const ArmyInfoPage& page);
    static std::vector<ArmyInfoPage> examples(Game&);
    bool back() override;

private:
    void refresh() override;
    void showIcon(const UnitSheet& sheet);
    void showPropBar(const std::vector<UnitProperty>& properties);
    void showUpgradePanel(const LabRow& research);
    void showMaterial(int item, int needed);

    void touchUpgradeBtnEvent();
    void offerMaterialGuide(int item);
    const LabRow* nextResearch() const;

    ArmyInfoPage page_;
    bool isShowSummoned_ = false;
    FigureBars bars_{bind, "Panel_infoBG", barsShown};
};

QoRArmyInfoUI::QoRArmyInfoUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/armyinfo.json") {
    for (const char* name : {"BTN_close", "Panel_close"}) bind.widget(name).onTap = [this] { windows.closeAll(); };
    // One step at a time: from the summoned unit to its summoner first, and out of the window on
    // the next tap. The close buttons above shut the whole stack of windows instead.
    bind.button("BTN_back").onTap = [this] {
        if (!back()) leave();
    };
    bind.button("Button_moreInfo").onTap = [this] {
        isShowSummoned_ = !isShowSummoned_;
        markStale();
    };
    bind.button("Button_upgrade").onTap = [this] { touchUpgradeBtnEvent(); };
    nameForGuide("armyinfo_json_Button_upgrade", bind.widget("Button_upgrade"));
    follow({Topic::Research, Topic::Account, Topic::Items});
}

std::vector<ArmyInfoPage> QoRArmyInfoUI::examples(Game&) {
    std::vector<ArmyInfoPage> pages;
    // Six types in both modes give twelve pages.
    for (const int type : {1, 8, splittingGiant, necromancer, int{LIGHTNING}, int{ACCELERATE}})
        for (const bool isUpgrade : {false, true}) pages.push_back({type, isUpgrade});
    return pages;
}

void QoRArmyInfoUI::opened(const ArmyInfoPage& page) {
    page_ = page;
    // Without this, a page opened after a look at a summoned unit would start on the summoned
    // view.
    isShowSummoned_ = false;
}

// Returns true when it has used up the step by leaving the summoned view, and false when that view
// wasn't on, so that the caller may leave the window.
bool QoRArmyInfoUI::back() {
    markStale();
    return std::exchange(isShowSummoned_, false);
}

// Null at the highest level, which makes refresh fall back to the plain description even on a page
// opened for an upgrade.
const LabRow* QoRArmyInfoUI::nextResearch() const {
    const NextTech next = getNextUpgradeTechInfo(player().labMgr, page_.armyType);
    return next.top ? nullptr : next.row;
}

void QoRArmyInfoUI::refresh() {
    const LabRow* research = page_.isUpgrade ? nextResearch() : nullptr;
    // The sheet follows `research`, not page_.isUpgrade, so the figures of a next level appear
    // just when the upgrade panel does.
    const auto sheet = unitSheet(player().labMgr, {page_.armyType, research != nullptr, isShowSummoned_});
    bind.widget("Panel_Content").setVisible(sheet.has_value());
    bind.label("UnitName").setText(sheet ? sheet->title : "");
    // With no sheet the content is already hidden and the title cleared, so nothing below may read
    // it.
    if (!sheet) return;
    showIcon(*sheet);
    bars_.show(sheet->bars);
    showPropBar(sheet->properties);
    bind.widget("Panel_Desc").setVisible(!research);
    bind.label("Label_solider_desc").setText(sheet->desc);
    bind.widget("Panel_Upgrade").setVisible(research);
    if (research) showUpgradePanel(*research);
}

// Summoned units come several at a time, so two of them are pictured.
void QoRArmyInfoUI::showIcon(const UnitSheet& sheet) {
    // Troops and spells have separate image slots. The one not in use is cleared, since the window
    // may have shown the other kind before.
    const bool isBottle = isSpell(page_.armyType);
    bind.image("UnitImage").setPicture(isBottle ? "" : sheet.portrait);
    bind.image("Image_Spell").setPicture(isBottle ? sheet.portrait : "");
    // The loop visits the slots of both summoners at each redraw and clears those that don't
    // apply, so that no pair is left over from another page.
    for (const auto& [summoner, name] : {std::pair{splittingGiant, "Image_Army14_"}, {necromancer, "Image_Army15_"}})
        for (const int number : {1, 2})
            bind.image(numbered(name, number))
                .setPicture(isShowSummoned_ && page_.armyType == summoner ? sheet.portrait : "");
    Button& more = bind.button("Button_moreInfo");
    more.setVisible(sheet.summons);
    more.setTitle(isShowSummoned_ ? "查看本体" : "查看召唤物");
}

void QoRArmyInfoUI::showPropBar(const std::vector<UnitProperty>& properties) {
    for (int number = 1; number <= propertiesShown; ++number) {
        const bool isThere = number <= std::ssize(properties);
        bind.widget(numbered("Panel_bar", number)).setVisible(isThere);
        if (!isThere) continue;
        bind.label(numbered("Label_bar", number, "_title")).setText(properties[number - 1].title);
        bind.label(numbered("Label_bar", number, "_desc")).setText(properties[number - 1].desc);
    }
}

void QoRArmyInfoUI::showUpgradePanel(const LabRow& research) {
    // Level 0 means not yet activated: the same research is then worded as an activation, not as
    // an upgrade.
    const bool activates = getTechnologyLevelByType(player().labMgr, page_.armyType) == 0;
    bind.label("Label_UpTitleName").setText(activates ? "研究" : "升级");
    Label& caption = bind.label("Label_caption");
    caption.setText(activates ? "激活" : "升级");
    // The result of canUpgradeTech is true when something stands in the way, despite its name;
    // hence the lacking colour on true. checkResourseEnough below works alike.
    caption.setTextColor(canUpgradeTech(player(), page_.armyType) ? lackingOn(caption) : Color{});

    Label& cost = bind.label("Label_upgradecost");
    cost.setText(research.cost_value > 0 ? std::to_string(research.cost_value) : "无");
    cost.setTextColor(checkResourseEnough(player(), {research.cost_type, research.cost_value}) ? lackingOn(cost)
                                                                                               : Color{});
    bind.image("Image_upgradecosttype").setPicture(getResourceIcon(research.cost_type));
    const auto seconds = getSecByDHMS(research.upgrade_time);
    bind.label("Label_upgradetime").setText(seconds > 0 ? convertTimeAsDHMS(seconds) : "立即完成");
    // The material is a pair: the item first, then how many of it are needed.
    showMaterial(research.cost_item[0], research.cost_item[1]);
}

// A count of 0 or less means that no material is needed, and the panel is hidden. Otherwise it
// reads owned/needed: 3 owned of 5 gives "3/5" in the lacking colour.
void QoRArmyInfoUI::showMaterial(int item, int needed) {
    bind.widget("Panel_CostMaterial").setVisible(needed > 0);
    if (needed <= 0) return;
    setItemInfo(game, bind.widget("Button_CostMaterial"), item, 1);
    const int owned = GetItemNum(player().items, item);
    Label& count = bind.label("Label_CostMaterialNum");
    count.setText(fmt::format("{}/{}", owned, needed));
    count.setTextColor(owned < needed ? lackingColor : Color{});
}

void QoRArmyInfoUI::touchUpgradeBtnEvent() {
    const Command start = researchOf(player(), page_.armyType);
    // The command may run later, after a purchase, when the window may show another unit. The type
    // is therefore captured now, and the window is left only if it still shows that type.
    const auto startAndLeave = [this, start, type = page_.armyType] {
        const Missing missing = start();
        if (!missing && page_.armyType == type) leave();
        return missing;
    };
    // The wrapper keeps boughtFor of the inner command, and is what gets passed on for another
    // try, so that a later success closes the window too.
    const Command research{startAndLeave, start.boughtFor};
    const Missing missing = research();
    // A missing item leads to the material guide and a missing resource to an offer for it; other
    // results go to remedy.
    if (missing.what == Missing::Item) return offerMaterialGuide(missing.kind);
    if (missing.what == Missing::Resource) return offerResource(game, "升级", missing, research);
    remedy(game, missing, research);
}

void QoRArmyInfoUI::offerMaterialGuide(int item) {
    game.dialogs->showPopup(
        {.title = "获取材料", .text = "所需的材料不足，是否征战副本来获得材料？", .picture = getItemIcon(item)},
        whileAlive(life, [this, item] { windows.openPage(ui_MaterialGuide, {item}); }));
}

}  // namespace

void registerArmyInfoWindow(WindowRegistry& windows) { windows.add<QoRArmyInfoUI>(army_info_ui); }
