/*
 * Shows each shot in flight as a figure. After steps of the fight, follow lists the shots, gives a
 * new one its look and figure, and puts the figures of shots no longer listed among the spares.
 * For each picture, draw then places the figures between the last step and the present one. A look
 * is chosen once, when its shot is first seen, and kept until the shot is gone.
 */
#include "magic/shot_views.h"

#include <algorithm>
#include <cmath>

#include "battle/battle_field.h"
#include "battle/building/build_class.h"
#include "battle/building/mode_towers.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"
#include "common/facing.h"
#include "common/level_row.h"
#include "engine/figure/figure.h"
#include "magic/effect.h"
#include "magic/fight_effects.h"
#include "soldier/fighting_unit.h"

namespace {

using Look = ShotViews::Look;

constexpr std::string_view ofBuildings = "res/build/scene_animation/jz_zdtx_a_0";
constexpr std::string_view ofPeople = "res/soldier/weapon/rw_rwzd_a_0";
constexpr float buildingHeight = 28;  // how high a unit's shot hits a building
constexpr float hiddenTowerTip = 108;

// A unit takes its weapon from its row in the table. Heroes, and units without a row, take a
// hero's: an id of 79 gives the first picture of a kind, 80 the second.
std::string_view weaponOf(const SoldierBase& unit) {
    constexpr int topColor = 80;
    if (const auto* row = g_CSVHashConfig.soldierAction.find(levelRow(unit.sId, unit.lev)); row && !unit.isHero)
        return row->Weapon;
    if (heroKindOf(unit.sId) == HeroKind::FrostShot) return unit.sId >= topColor ? "fsw2" : "fsw1";
    return unit.sId >= topColor ? "gjw2" : "gjw1";
}

Look lookOf(const SoldierBase& shooter, const SoldierBase* target) {
    Look look{.file = ofPeople,
              .movement = weaponOf(shooter),
              .liftFrom = bodyHeight(shooter.sId) + 4,
              .liftTo = target ? bodyHeight(target->sId) : buildingHeight};
    const HeroKind hero = heroKindOf(shooter.sId);
    // The movement is replaced along with the file, because a weapon's movement belongs to the
    // file of weapons.
    if (shooter.sId == DRAGON || hero == HeroKind::Storm) {
        look.file = looks::missile.file;
        look.movement = looks::missile.movement;
        look.scale = looks::missile.scale;
    }
    if (shooter.sId == ARCHER || shooter.sId == HUNTER_CUB || hero == HeroKind::Multishot) look.arc = 30;
    if (shooter.sId == MAGE) look.swell = 0.4f;
    return look;
}

// The farther a shell flies, the higher it rises.
float lobOf(const Build_Class& mortar, const ShotInFlight& shot) {
    const auto [least, greatest] = mortar.buildData.Range;
    const double cells = distance(mortar.getPosition(), shot.to) / buildRangeRate;
    // With a range of 4 to 11 cells, a target 7.5 cells away gives 0.5 and so an arc of 90,
    // between 60 and 120. A range without width gives 0 instead of a division by zero.
    const double share = greatest > least ? std::clamp((cells - least) / (greatest - least), 0.0, 1.0) : 0;
    return static_cast<float>(2 * (30 + 30 * share));
}

Look lookOf(const Build_Class& tower, const ShotInFlight& shot) {
    const BuildResRow* row = g_CSVHashConfig.buildres.find(levelRow(tower.buildId, tower.lev));
    // A weapon of "0" counts as none and, like a missing row, falls back to "xn1". The look keeps
    // a view of the row's text, so the table must stay in place while shots fly.
    Look look{.file = ofBuildings, .movement = row && row->Weapon != "0" ? std::string_view(row->Weapon) : "xn1"};
    switch (tower.buildId) {
        case ARROW_TOWER: return {.file = ofPeople, .movement = "gj1", .scale = 1.2f};
        case MAGE_TOWER: return {.file = ofPeople, .movement = "fs1", .scale = 1.2f};
        case HIDDEN_TOWER:
            // Added to the shot's own height in draw, this puts the foot of the beam 108 above the
            // tower's position, wherever the shot itself begins.
            return {.file = looks::beam.file,
                    .liftFrom = static_cast<float>(tower.getPosition().y - shot.from.y) + hiddenTowerTip,
                    .isBeam = true};
        case MORTAR:
            look.arc = lobOf(tower, shot);
            look.swell = 0.5f;
            break;
        case AIR_DEFENSE: look.arc = 50; break;
        case FIRE_TOWER:
            // The cast relies on every building with this id being a Build_DYZT. A level of 2
            // gives a scale of 1.2.
            look.scale = 0.6f + 0.3f * static_cast<float>(static_cast<const Build_DYZT&>(tower).ackLev());
            break;
        default: break;
    }
    return look;
}

Look lookOf(const BattleField& field, const ShotInFlight& shot) {
    // The shooter must still be in the field when its shot is first listed. A target that isn't a
    // unit is passed as null, which picks the height of buildings.
    if (shot.who.kind == Fighter::Building) return lookOf(*field.buildItemList.at(shot.who.id), shot);
    return lookOf(*field.unit(shot.who.id), shot.target.kind == Fighter::Unit ? field.unit(shot.target.id) : nullptr);
}

float rotationAlong(Vec2 way) { return -static_cast<float>(angleOf(way.x, way.y)); }

// The beam's picture stands upright, with its foot where the beam begins.
void stretchBeam(Figure& beam, Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    beam.setPosition(from);
    beam.setRotation(rotationAlong(way) + 90);
    // Only the length follows the shot: a way of 300 with a picture 150 high stretches it to 2,
    // while the width stays at 0.8.
    beam.setScale({0.8f, std::hypot(way.x, way.y) / beam.size().height});
}

void fly(Figure& figure, const Look& look, const ShotInFlight& shot, float between) {
    const auto share = static_cast<float>(std::lerp(shot.lastShare, shot.share, double{between}));
    const float lift = std::lerp(look.liftFrom, look.liftTo, share) + arcAt(share, look.arc);
    // The slope of the lift above, which turns the figure along its curve. With an arc of 30 and
    // equal lifts it is 120 at the start, 0 at the middle and -120 at the end, so an arrow rises,
    // levels out and dips.
    const float climb = look.liftTo - look.liftFrom + 4 * look.arc * (1 - 2 * share);
    figure.setPosition(mix(shot.lastAt, shot.at, between) + Vec2{0, lift});
    figure.setRotation(rotationAlong(toVec(shot.to - shot.from) + Vec2{0, climb}));
    // A swell of 0.4 makes the figure 1.4 times as large at the middle and leaves both ends
    // unchanged.
    figure.setScale(look.scale * (1 + arcAt(share, look.swell)));
}

}  // namespace

Figure& ShotViews::take(const Look& look) {
    auto& spare = spare_[look.file];
    // The node in the air owns the figure, so a plain pointer is enough here. Depth 1 puts shots
    // above the effects that play at 0.
    if (spare.empty())
        spare.push_back(addEffect(effects_.art, look.file, {effects_.air, {}, 1, 1, look.movement}).get());
    Figure& figure = *spare.back();
    spare.pop_back();
    figure.setVisible(true);
    figure.play(look.movement, true);
    return figure;
}

void ShotViews::follow() {
    listShots(field_, listed_);
    for (const ShotInFlight& shot : listed_) {
        Shown& shown = shown_[shot.id];
        // Looking up a new id has just made an empty entry; the missing figure tells it from a
        // shot already shown.
        if (!shown.figure) {
            shown.look = lookOf(field_, shot);
            shown.figure = &take(shown.look);
        }
        // Copied, because draw runs between calls of follow and needs the latest state of each
        // shot.
        shown.shot = shot;
        shown.flies = true;
    }
    dropLanded();
}

void ShotViews::dropLanded() {
    for (auto each = shown_.begin(); each != shown_.end();) {
        Shown& shown = each->second;
        // Reads the mark and resets it in one go, so a shot must be listed again by the next
        // follow to stay.
        if (std::exchange(shown.flies, false)) {
            ++each;
            continue;
        }
        shown.figure->setVisible(false);
        shown.figure->pause();
        spare_[shown.look.file].push_back(shown.figure);
        each = shown_.erase(each);
    }
}

// The last follow left each mark at false, so this drops all that is shown.
void ShotViews::clear() { dropLanded(); }

void ShotViews::draw(float between) {
    for (const auto& [id, shown] : shown_) {
        const auto& [look, figure, shot, flies] = shown;
        if (look.isBeam)
            stretchBeam(*figure, toVec(shot.from) + Vec2{0, look.liftFrom}, toVec(shot.to));
        else
            fly(*figure, look, shot, between);
    }
}
