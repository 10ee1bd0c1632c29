#include "guideline/optional_lists.h"

#include <fmt/format.h>

#include "game.h"
#include "game_manager.h"
#include "guideline/guide_line.h"
#include "guideline/guide_steps.h"
#include "guideline/optional_triggers.h"
#include "player/building/building_rules.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "scene/village/build_main_view.h"
#include "ui/army/pages.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/pages.h"
#include "ui/hero/pages.h"

using namespace guide;

namespace {

constexpr int barracksGoods = 22, secondChapter = 201;
constexpr const char* firstTechnology = "QoRTechItem_item_btn_trainarmy";

void advance(Game& game) { game.g_GuideLine->UpdateGuideStep(); }

void finish(Game& game) {
    advance(game);
    game.g_GuideLine->FinishStep();
}

BuildView* viewOf(Game& game, const BuildRecord& record) {
    auto* village = game.Manager->sceneAs<BuildMainView>();
    return village ? village->map().find(record.serverId) : nullptr;
}

GuideActionDesc raiseArrow(int type) {
    return freeUntil(inScene(ST_MAIN)).then([type](Game& game) {
        for (const auto& [id, record] : game.MyPlayer->buildModel.buildList)
            if (BuildView* view = viewOf(game, record); view && record.bId == type && !record.isUpgrading()) {
                game.g_UIMgr->village()->lookAt(id);
                return view->showGuidePanel();
            }
    });
}

GuideActionDesc lowerArrow(int type) {
    return freeUntil(inScene(ST_MAIN)).then([type](Game& game) {
        for (const auto& [id, record] : game.MyPlayer->buildModel.buildList)
            if (BuildView* view = viewOf(game, record); view && record.bId == type) view->hideGuidePanel();
    });
}

StepList announce(int buildingType, std::vector<int> lines) {
    return {{raiseArrow(buildingType), getTalkAction(std::move(lines)),
             closeWindow(expedition_strafe_ret_ui, keyNode("SweepTakeAward")), closeExpeditionMap(), justDo(finish)}};
}

// Leads into a building's window, unless the player is there already.
GuideActions enter(int type, BuildAction action, const GuideTest& isInside) {
    return {lowerArrow(type), selectBuilding(type).unless(isInside),
            tapAction(action).unless(isInside).until(isInside).settled(0.2)};
}

GuideActionDesc closeLaboratory() { return closeWindow(lab_ui, widget("Button_close")); }

bool isTechnologyActive(Game& game) { return getTechnologyLevelByType(game.MyPlayer->labMgr, guideTechnology) > 0; }

std::optional<Target> slotOfGuidePiece(Game& game) {
    const p_equip* piece = guidePiece(game);
    if (!piece) return std::nullopt;
    const HeroDataMgr& heroes = game.MyPlayer->heroes;
    const auto row = std::distance(heroes.begin(), heroes.find(piece->hero_id)) + 1;
    return widget(fmt::format("ScrollView_HeroList[{}]/Panel_Equip{}", row, static_cast<int>(WEAPON)))(game);
}

StepList improveWeapon(const char* tab, const char* button) {
    return {enter(SMITHY, BuildAction::Smithy, shows(ui_Equip)) +
            GuideActions{tap(keyNode(tab)), tap(slotOfGuidePiece), tap(keyNode(button)).then(finish)}};
}

}  // namespace

StepList GL_101_0() { return announce(LABORATORY, {26, 27}); }

StepList GL_101_1() {
    const GuideActions activate{
        tap(keyNode(firstTechnology)).unless(isTechnologyActive).until(isTechnologyActive).saying("正在激活新兵种……"),
        justDo(advance), closeLaboratory()};
    return {enter(LABORATORY, BuildAction::Research, shows(lab_ui)) + activate};
}

StepList GL_101_2() {
    const GuideActions build{chooseGoods("BuyTrainingCamp"), confirmPlace().then(finish), awaitBuilt(),
                             getTalkAction({29})};
    return {GuideActions{getTalkAction({28})} + openShelf(SHOP_ARMY) + build, obstacleToBuying(barracksGoods),
            [](Game& game) {
                const auto [count, most] = getBuildCountAndMax(game.MyPlayer->buildModel, BARRACK);
                return count >= most;
            }};
}

StepList GL_102_0() { return announce(LABORATORY, {30, 31}); }

StepList GL_102_1() {
    const auto isInside = [](Game& game) { return shows(lab_ui)(game) || shows(army_info_ui)(game); };
    const GuideActions research{
        tap(keyNode(firstTechnology)).unless(shows(army_info_ui)).until(shows(army_info_ui)).settled(0.2),
        tap(keyNode("armyinfo_json_Button_upgrade")).until(shows(lab_ui)).then(finish), closeLaboratory()};
    return {enter(LABORATORY, BuildAction::Research, isInside) + research};
}

StepList GL_103_0() { return announce(HERO_HALL, {32, 33}); }

StepList GL_103_1() {
    const GuideActions evolve{tap(firstRowOf("ListView_HeroList")),
                              tap(keyNode("hero_develop_json_Button_Evolution")).settled(1),
                              tap(keyNode("hero_develop_json_Button_Control1")).pressed(finish)};
    return {enter(HERO_HALL, BuildAction::DevelopHero, shows(ui_HeroDevelop)) + evolve};
}

StepList GL_104_0() { return announce(SMITHY, {37, 38}); }

StepList GL_104_1() { return improveWeapon("hero_armup_json_CheckBox_45", "EvolveEquip"); }

StepList GL_105_0() { return announce(SMITHY, {35, 36}); }

StepList GL_105_1() { return improveWeapon("hero_armup_json_CheckBox_44", "UpgradeEquip"); }

StepList GL_106_0() { return {{freeUntil(inScene(ST_MAIN)), getTalkAction({30}).then(finish)}}; }

StepList GL_106_1() { return {openExpeditionMap() + GuideActions{pointAtExpedition(secondChapter).doing(advance)}}; }

StepList GL_106_2() { return {{getTalkAction({30}).then(finish)}}; }
