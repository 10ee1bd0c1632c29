/*
 * Fills cells with an item or a hero and lets them arrive with a movement. Filling first removes
 * the old glow, then sets pictures, tap and count, so one cell can be filled repeatedly. Both
 * arrivals lift the cell to double size with its touches paused and end in flightTo, which brings
 * it to its target, gives the touches back and then calls the caller's function. Glow and rays are
 * children of the cell and are found again by name.
 */
#include "item/award_cell.h"

#include <fmt/format.h>

#include "common/constants_files.h"
#include "config/design_config.h"
#include "engine/figure/figure.h"
#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/widget/image_view.h"
#include "game.h"
#include "hero/equipment.h"
#include "hero/hero_config.h"
#include "hero/items.h"
#include "item/item_tip.h"
#include "ui/common/pieces/inner.h"

namespace {

constexpr std::string_view iconName = "Image_icon", groundName = "Image_color", frameName = "Image_fm";
constexpr std::string_view glowName = "glow", raysName = "rays", arriving = "arrive";
constexpr float glowSize = 104;  // of the cell that the glows are drawn for
constexpr float flightSeconds = 0.1f, celebrationSeconds = 2;

Vec2 middleOf(const Node& cell) { return {cell.size().width / 2, cell.size().height / 2}; }

void removeEffect(Node& cell, std::string_view name) {
    if (Node* effect = cell.find(name)) effect->removeFromParent();
}

void showCount(Widget& cell, int count) {
    cell.setVisible(true);
    // An empty text clears the number that an earlier filling may have left.
    inner::setText(cell, "Label_num", count > 1 ? std::to_string(count) : "");
}

void showItemCard(Game& game, Widget& cell, int item) {
    setItemIconColorFM(item, inner::named<ImageView>(cell, iconName), inner::named<ImageView>(cell, groundName),
                       inner::named<ImageView>(cell, frameName));
    // Cleared first, so that an empty slot doesn't keep the tip of the item shown before.
    cell.onTap = nullptr;
    if (item != 0) cell.onTap = [&game, item] { showItemTip(game, item); };
}

// A null hero gives the default picture and neither ground nor frame. The tap is cleared, because
// the cell may have held an item with a tip.
void showHeroCard(Widget& cell, const HeroRow* hero) {
    inner::setPicture(cell, iconName, hero ? hero->icon : DEFAULT_BG_IMAGE);
    inner::setPicture(cell, groundName, hero ? GetHeroColorImage(hero->color) : "");
    inner::setPicture(cell, frameName, hero ? GetHeroFrameImage(hero->color) : "");
    for (const auto name : {iconName, groundName, frameName}) inner::show(cell, name, true);
    cell.onTap = nullptr;
}

void addGlow(Game& game, Widget& cell, int color) {
    // The colour is used directly as an index, so it must lie within the table. An empty entry
    // means that this rarity has no glow.
    const std::string_view figure = g_DesignConfig.item_effect_color[color];
    if (figure.empty()) return;
    Figure& glow = cell.add(game.host.figures.makeFrom(fmt::format("{0}{1}/{1}", jq_scene_fb_tx_path, figure)), 1);
    glow.name = glowName;
    glow.setPosition(middleOf(cell));
    // The figure is drawn for a cell 104 wide, so one of 96 scales it to about 0.92.
    glow.setScale(cell.size().width / glowSize);
    glow.play("antx", true);
}

// The cell takes no taps until it has landed: a pressed button would keep the size that it has on its way.
void lift(Widget& cell, Vec2 place) {
    // Rays from an arrival that was cut short would otherwise stay on the cell.
    removeEffect(cell, raysName);
    cell.setPosition(place);
    cell.setScale(2);
    cell.pauseTouches(true);
}

Action flightTo(Widget& cell, Vec2 target, std::function<void()> landed) {
    // Moving and shrinking from double to normal size run together and share one easing.
    const Action flight = together({moveTo(flightSeconds, target), scaleTo(flightSeconds, 1.0f)}).eased(Ease::BounceIn);
    // Touches come back before the caller's function runs, so that function may pause them again.
    const Action land = call([&cell, landed = std::move(landed)] {
        cell.pauseTouches(false);
        if (landed) landed();
    });
    return sequence({flight, land});
}

}  // namespace

std::shared_ptr<Widget> makeAwardCell(Ui& ui) { return ui.load("res/ui/newui/award_item.json"); }

void setItemInfo(Game& game, Widget& cell, int item, int count) {
    removeEffect(cell, glowName);
    showItemCard(game, cell, item);
    showCount(cell, count);
}

void setInfo(Game& game, Widget& cell, const Award& award, std::optional<AWARD_ITEM_COLOR_LEVEL> glowsFrom) {
    removeEffect(cell, glowName);
    if (award.isHero)
        showHeroCard(cell, g_CSVHashConfig.hero.find(award.id));
    else
        showItemCard(game, cell, award.id);
    showCount(cell, award.count);
    // Without glowsFrom there is no glow at all; otherwise the award's colour must reach that
    // level.
    if (const int color = colorOfAward(award.id, award.isHero); glowsFrom && color >= static_cast<int>(*glowsFrom))
        addGlow(game, cell, color);
}

void showAsSeal(Widget& cell, Vec2 target, std::function<void()> landed) {
    // Starts 100 off the target on both axes: a target of (200, 50) starts at (300, 150).
    lift(cell, target + Vec2{100, 100});
    cell.run(flightTo(cell, target, std::move(landed)), arriving);
}

void showAsChest(Game& game, Widget& cell, Vec2 start, Vec2 target, std::function<void()> landed) {
    lift(cell, start);
    // The rays are added at depth -1 and the glow at 1, which puts them on different sides of the
    // cell's own level.
    Figure& rays = cell.add(game.host.figures.makeFrom("res/effect/lottery/ts_wuping/ts_wuping"), -1);
    rays.name = raysName;
    rays.setPosition(middleOf(cell));
    rays.setScale(0.7f);
    rays.play("gongxinihuode", true);
    const Action calmDown = call([&cell] { removeEffect(cell, raysName); });
    // The rays go after 2 seconds, before the flight of 0.1, so the cell lands about 2.1 seconds
    // after the start.
    cell.run(sequence({delay(celebrationSeconds), calmDown, flightTo(cell, target, std::move(landed))}), arriving);
}
