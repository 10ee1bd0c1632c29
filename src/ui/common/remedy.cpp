/*
 * Runs an order of the player and, if it is refused for want of a resource or a builder, offers to
 * get that for gems and then repeats it. attempt() runs the command and passes on what it reports
 * missing. A confirmed offer leads back to attempt() through goOn() or offerToFinish(), so one
 * order may go through several offers. The command itself judges anew each time, and its boughtFor
 * tells both the server and goOn() what the purchase is for.
 */
#include "ui/common/remedy.h"

#include <fmt/format.h>

#include "common/constants_texts.h"
#include "common/game_types.h"
#include "common/gem_price.h"
#include "common/level_row.h"
#include "config/tables.h"
#include "core/log.h"
#include "game.h"
#include "game_manager.h"
#include "messages/role.h"
#include "net/requests.h"
#include "player/army/army_requests.h"
#include "player/building/building_deeds.h"
#include "player/building/building_requests.h"
#include "player/building/storage_rules.h"
#include "player/player.h"
#include "ui/common/dialogs.h"
#include "ui/common/icons.h"
#include "ui/common/tips.h"

std::string buildingName(int type) {
    // The name is taken from the row of level 1, whatever the building's real level; an unknown
    // type gives an empty name.
    const BuildRow* row = g_CSVHashConfig.build.find(levelRow(type, 1));
    return row ? row->Name : "";
}

namespace {

std::string itemName(int id) {
    const EquipRow* row = g_CSVHashConfig.equip.find(id);
    return row ? row->name : "所需物品";
}

// By the time of a late answer the player does something else, so what would ask him first doesn't go on: an upgrade
// that ends a boost or loses goods.
bool needsNoWord(const Player& player, const Command& order) {
    const auto [purpose, building, detail, rest] = order.boughtFor;
    // Research and removal go on without a word. An upgrade does so only if no boost runs on the
    // building and nothing would be lost; every other purpose, also the 0 of a command without
    // boughtFor, does not.
    if (purpose != TO_UPGRADE) return purpose == TO_RESEARCH || purpose == TO_REMOVE;
    return !boostOf(player.accelerateTimerList, building) && lossOfUpgrade(player, building) == Purse{};
}

// What was bought for the village stays in its storages if the player has left it meanwhile.
void goOn(Game& game, const Command& order, bool isLate) {
    using enum ENUM_SCENE_TYPE;
    const int purpose = order.boughtFor[0];
    const bool isForVillage = purpose >= TO_BUILD && purpose <= TO_REMOVE;
    // Purposes outside TO_BUILD to TO_REMOVE, such as TO_FOUND_CLAN, don't depend on the scene, so
    // they are given Village here and pass the test below.
    const auto shown = isForVillage ? game.Manager->currentSceneType() : Village;
    if (shown != Village && shown != Layouts)
        return devLog("what was bought for the village is kept: the player has left it");
    // An answer in time goes through attempt(), so whatever the order still lacks is offered next.
    if (!isLate) return attempt(game, order);
    if (needsNoWord(*game.MyPlayer, order)) order();  // what it still lacks isn't offered
}

void buyResource(Game& game, Offer offer, const Command& retry) {
    Player& player = *game.MyPlayer;
    const Cost price{GEM, priceOf(offer)};
    // Checked on confirmation, as gems may have been spent while the offer was open.
    if (held(player, GEM) < price.amount) return game.dialogs->showMBox(popupText::noResource, popupText::noGems);
    const auto [purpose, first, second, third] = retry.boughtFor;
    // Shared by the two callbacks below, which run after this function has returned. It starts as
    // false, and only the overdue callback sets it.
    const auto isLate = std::make_shared<bool>();
    player.requests.request(c2s_shop_resource{offer.kind, offer.amount, purpose, first, second, third})
        .spends(price)
        .overdue(game.life, [isLate] { *isLate = true; })
        .then(game.life, [&game, retry, isLate](const auto&) { goOn(game, retry, *isLate); });
}

// While the player was reading, the job may have ended, so that a builder is free already, or its price may have risen.
void offerToFinish(Game& game, const Command& retry) {
    Player& player = *game.MyPlayer;
    const ShortestJob job = getMinTimeUpdateBuild(player.buildModel.buildList);
    const BuildRecord* record = player.buildModel.find(job.serverId);
    // No job is running that could be finished, so the order is simply tried again.
    if (!record) return attempt(game, retry);
    const int price = countTimeNeedGem(job.seconds);
    const std::string text = fmt::format("确定以{}宝石完成{}的加速么?", price, buildingName(record->bId));
    // Keeps the id and not the record, which is looked up again on confirmation because the list
    // of buildings may have changed by then.
    const auto finish = [&game, retry, price, building = job.serverId] {
        const BuildRecord* record = game.MyPlayer->buildModel.find(building);
        // The price that was agreed to is the upper limit. After a yes to 12 gems, a price of 10
        // goes ahead, while 15 brings up a new offer, for the job that is shortest by then.
        if (record && finishPrice(*record) > price) return offerToFinish(game, retry);
        const Missing missing = completedBuild(*game.MyPlayer, building);
        // Unknown doesn't stop the order, since a job that has ended meanwhile has freed its
        // builder.
        if (missing && missing.what != Missing::Unknown) return remedy(game, missing, {});
        attempt(game, retry);
    };
    game.dialogs->showShoppingDialogue(
        {.title = "加速", .text = text, .price = price, .picture = getBuildingIcon(record->bId, record->lev)}, finish);
}

void offerBuilder(Game& game, const Command& retry, const std::function<void()>& givenUp) {
    // Id 0 means that there is no job to finish for gems. The player only gets a message, and
    // `givenUp` isn't called.
    if (!getMinTimeUpdateBuild(game.MyPlayer->buildModel.buildList).serverId)
        return game.dialogs->showMBox(popupText::hint, popupText::noBuilder);
    game.dialogs->showPopup(
        {popupText::noBuilder, popupText::finishShortestJob}, [&game, retry] { offerToFinish(game, retry); }, givenUp);
}

std::string levelReason(Missing missing) {
    const std::string building = buildingName(missing.kind);
    // An amount of 0 names no level, so the text just says that the building's level is too low.
    return missing.amount ? fmt::format("需要{}达到{}级", building, missing.amount) : building + "等级不足";
}

}  // namespace

Command researchOf(Player& player, int unit) {
    // The level is noted when the command is made. Ordered at level 3, a repeat that finds level 4
    // does nothing, where it would otherwise start the step to 5.
    const auto start = [&player, unit, level = getTechnologyLevelByType(player.labMgr, unit)] {
        if (getTechnologyLevelByType(player.labMgr, unit) != level) return Missing{};  // it has risen during a purchase
        return upgradeTech(player, unit);
    };
    const BuildRecord* laboratory = player.buildModel.firstOf(LABORATORY);
    // The order of the numbers matters: purpose, building, then unit, as needsNoWord() and the
    // purchase request take them apart. The building is 0 if there is no laboratory.
    return {start, {TO_RESEARCH, laboratory ? laboratory->serverId : 0, unit, ADD}};
}

void offerResource(Game& game, std::string title, Missing missing, const Command& retry) {
    const Player& player = *game.MyPlayer;
    // While an earlier purchase is unanswered no new one is offered.
    if (player.requests.mustWait(c2s_shop_resource{})) return game.tips->showTips(tipText::unanswered);
    // The capacities start with GOLD at index 0, so the kind must be one that the storages hold.
    // With a capacity of 5000 and 4200 held there is room for 800, and a lack of 1000 is explained
    // instead of offered.
    const int room = getAllRam(player.buildModel.buildList)[missing.kind - GOLD] - held(player, missing.kind);
    if (missing.amount > room)  // gems buy no more than the storages hold
        return game.dialogs->showMBox(popupText::noResource, reasonOf(missing) + "\n仓库容量不足，请先建造或升级仓库",
                                      getResourceIcon(missing.kind));
    const Offer offer{.title = std::move(title),
                      .text = fmt::format("确定购买{}{}吗?", missing.amount, getResNameByType(missing.kind)),
                      .kind = missing.kind,
                      .amount = missing.amount};
    game.dialogs->showShoppingDialogue(offer, [&game, offer, retry] { buyResource(game, offer, retry); });
}

void remedy(Game& game, Missing missing, Command retry, std::function<void()> givenUp) {
    switch (missing.what) {
        case Missing::Nothing: return;
        // The only case that uses `givenUp`. Only this one and the next keep the order for a
        // repeat; the others drop it.
        case Missing::Builder: return offerBuilder(game, retry, givenUp);
        case Missing::Resource: return offerResource(game, jq_popup_text(popupText::noResource), missing, retry);
        case Missing::Gems: return game.dialogs->showMBox(popupText::noResource, popupText::noGems);
        default: return game.tips->showTips(reasonOf(missing));
    }
}

void attempt(Game& game, const Command& command, const std::string& offerTitle) {
    const Missing missing = command();
    // Without a title of its own the resource goes through remedy(), which makes the same offer
    // under the standard title.
    if (missing.what == Missing::Resource && !offerTitle.empty())
        offerResource(game, offerTitle, missing, command);
    else
        remedy(game, missing, command);
}

std::string reasonOf(Missing missing) {
    switch (missing.what) {
        case Missing::Nothing: return "";
        case Missing::Builder: return jq_popup_text(popupText::noBuilder);
        case Missing::Resource: return fmt::format("{}不足", getResNameByType(missing.kind));
        case Missing::Gems: return jq_popup_text(popupText::noGems);
        case Missing::Item: return itemName(missing.kind) + "不足";
        case Missing::Place: return errorTest(ERROR_PLACE);
        case Missing::Level:
        case Missing::Building: return levelReason(missing);
        case Missing::Upgrade: return fmt::format("需要{}完成升级", buildingName(missing.kind));
        case Missing::Research: return errorTest(ERROR_LOCKED);
        case Missing::Count: return jq_popup_text(popupText::allBuilt);
        case Missing::TopLevel: return jq_tipsTest(tipText::topLevel);
        case Missing::Busy: return errorTest(ERROR_BUSY);
        case Missing::Unanswered: return jq_tipsTest(tipText::unanswered);
        // Leaves the switch for the general text below, which also serves values that have no
        // case.
        case Missing::Unknown: break;
    }
    return errorTest(ERROR_NOT_FOUND);
}
