/*
 * Lists the troops and spells that can be researched, shows the research that runs, and offers to
 * finish it for gems. The cards are built once in the constructor and carry their type as tag;
 * refresh only updates their looks, so techList_ and the grid stay in step. A tap goes through
 * choose, which leads to a hint, the upgrade page, an expedition or the activation itself.
 * Finishing asks for consent to a price and checks that price again before it acts.
 */
#include <fmt/format.h>

#include "common/gem_price.h"
#include "common/level_row.h"
#include "core/time_text.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "magic/effect.h"
#include "player/army/army_requests.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "ui/army/pages.h"
#include "ui/army/unit_sheet.h"
#include "ui/common/dialogs.h"
#include "ui/common/icons.h"
#include "ui/common/remedy.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/pages.h"

namespace {

constexpr std::string_view itemLayout = "res/ui/newui/armybutton.json";
constexpr float columnWidth = 175, rowGap = 5;

// The research that runs, and a card for every troop and spell that can be researched.
class QoRLabUI : public Window {
public:
    explicit QoRLabUI(const WindowSetup& setup);

private:
    void addItems();
    void refresh() override;
    void showUpgradeTech(const ProductionStatus& research);
    void showItem(Widget& item);
    void showUnlockEffect(int type);

    void choose(int type);
    void offerExpedition(int type);
    void offerToFinish();
    // canActive returns what stands in the way, so the negation means that activation is possible.
    // Whether the activation's dungeon has been passed is looked up here and handed in.
    bool canActivate(int type) const {
        return !canActive(player(), type,
                          expeditions(player()).isDungeonPassed(activationDungeon(player().labMgr, type)));
    }
    // A dungeon_id of 0 means that no expedition is required.
    bool waitsForExpedition(const LabRow& row) const {
        return row.dungeon_id && !expeditions(player()).isDungeonPassed(row.dungeon_id);
    }
    std::string requirementOf(const LabRow& row) const;

    ScrollView& grid_ = bind("ScrollView_techlist");
    std::vector<Widget*> techList_;  // each with its type as `tag`
};

// Milliseconds to whole seconds, the rest dropped: 59999 gives 59. Time label and gem price both
// start from this value and so agree.
int secondsLeft(const ProductionStatus& research) { return static_cast<int>(research.remainTime / 1000); }

QoRLabUI::QoRLabUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/upgrade.json") {
    closeWith({"Button_close", "Panel_close"});
    bind.button("Button_immediate").onTap = [this] { offerToFinish(); };
    addItems();
    follow({Topic::Research, Topic::Account, Topic::Items, Topic::Expeditions});
    followSeconds();
    hear<ResearchDone>([this](const ResearchDone& done) {
        // Level 1 is an activation, the one case with an unlock effect. It is left out when the
        // research was paid for or the window is closed.
        if (done.level == 1 && !done.paid && isOpen()) showUnlockEffect(done.type);
    });
}

// In two rows, column by column.
void QoRLabUI::addItems() {
    for (const int building : {BARRACK, SPELL_FACTORY, DARK_BARRACKS})
        for (const int type : researchable(building)) {
            Widget& item = grid_.content().add(ui().load(itemLayout));
            // Taken before the card is appended, so the first card has index 0. Even indexes go to
            // the row at item height + 5, odd ones to the row at 0. Index 5 stands in column 5 / 2
            // = 2, at x = 350.
            const std::size_t index = techList_.size();
            item.name = numbered("tech_", type);
            item.tag = type;
            item.setAnchor({});
            item.setPosition(
                {columnWidth * static_cast<float>(index / 2), index % 2 ? 0 : item.size().height + rowGap});
            // The names inside the card layout repeat in every card, so the lookup is limited to
            // this one.
            Button& button = Bind(ui(), item, itemLayout).button("btn_trainarmy");
            button.onTap = [this, type] { choose(type); };
            if (index == 0) nameForGuide("QoRTechItem_item_btn_trainarmy", button);
            techList_.push_back(&item);
        }
    // Rounded up, so that an odd last card has its column: 7 cards give 4 columns, 700 wide.
    const std::size_t columns = (techList_.size() + 1) / 2;
    grid_.setContentSize({columnWidth * static_cast<float>(columns), grid_.size().height});
}

void QoRLabUI::refresh() {
    const auto research = getCurUpgradeTech(player());
    bind.widget("Panel_idle").setVisible(!research);
    bind.widget("Panel_running").setVisible(research.has_value());
    if (research) showUpgradeTech(*research);
    for (Widget* item : techList_) showItem(*item);
}

void QoRLabUI::showUpgradeTech(const ProductionStatus& research) {
    const LabMgr& lab = player().labMgr;
    // The level under research is still the next one while it runs, so its row gives name and
    // level. Without a row the label keeps its text.
    if (const LabRow* row = getNextUpgradeTechInfo(lab, research.type).row)
        bind.label("Label_upgraddingname").setText(fmt::format("{}(等级{})", row->name, row->level));
    bind.label("Label_costtime").setText(convertTimeAsDHMS(secondsLeft(research)));
    bind.label("AtlasLabel_costnum").setNumber(countTimeNeedGem(secondsLeft(research)));
    ProgressBar& bar = bind("ProgressBar_research");
    bar.setPercent(static_cast<float>(research.progress));

    const auto unit = unitFacts(lab, research.type);
    const std::string portrait = unit ? unit->portrait : "";
    // Troop and spell have separate slots; the other is cleared, as the next research may be of
    // the other kind.
    bind.image("Image_upgraddingpic_army").setPicture(isSpell(research.type) ? "" : portrait);
    bind.image("Image_upgraddingpic_spell").setPicture(isSpell(research.type) ? portrait : "");
}

void QoRLabUI::showItem(Widget& item) {
    const LabMgr& lab = player().labMgr;
    const auto unit = unitFacts(lab, item.tag);
    item.setVisible(unit.has_value());
    if (!unit) return;
    const NextTech next = getNextUpgradeTechInfo(lab, unit->type);
    // A card is active (level above 0), ready to be activated, or locked. canActivate is asked for
    // level 0 alone.
    const bool isActive = unit->level > 0, isLocked = !isActive && !canActivate(unit->type);

    const Bind part(ui(), item, itemLayout);
    part.button("btn_trainarmy").setEnabled(!next.top);
    part.button("btn_trainarmy").setSelected(lab.isBusy() && lab.upgradeType == unit->type);
    // Grey stands both for nothing left to research and for not yet available; the state label
    // below tells them apart.
    part.widget("Panel_face").setGray(next.top || isLocked);
    part.image("img_head").setPicture(unit->icon);
    part.label("Label_name").setText(isLocked ? "" : unit->name);
    part.widget("Image_lock").setVisible(!isActive);
    part.widget("Image_LevelLabel").setVisible(isActive);
    part.label("Label_ArmyLevel").setNumber(unit->level);
    // A locked card shows its requirement in place of its name. The check of next.row guards the
    // dereference in the next line.
    part.widget("Panel_require").setVisible(isLocked && next.row);
    part.label("label_require").setText(isLocked && next.row ? requirementOf(*next.row) : "");
    const char* whileActive = next.top ? "已满级" : "提升等级";
    part.label("Label_state").setText(isActive ? whileActive : isLocked ? "未激活" : "可激活");
}

void QoRLabUI::showUnlockEffect(int type) {
    MapArt art{game.host.files, game.host.pictures, ui(), game.host.figures};
    for (Widget* item : techList_)
        if (item->tag == type)
            playEffect(art, "res/effect/unlock/tx_yxjs",
                       {.parent = *item, .at = {item->size().width / 2, item->size().height / 2}});
}

// The order matters: a running research blocks everything else, even for a unit that could be
// activated. An active unit then opens its upgrade page, a locked one leads to the expedition
// offer, and one that is ready is activated without a further page.
void QoRLabUI::choose(int type) {
    const LabMgr& lab = player().labMgr;
    if (lab.isBusy()) return game.tips->showTips(lab.upgradeType == type ? "正在升级中" : "其他科技正在升级中");
    if (getTechnologyLevelByType(lab, type) > 0)
        return windows.openPage(army_info_ui, {.armyType = type, .isUpgrade = true});
    if (!canActivate(type)) return offerExpedition(type);
    attempt(game, researchOf(player(), type));
}

// Once its expedition is won, an activation still needs its material.
std::string QoRLabUI::requirementOf(const LabRow& row) const {
    const auto [item, count] = row.cost_item;
    const EquipRow* material = GetItem(item);
    // The table's own text serves while the expedition is still to be won, or when the material is
    // unknown. Otherwise the count and name of the material are given.
    if (waitsForExpedition(row) || !material) return row.active_desc;
    return fmt::format("需要{}个{}", count, material->name);
}

void QoRLabUI::offerExpedition(int type) {
    // Only units at level 0 come here, so the requirement is that of level 1.
    const LabRow* row = g_CSVHashConfig.lab.find(levelRow(type, 1));
    if (!row) return game.tips->showTips("资源不足");
    const auto leadThere = [this, row] {
        // Checked when the player agrees, not when the popup opens: an expedition won by then
        // leads to the material guide instead of the map. The map takes the place of this window,
        // while the guide opens on top.
        if (waitsForExpedition(*row))
            windows.replaceTop(dungeon_map_ui.with({row->dungeon_id}));
        else
            windows.openPage(ui_MaterialGuide, {row->cost_item[0]});
    };
    game.dialogs->showPopup(
        {.title = "确认激活", .text = requirementOf(*row) + "，是否征战副本？", .picture = getUnitIcon(type, 1)},
        whileAlive(life, leadThere));
}

void QoRLabUI::offerToFinish() {
    const auto research = getCurUpgradeTech(player());
    if (!research) return;
    // The price the player is asked to accept, kept for the comparison at the time of the answer.
    const int price = countTimeNeedGem(secondsLeft(*research));
    const auto finish = [this, price] {
        const auto running = getCurUpgradeTech(player());
        if (!running) return;  // it has ended meanwhile
        // The running research may by now be another, longer one. If 20 gems were accepted and it
        // costs 35, the player is asked again with 35; at 18 it goes ahead, since that is no more
        // than was agreed.
        if (countTimeNeedGem(secondsLeft(*running)) > price) return offerToFinish();
        remedy(game, quickCompletedTech(player()), {});
    };
    game.dialogs->showShoppingDialogue({.title = "立即完成",
                                        .text = fmt::format("是否花费{}宝石立即完成研究？", price),
                                        .price = price,
                                        .picture = unitFacts(player().labMgr, research->type)->icon},
                                       whileAlive(life, finish));
}

}  // namespace

void registerLabWindow(WindowRegistry& windows) { windows.add<QoRLabUI>(lab_ui); }
