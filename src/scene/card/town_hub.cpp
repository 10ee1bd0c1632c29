/*
 * Puts the town on screen from its layout, with the HUD and a tap action for each house button,
 * which opens a window, changes the scene or does nothing. After that, a tick on every frame does
 * the ongoing work: it keeps the arrow over the mission board in step with the untaken rewards.
 */
#include "scene/card/town_hub.h"

#include <string>

#include "common/constants_files.h"
#include "engine/figure/figure.h"
#include "engine/figure/figure_art.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "game.h"
#include "game_manager.h"
#include "guideline/guide_line.h"
#include "player/expedition/expeditions.h"
#include "player/reward/rewards.h"
#include "scene/scenes.h"
#include "ui/arena/pages.h"
#include "ui/common/depths.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/pages.h"
#include "ui/hero/pages.h"
#include "ui/hud/hud.h"
#include "ui/mission/pages.h"
#include "ui/shop/pages.h"

namespace {

constexpr const char* layout = "res/ui/newui/main_townview.json";

}  // namespace

LoginMainView::LoginMainView(Game& game)
    : game_(game), bgLayer(makeLayer()), uiPanel(game.host.ui.load(layout)), bind_(game.host.ui, *uiPanel, layout) {
    bgLayer->add(uiPanel, depths::map);
    hud_init(game).attachInTown(*bgLayer);
    wireHouses();
    light("BTN7_Highland", "cj_csm3");
    light("BTN8_Adventure", "cj_csm1");
    uiPanel->eachFrame([this](double) { mainTick(); }, "tick");
}

// The windows of the town don't follow the player into the village.
LoginMainView::~LoginMainView() {
    // The panel is shared and may outlive this view, while its tick captures the view, so the tick
    // has to end here.
    uiPanel->stop("tick");
    game_.g_UIMgr->closeAll();
}

void LoginMainView::wireHouses() {
    WindowRegistry& windows = *game_.g_UIMgr;
    // The page is captured by value because the parameter is gone by the time of a tap; the
    // registry is only referred to and must outlive the buttons.
    const auto opens = [&windows](Opening page) { return [&windows, page] { windows.openPage(page); }; };
    struct House {
        const char *button, *keyNode;
        std::function<void()> action;
    };
    for (const House& house : std::initializer_list<House>{
             {"BTN1_HeroHall", "HeroUI", [] {}},
             {"BTN2_Smithy", "EquipUI", opens(equip_ui.with(pageWearEquip))},
             {"BTN3_Altar", "DarkTavern", opens(active_main_ui)},
             {"BTN4_Abattoir", nullptr, opens(main_attack_ui)},
             {"BTN5_Annunciate", "Annunciate", opens(achieve_ui)},
             {"BTN6_Palace", "BlackMarket", opens(shop_front_ui)},
             {"BTN7_Highland", "HighLand", [this] { game_.Manager->runScene(village_scene); }},
             {"BTN8_Adventure", "EnterFB", [this] { enterFB(); }},
         }) {
        Widget& button = bind_(house.button);
        button.onTap = house.action;
        // A house without a key node, such as BTN4_Abattoir, isn't made known to the guide line.
        if (house.keyNode) game_.g_GuideLine->setKeyNode(house.keyNode, targetOf(button));
    }
}

// A ring of light at the foot of a house that leads out of town.
void LoginMainView::light(const char* house, const char* effect) {
    Widget& button = bind_(house);
    Figure& ring = button.add(game_.host.figures.makeFrom(std::string(jq_scene_tx_path) + effect), -1);
    // On a button of 200 by 160 the ring is centred at (100, 40).
    ring.setPosition({button.size().width / 2, button.size().height / 4});
    ring.setScale(2);
    ring.play("run");
}

void LoginMainView::enterFB() {
    RequireDungeonInfo(*game_.MyPlayer);
    game_.g_UIMgr->openPage(dungeon_ui);
}

// A non-null arrow_ means that the arrow is up. Work is done only when that disagrees with the
// rewards, so the arrow isn't rebuilt, nor its movement restarted, on every frame.
void LoginMainView::mainTick() {
    const bool rewardWaits = getUntakeAwardNum(*game_.MyPlayer) > 0;
    if (rewardWaits == (arrow_ != nullptr)) return;
    if (!rewardWaits) {
        std::exchange(arrow_, {})->removeFromParent();
        return;
    }
    Widget& board = bind_("BTN5_Annunciate");
    arrow_ = std::make_shared<Sprite>(game_.host.pictures.get("res/ui/newui/Arrow.png"));
    arrow_->setScale(0.6f);
    // The arrow hangs on the board's parent, so it shares the coordinates of board.position(). It
    // sinks 50 and rises 50 again, so that the endless repeat doesn't drift.
    arrow_->setPosition(board.position() + Vec2{0, 150});
    arrow_->run(repeatForever(sequence({moveBy(0.5f, {0, -50}), moveBy(0.5f, {0, 50})}).eased(Ease::SineInOut)));
    board.parent()->addChild(arrow_, 50);
}
