/*
 * Draws the soldiers of a card playback and the effects of their deeds. show() compares the
 * playback with seen_, creates the figures that are missing, removes those of a replaced
 * formation, and places the rest between two steps. follow() turns events into sounds, shots,
 * numbers and flashes, which remove themselves or run apart from the figures. It looks up figures
 * by serial in seen_, so show() must have met a soldier before an event about him is followed.
 */
#include "scene/card/card_figures.h"

#include "common/constants_card.h"
#include "common/constants_files.h"
#include "common/constants_map.h"
#include "common/facing.h"
#include "config/tables.h"
#include "core/log.h"
#include "engine/figure/figure.h"
#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "engine/widget/label.h"
#include "magic/effect.h"
#include "scene/map/map_view.h"
#include "sound/sound_manager.h"

namespace {

constexpr int shadeDepth = 11, effectDepth = 5000, numberDepth = 8000;
constexpr int warCry = 5001, medicine = 5005, frost = 5007, thunder = 5008, lightning = 5009, heavyBlow = 5011;
constexpr Vec2 shotHeight{0, 20};

// A hero looks the same at every level; his row stands under the first.
const CardFigureRow* figureRowOf(int cardId) {
    // Monsters are looked up first, then the exact hero card, then the same hero at level 1. The
    // result is null if all three fail, which initSoldier has to bear.
    if (const CardFigureRow* monster = g_CSVHashConfig.monsteraction.find(cardId)) return monster;
    if (const CardFigureRow* hero = g_CSVHashConfig.heroaction.find(cardId)) return hero;
    return g_CSVHashConfig.heroaction.find(cardIdOf(heroTypeOfCard(cardId), 1));
}

std::string movementOf(const CardSoldierBase& soldier) {
    // The names stand in the order of the movement enum, and the facing is appended: the first
    // movement with facing 4 gives "gua4".
    constexpr const char* names[] = {"gua", "run", "act"};
    return names[static_cast<int>(soldier.movement)] + std::to_string(soldier.facing);
}

}  // namespace

CardFigures::CardFigures(MapArt& art, Node& layer, QORSoundManager& sounds, const CardPlayback& playback)
    : art_(art), layer_(layer), sounds_(sounds), playback_(playback) {}

CardFigures::Seen CardFigures::initSoldier(const CardSoldierBase& soldier) {
    const CardFigureRow* row = figureRowOf(soldier.sId);
    if (!row) devLog("Card {} has no figure", soldier.sId);
    const float scale = row ? static_cast<float>(row->model_scale) : 1;
    Seen seen{.spriteArm = row ? art_.figures.makeFrom(jq_solder_animation_path + row->ExportJson)
                               : art_.figures.make("unknown_card", {24, 40}),
              .soldierShade = std::make_shared<Node>(),
              .srcName = row ? row->ExportJson : ""};
    seen.spriteArm->setScale(scale);
    seen.soldierShade->setScale(scale);
    seen.soldierShade->make<Sprite>(art_.pictures.get("res/soldier/jsyy1.png"))
        .setScale(static_cast<float>(SoldierShadeScale));
    const bool isOwn = soldier.camp == ownCamp;
    seen.soldierShade->make<Sprite>(art_.pictures.get(isOwn ? "side_ring_own.png" : "side_ring_foe.png", {64, 32}))
        .setScale(0.5f);
    layer_.addChild(seen.spriteArm);
    // Shades keep one fixed low depth, while the figures are sorted anew in each frame.
    layer_.addChild(seen.soldierShade, shadeDepth);
    if (isOwn) {
        own_.push_back(soldier.serial);
        sounds_.PlayEffect_Game(EnumSoundArmyState::bron, heroTypeOfCard(soldier.sId));
    }
    return seen;
}

void CardFigures::show(float betweenSteps) {
    // One serial is enough as a test, because a new formation replaces all of the own soldiers at
    // once. own_ is emptied by the exchange, and initSoldier fills it with the new serials further
    // down.
    if (!own_.empty() && !playback_.figure(own_.front()))
        for (const int serial : std::exchange(own_, {})) {
            // The layer holds the nodes as well, so erasing the entry alone would leave them on
            // the screen.
            seen_.at(serial).spriteArm->removeFromParent();
            seen_.at(serial).soldierShade->removeFromParent();
            seen_.erase(serial);
        }
    for (const CardSoldierBase& hero : playback_.own()) show(hero, betweenSteps);
    for (const CardPlayback::Team& wave : playback_.waves())
        for (const CardSoldierBase& monster : wave) show(monster, betweenSteps);
}

void CardFigures::show(const CardSoldierBase& soldier, float betweenSteps) {
    if (!seen_.contains(soldier.serial)) seen_.emplace(soldier.serial, initSoldier(soldier));
    Seen& seen = seen_.at(soldier.serial);
    // From x = 100 to x = 110 with betweenSteps 0.4, the figure is drawn at 104.
    const Vec2 place = soldier.lastPosition + (soldier.position - soldier.lastPosition) * betweenSteps;
    for (Node* part : {static_cast<Node*>(seen.spriteArm.get()), seen.soldierShade.get()}) {
        part->setPosition(place);
        part->setVisible(soldier.isShown);
    }
    seen.spriteArm->setDepth(depthAt(place.y));
    const std::string movement = movementOf(soldier);
    // A soldier who strikes twice in the same direction keeps the same movement name. The changed
    // count of actions is what starts the movement again; without it the second blow wouldn't be
    // seen. Otherwise a movement that is already playing is left alone.
    const bool actsAnew = std::exchange(seen.actions, soldier.actions) != soldier.actions;
    if (actsAnew || movement != seen.spriteArm->movement()) seen.spriteArm->play(movement);
}

// Half the height of the figure as drawn, above its foot: a picture 80 high at scale 0.5 gives 20.
// The soldier must already be in seen_, or at() throws.
Vec2 CardFigures::chestOf(const CardSoldierBase& soldier) const {
    const Figure& figure = *seen_.at(soldier.serial).spriteArm;
    return soldier.position + Vec2{0, figure.size().height * figure.scale().y / 2};
}

void CardFigures::follow(const CardEvent& event) {
    // The pointers are used unchecked, so an event must be followed while the playback still holds
    // its figure.
    if (const auto* struck = std::get_if<CardStruck>(&event)) strike(*playback_.figure(struck->figure), *struck);
    if (const auto* hit = std::get_if<CardHit>(&event)) showHit(*playback_.figure(hit->figure), *hit);
    if (const auto* fell = std::get_if<CardFell>(&event)) playCommonDeadAni(*playback_.figure(fell->figure));
}

void CardFigures::strike(const CardSoldierBase& soldier, const CardStruck& struck) {
    sounds_.PlayEffect_Game(EnumSoundArmyState::attack, heroTypeOfCard(soldier.sId));
    if (struck.shoots)
        for (const Vec2 target : struck.targets) getWeapon(soldier, target);
    getTXSprite(soldier, struck);
}

// Start and goal are raised by the same height, so the shot flies parallel to the line between the
// two feet. It takes flightSeconds over any distance, so farther targets are reached by faster
// shots.
void CardFigures::getWeapon(const CardSoldierBase& soldier, Vec2 target) {
    const auto shot = addEffect(art_, std::string(jq_solder_weapon_path) + "rw_rwzd_a_0",
                                {.parent = layer_,
                                 .at = soldier.position + shotHeight,
                                 .depth = effectDepth,
                                 .movement = jq_fb_hero_weapon(seen_.at(soldier.serial).srcName)});
    // The sprite turns the opposite way to pointToAngle: an angle of 90 becomes a rotation of 270.
    shot->setRotation(static_cast<float>(360 - pointToAngle(soldier.position, target)));
    shot->run(sequence({moveTo(CardSoldierBase::flightSeconds, target + shotHeight), removeSelf()}));
}

void CardFigures::flash(const char* effect, Vec2 at, float scale) {
    playEffect(art_, effect, {.parent = layer_, .at = at, .depth = effectDepth, .scale = scale});
}

void CardFigures::getTXSprite(const CardSoldierBase& soldier, const CardStruck& struck) {
    const Vec2 otherSide = playback_.getTX_pos(soldier.camp);
    const Vec2 ownSide = playback_.getTX_pos(soldier.camp == ownCamp ? opposingCamp : ownCamp);
    // Thunder and lightning flash once on each target, the others once at a single place. A skill
    // without a case shows nothing here.
    switch (struck.skillId) {
        case warCry: return flash("res/soldier/attack_end/eh_ymw_a_2", otherSide, 1);
        case medicine: return flash("res/soldier/attack_end/eh_jrw_b_0", soldier.position, 1);
        case frost: return flash("res/soldier/attack_end/eh_fsw_a_2", ownSide, 1);
        case heavyBlow: return flash("res/soldier/attack_end/ea_pk_a_2", otherSide, 1);
        case thunder:
        case lightning:
            for (const Vec2 target : struck.targets) flash("res/magic/es_sd_a_1", target, 0.5f);
            return;
        default: return;
    }
}

// The number is written as large as it is seen, and shrunk by the zoom of the map, so that it stays sharp.
void CardFigures::showHit(const CardSoldierBase& soldier, const CardHit& hit) {
    constexpr float zoom = jq_battle_view_scale;
    constexpr Color healed{0, 255, 0}, wounded{255, 0, 0}, missed{};
    // Only an attack can miss: a healing of 0 is written as a green "0".
    const bool misses = !hit.heals && hit.amount == 0;
    Label& number = layer_.add(std::make_shared<Label>(art_.ui, "card_number"), numberDepth);
    number.setText(misses ? "Miss" : std::to_string(hit.amount));
    number.setTextColor(hit.heals ? healed : misses ? missed : wounded);
    // At a map zoom of 2 the label gets the scale 0.5 and is seen at its written size.
    number.setScale(1 / zoom);
    number.setPosition(chestOf(soldier) + Vec2{0, 16});
    // The number rises for numberSeconds, fades for another 0.1 seconds and then takes itself out
    // of the layer.
    number.run(
        sequence({moveBy(CardSoldierBase::numberSeconds, {0, 26}).eased(Ease::Out), fadeOut(0.1f), removeSelf()}));
    if (!hit.heals && !misses) flash("res/soldier/attack_end/gwbd3", chestOf(soldier), 1);
}

void CardFigures::playCommonDeadAni(const CardSoldierBase& soldier) {
    sounds_.PlayEffect_Game(EnumSoundArmyState::dead, heroTypeOfCard(soldier.sId));
    // The flash hangs on the layer and not on the figure, so it plays on when show() hides the
    // fallen soldier.
    flash("res/soldier/attack_end/ea_gh_a_0", soldier.position, jq_soldier_dead_scale);
}
