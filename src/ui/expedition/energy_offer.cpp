#include "ui/expedition/energy_offer.h"

#include <fmt/format.h>

#include "game.h"
#include "net/requests.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "player/reward/vip.h"
#include "sound/sound_manager.h"
#include "ui/common/dialogs.h"
#include "ui/common/tips.h"

void buyEnergyMessageBox(Game& game) {
    Player& player = *game.MyPlayer;
    if (player.requests.mustWait(c2s_dungeon_shop_energy{})) return game.tips->showTips(tipText::unanswered);
    if (player.of<DungeonMgr>().curEnergy >= maxEnergy(player.of<Vip>().vipLevel))
        return game.tips->showTips("体力已满");

    Offer offer{.title = "购买体力", .kind = GEM, .picture = "energy"};
    const int left = energyPurchasesADay(player.of<Vip>().vipLevel) - player.buyEnergyCount;
    if (left <= 0) {
        offer.text = "今日购买次数已用完，提升VIP等级可以增加购买次数。";
        offer.caption = "确认";
        return game.dialogs->showShoppingDialogue(offer, [] {});
    }
    offer.price = energyPrice(player.buyEnergyCount);
    if (*offer.price) {
        offer.text = fmt::format("是否花费{}宝石购买体力，今日还可购买{}次", *offer.price, left);
    } else {
        offer.text = fmt::format("每日首次购买免费，今日还可购买{}次", left);
        offer.caption = "免费";
    }
    const auto bought = [&game] {
        game.tips->showTips(fmt::format("体力已补充，现有{}点", game.MyPlayer->of<DungeonMgr>().curEnergy));
        game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    };
    const auto buy = [&player, bought] { RequireDungeonShopEnergy(player, bought); };
    game.dialogs->showShoppingDialogue(offer, whileAlive(player.life, buy));
}

void tellRefusal(Game& game, CAN_ENTER_DUNGEON refusal) {
    switch (refusal) {
        using enum CAN_ENTER_DUNGEON;
        case ENERGY_NOT_ENOUGH: return buyEnergyMessageBox(game);
        case COUNT_LIMIT: return game.tips->showTips("已超过单日副本上限");
        case UNLOCK: return game.tips->showTips("副本未解锁");
        case UNPASS: return game.tips->showTips("未通关");
        case GEM_NOT_ENOUGH: return game.tips->showTips("宝石不足");
        case ERROR_CONFIG:
        case CAN_ENTER: return;
    }
}
