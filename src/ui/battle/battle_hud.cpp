#include "ui/battle/battle_hud.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/constants_rules.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "player/player.h"
#include "ui/battle/battle_outcome.h"

namespace {

struct StoreNames {
    const char *amount, *capacity, *bar;
};
constexpr std::array<StoreNames, 3> stores{{{"GoldNum", "GoldMax", "PBar_GoldNum"},
                                            {"WaterNum", "WaterMax", "PBar_WaterNum"},
                                            {"OilNum", "OilMax", "PBar_OilNum"}}};

int ownFlag(const Player& player) { return player.clanData ? player.clanData->clan_flag : 0; }

}  // namespace

BattleHud::BattleHud(Game& theGame, Node& parent, const BattleSetup& setup)
    : BattlePanel(theGame, parent,
                  {.layout = "res/ui/newui/attack_standard.json",
                   .stars = {"Image_BattleStar1", "Image_BattleStar2", "Image_BattleStar3"},
                   .purses = {"Image_OwnGold", "Image_OwnWater", "Image_OwnOil"}}),
      army(game.host.ui, bind("ListView_MyForce"), setup.attacker, ownFlag(*game.MyPlayer)),
      exit(bind("Button_Exit")),
      next(bind("Button_Next")),
      gems_(bind("GemNum")),
      room_(getAllRam(game.MyPlayer->buildModel.buildList)) {
    initPersonInfo(setup);
    showOwnPurse();
    nameForGuide("ButtonSearchNext", "Button_Next");
    army.nameForGuide(*game.g_GuideLine);
}

void BattleHud::initPersonInfo(const BattleSetup& setup) {
    using enum BATTLE_TYPE;
    const BATTLE_TYPE type = setup.battleType;
    showSide(setup.defender, "Panel_Target", "Label_Username");
    if (type == Expedition) {
        bind.image("Image_TargetLogo").setPicture("map");
        bind.widget("Image_LogoLevel").setVisible(false);
    }
    bind.label("Label_WinCupNum").setNumber(setup.stakes.win);
    bind.label("Label_FailCupNum").setText(fmt::format("-{}", setup.stakes.loss));
    bind.label("Label_SearchCost").setNumber(jq_config_search_cast[game.MyPlayer->buildModel.townHallLevel()]);

    bind.widget("Panel_Calculate").setVisible(bringsLoot(type));
    bind.widget("Panel_Resource").setVisible(bringsLoot(type));
    bind.widget("Panel_Loot").setVisible(type != ClanWar || lootOnOffer(setup).any());  // a war pays at its end
    bind.widget("Panel_Stakes").setVisible(type != ClanWar);
    next.setVisible(type == Raid || type == Conquest);
}

void BattleHud::showFighting() {
    bind.label("Label_TimeTitle").setText("离结束还有");
    bind.widget("Label_Tip").setVisible(false);
    bind.widget("Image_BattleResult").setVisible(true);
    next.setVisible(false);
}

void BattleHud::showOwnPurse() {
    const Player& player = *game.MyPlayer;
    const Purse held{player.gold, player.water, player.oil};
    if (std::exchange(held_, held) != held) showStores({});
}

void BattleHud::showGems(int gems) { gems_.setNumber(gems); }

void BattleHud::updateBattleUI(const Loot& left, const Loot& taken) {
    showLoot(left, {"Label_GoldNum", "Label_WaterNum", "Label_OilNum"});
    showStores(taken);
}

void BattleHud::showStores(const Loot& taken) {
    const Purse gained{taken.gold, taken.water, taken.oil};
    for (std::size_t i = 0; i < stores.size(); ++i) {
        const int shown = std::min(held_[i] + gained[i], room_[i]);
        bind.label(stores[i].amount).setNumber(shown);
        bind.label(stores[i].capacity).setNumber(room_[i]);
        ProgressBar& bar = bind(stores[i].bar);
        bar.setShare(shown, room_[i]);
    }
}
