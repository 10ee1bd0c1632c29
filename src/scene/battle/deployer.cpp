/*
 * Turns taps on the army bar and fingers on the map into orders for the battle. The constructor
 * hooks itself into the bar and the map's touches, and the scene calls step each frame to time a
 * held press and refresh the bar. Whatever the source, an order ends in give, which adds it to the
 * battle and passes the verdict to explain. The choice, the held place and the press clock are the
 * state that these paths share.
 */
#include "scene/battle/deployer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "battle/ground.h"
#include "battle/unit/soldier_base.h"
#include "common/constants_battle.h"
#include "common/text_ids.h"
#include "game.h"
#include "scene/battle/fight_view.h"
#include "ui/common/dialogs.h"
#include "ui/common/tips.h"

namespace {

constexpr Color refused{255, 70, 50};

Offset toOffset(Vec2 point) { return {point.x, point.y}; }

}  // namespace

Deployer::Deployer(Game& game, Battle& battle, FightView& view, ArmyBar& bar)
    : game_(game), battle_(battle), view_(view), bar_(bar) {
    // The first army that can be sent is chosen in advance. If that is the clan troops, nothing is
    // chosen, and a tap on the map does nothing until the player picks.
    const auto first = std::ranges::find_if(bar.tags(), [this](ArmyTag tag) { return canSend(tag); });
    if (first != bar.tags().end() && *first != clanTroopsTag) chooseSoldier = *first;
    bar.tapped = [this](ArmyTag tag) { soldListListener(tag); };

    Node& layer = view.map().buildLayer();
    MapTouch& fingers = view.map().fingers;
    fingers.tapped = [this, &layer](Vec2 place) { clickMapWithNothing(layer.toOwn(place)); };
    fingers.dragged = [this, &layer](Vec2 place) { heldAt_ = layer.toOwn(place); };
    // Lifting the finger after a held press counts as one more tap at the last place, unless the
    // troop ran out. Then the flag is cleared for the next press instead.
    fingers.released = [this] {
        const std::optional<Vec2> last = std::exchange(heldAt_, std::nullopt);
        if (last && !std::exchange(hasRunOut_, false)) clickMapWithNothing(*last);
    };
}

CellState Deployer::stateOf(ArmyTag tag) const {
    const Deployment& army = battle_.army();
    if (tag == clanTroopsTag) return {.left = army.hasClanTroops()};
    if (isSpellTag(tag)) return {.left = numOf(army.spellsLeft(), static_cast<int>(tag))};
    if (!isHeroTag(tag)) return {.left = numOf(army.troopsLeft(), static_cast<int>(tag))};

    const std::int64_t id = heroOfTag(tag);
    if (!army.sentHeroes().contains(id)) return {.left = 1, .noRoom = battle_.hallsAreFull()};
    const SoldierBase* hero = battle_.heroOnField(id);
    // A hero that was sent but isn't found on the field counts as having full life. Rounding up
    // keeps a living hero from showing zero: a share of 0.003 gives 1 percent.
    const double life = hero ? hero->curLife / hero->allLife : 1;
    return {.onField = life > 0,
            .skillIsReady = battle_.skillIsReady(id),
            .lifePercent = static_cast<int>(std::ceil(100 * life))};
}

bool Deployer::canSend(ArmyTag tag) const {
    const CellState state = stateOf(tag);
    return state.left > 0 && !state.noRoom;
}

void Deployer::step(double seconds) {
    followPress(seconds);
    for (const ArmyTag tag : bar_.tags()) {
        const CellState state = stateOf(tag);
        bar_.show(tag, state, tag == chooseSoldier && state.mayChoose());
    }
}

// A hero's skill leaves the choice as it is: the player goes on sending what he was sending.
void Deployer::soldListListener(ArmyTag tag) {
    const CellState state = stateOf(tag);
    if (state.skillIsReady)
        give(PlayHeroSkill{heroOfTag(tag)});
    else if (state.left > 0)
        chooseSoldier = tag;
}

// A point beside the grid means the nearest cell on it.
Deed Deployer::orderAt(Vec2 layerPoint) const {
    // Spells keep the exact point, while troops, heroes and clan troops are put on a cell.
    const MapPoint cell = pathCellAt(toOffset(layerPoint));
    const auto type = static_cast<int>(chooseSoldier);
    if (isHeroTag(chooseSoldier)) return PlaceHero{.hero = heroOfTag(chooseSoldier), .cell = cell};
    if (isSpellTag(chooseSoldier)) return CastSpell{.type = type, .point = toOffset(layerPoint)};
    if (chooseSoldier == clanTroopsTag) return PlaceClanTroops{cell};
    return PlaceTroop{.type = type, .cell = cell};
}

void Deployer::clickMapWithNothing(Vec2 layerPoint) {
    if (chooseSoldier == 0) return;
    if (!mayAct()) return game_.tips->showTips(tipText::unanswered);
    const Deed order = orderAt(layerPoint);
    const Forbidden forbidden = battle_.check(order);
    // Too few gems also leads to the offer: the refusal then comes from give, after the player has
    // agreed to pay.
    const bool costsGems = isHeroTag(chooseSoldier) && battle_.army().nextHeroPrice() > 0;
    if (costsGems && (forbidden == Forbidden::No || forbidden == Forbidden::TooFewGems)) return offerExtraHero(order);
    give(order);

    // A tap just inside the border is taken, with a warning.
    const bool isOnBorder = battle_.army().dropZone().isBorder(villageCellAt(toOffset(layerPoint)));
    if (forbidden == Forbidden::No && isOnBorder && !isSpellTag(chooseSoldier))
        game_.tips->showTips(tipText::dropAtTheEdge);
}

void Deployer::give(const Deed& order) {
    // This asks again whether the player may act, since the answer to a dialog can come when the
    // scene has begun to wait. The order is then dropped without a word.
    if (mayAct()) explain(battle_.add({order}));
}

void Deployer::offerExtraHero(const Deed& order) {
    const Offer offer{.title = "增派英雄",
                      .text = fmt::format("超额增派英雄出战需要消耗{}宝石", extraHeroPrice),
                      .price = extraHeroPrice,
                      .picture = "hero"};
    game_.dialogs->showShoppingDialogue(offer, whileAlive(life_, [this, order] { give(order); }));
}

void Deployer::explain(Forbidden reason) {
    switch (reason) {
        case Forbidden::NoneLeft:
        case Forbidden::HeroIsOut: return bar_.uiTX(chooseSoldier);
        case Forbidden::Place: view_.showBaseMap(refused); return game_.tips->showTips(tipText::dropAtTheEdge);
        case Forbidden::TooManyHeroes:
            return game_.tips->showTips(fmt::format("一次至多只能有{}名英雄处于战斗中!", battle_.setup().heroes.halls));
        case Forbidden::TooFewGems: return game_.dialogs->showMBox(popupText::noResource, popupText::noGems);
        default: return;
    }
}

// A finger that rests on the map begins to drop troops, and may then be moved along.
void Deployer::followPress(double seconds) {
    MapTouch& fingers = view_.map().fingers;
    const bool counts = heldAt_ || (fingers.rests() && isTroopTag(chooseSoldier));
    touchTime_ = counts ? touchTime_ + seconds : 0;
    if (!heldAt_ && touchTime_ > jq_press_time) {
        fingers.takeHold();
        // The clock starts at a full tick, so the first troop of a held press needn't wait for
        // another one.
        touchTime_ = jq_press_push_tick;
    }
    // A long frame makes up for the ticks it covers: after 2.5 ticks two troops are tried, and
    // half a tick stays on the clock.
    for (; heldAt_ && touchTime_ >= jq_press_push_tick; touchTime_ -= jq_press_push_tick) pressDonw();
}

void Deployer::pressDonw() {
    if (hasRunOut_ || !isTroopTag(chooseSoldier)) return;
    // Once set, the flag silences the rest of the press, so the bar is told once and not at each
    // tick.
    hasRunOut_ = stateOf(chooseSoldier).left == 0;
    if (hasRunOut_) return bar_.uiTX(chooseSoldier);
    // Cells that take no held press are passed over silently, or a finger drawn across them would
    // raise a tip at each tick.
    if (battle_.army().dropZone().takesHeld(villageCellAt(toOffset(*heldAt_)))) give(orderAt(*heldAt_));
}
