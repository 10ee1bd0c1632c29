#include "ui/battle/replay_panel.h"

#include <fmt/format.h>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "player/battle_record.h"
#include "ui/battle/army_cells.h"

ReplayPanel::ReplayPanel(Game& theGame, Node& parent, const BattleRecord& attacker, const BattleRecord& defender)
    : BattlePanel(theGame, parent,
                  {.layout = "res/ui/newui/attack_replay.json",
                   .stars = {"Image_BattleStar1_Off", "Image_BattleStar2_Off", "Image_BattleStar3_Off"},
                   .purses = {"Image_AttackerGold", "Image_AttackerWater", "Image_AttackerOil"}}),
      exit(bind("Button_Exit")),
      stop(bind("Button_Stop")),
      speed(bind("Button_PlayMode")),
      army_(bind("ListView_ArmyList")) {
    showSide(defender, "Panel_Defender", "Label_DefenderName");
    showSide(attacker, "Panel_Attacker", "Label_AttackerName");
    listArmy(attacker);
    nameForGuide("ButtonExitBattle", "Button_Exit");
    nameForGuide("ButtonStopBattle", "Button_Stop");
    nameForGuide("ButtonAccelBattle", "Button_PlayMode");
}

void ReplayPanel::listArmy(const BattleRecord& attacker) {
    Ui& ui = game.host.ui;
    for (const p_troop_info& troop : attacker.troops)
        if (troop.num > 0) troops_[troop.type] = {&army_.append(getSoldierItemUI(ui, troop)), troop.num};
    for (const p_troop_info& spell : attacker.spells) army_.append(getSoldierItemUI(ui, spell));
    if (!attacker.clanTroops.empty()) army_.append(getClanTroopItemUI(ui, attacker.clan.clan_flag));
    for (const auto& [id, hero] : attacker.heroes) army_.append(getHeroItemUI(ui, hero));
}

void ReplayPanel::updateBattleUI(const Loot& left, const Loot& taken) {
    for (const char* panel : {"Panel_LootLeft", "Panel_LootTaken"})
        bind.widget(panel).setVisible(left.any() || taken.any());  // a war base holds nothing
    showLoot(left, {"Label_DefenderGoldNum", "Label_DefenderWaterNum", "Label_DefenderOilNum"});
    showLoot(taken, {"Label_AttackerGoldNum", "Label_AttackerWaterNum", "Label_AttackerOilNum"});
}

void ReplayPanel::showTroops(const Troops& left) {
    for (auto& [type, shown] : troops_) {
        const int count = numOf(left, type);
        if (std::exchange(shown.count, count) == count) continue;
        if (count > 0)
            showCount(*shown.cell, count);
        else
            army_.removeRow(static_cast<std::size_t>(army_.indexOf(*shown.cell)));
    }
}

// The third step is called "4x", though the replay then runs three times as fast.
void ReplayPanel::showPace(int timeScale, bool paused) {
    bind.label("Label_PlayMode").setText(fmt::format("{}x", timeScale == 3 ? 4 : timeScale));
    stop.setTitle(paused ? "继续" : "暂停");
}

void ReplayPanel::showEnd() {
    bind.label("Label_TimeTitle").setText("回放结束");
    for (Button* button : {&stop, &speed}) {
        button->setEnabled(false);
        button->setGray(true);
    }
}
