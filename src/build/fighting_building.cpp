/*
 * Turns the events of a fight into what is seen and heard of one building. The building's own
 * state is only read, while calls such as hit, fire and fall start effects, and draw keeps tint,
 * life bar and a trap's place up to date. Flash, life bar, loot and target marks share one clock,
 * time_, which draw moves on and the other methods stamp. Without a view_ many calls do nothing;
 * reveal and fall can make one late through appear.
 */
#include "build/fighting_building.h"

#include <fmt/format.h>

#include <algorithm>

#include "battle/building/build_class.h"
#include "common/constants_battle.h"
#include "common/constants_files.h"
#include "common/constants_map.h"
#include "common/level_row.h"
#include "engine/figure/figure.h"
#include "engine/node/action.h"
#include "magic/effect.h"
#include "magic/fight_effects.h"
#include "magic/life_bars.h"
#include "sound/sound_manager.h"

namespace {

// Far enough back that the first tests of elapsed time pass: at time 0 the last mark counts as 100
// seconds old, well beyond betweenMarks.
constexpr double longAgo = -100;
constexpr double flashTime = 0.08, betweenMarks = 2.5;
constexpr Color flash{255, 190, 170};
constexpr int ruinsDepth = 5, fullStorage = 4;
constexpr float smokeTime = 7;

int sumOf(const Loot& loot) { return loot.gold + loot.water + loot.oil; }

std::optional<FightSound> soundOfShot(int type) {
    switch (type) {
        case CANNON: return FightSound::Cannon;
        case MORTAR: return FightSound::Mortar;
        case AIR_DEFENSE: return FightSound::Rocket;
        case ARROW_TOWER:
        case CROSSBOW_TOWER: return FightSound::Arrow;
        case MAGE_TOWER: return FightSound::Fireball;
        case HIDDEN_TOWER: return FightSound::Beam;
        case FIRE_TOWER: return FightSound::Flame;
        default: return std::nullopt;
    }
}

}  // namespace

// isBuiltOn_ and firstLoot_ are taken once and don't follow later changes of the building. appear
// reads both through look, so it must wait until they are set.
FightingBuilding::FightingBuilding(FightEffects& effects, const Build_Class& building, std::string land)
    : effects_(effects),
      building_(building),
      land_(std::move(land)),
      isBuiltOn_(building.lev == 0),
      firstLoot_(sumOf(building.lastResourse)),
      hitAt_(longAgo),
      spilledAt_(longAgo),
      targetedAt_(longAgo) {
    if (!building.hidden) appear();
}

// A storage is as full as the share of its loot that is left.
BuildLook FightingBuilding::look() const {
    // Rounded up, so that a storage looks empty only when nothing is left: of 1000, 1 gives (4 +
    // 999) / 1000 = 1, 750 gives 3 and 751 gives 4. With nothing left the division is skipped, as
    // firstLoot_ may be zero then. 64 bits keep the product from overflowing an int.
    const std::int64_t left = sumOf(building_.lastResourse);
    return {.type = building_.buildId,
            .level = building_.lev,
            .broken = building_.buildId == CLAN_CASTLE && building_.isSpent(),
            .working = !isBuiltOn_ && (resourceOfProducer(building_.buildId) || building_.buildId == FIRE_TOWER),
            .fill = left > 0 ? static_cast<int>((left * fullStorage + firstLoot_ - 1) / firstLoot_) : 0};
}

void FightingBuilding::appear() {
    view_ = std::make_unique<BuildView>(effects_.art, effects_.layer, look(), land_);
    view_->setPosition(toVec(building_.getPosition()));
    view_->resetZorder();
    view_->showFence(isBuiltOn_);
    top_ = building_.buildId == WALL ? 52 : nameHeight(look()) * 0.85f;
}

float FightingBuilding::side() const { return static_cast<float>(building_.buildData.CoverRect); }

Vec2 FightingBuilding::middle() const { return toVec(building_.getBuildCenterPos()) + Vec2{0, 8 * side()}; }

void FightingBuilding::setJoint(int joint) {
    if (view_) view_->setJoint(joint);
}

void FightingBuilding::draw(float between, double seconds) {
    // The clock must move before the early return: targeted measures against it even while there
    // is no view.
    time_ += seconds;
    if (!view_ || !building_.lives()) return;
    if (building_.isCategory(TRAP_CATEGORY))
        return view_->root().setPosition(mix(building_.lastPosition(), building_.getPosition(), between));
    showTint();
    if (time_ - hitAt_ < LifeBars::shownFor) showLife();
}

// A wall's bar is small and pale: it stands among the heads of those who batter it.
void FightingBuilding::showLife() {
    const bool isWall = building_.buildId == WALL;
    const Size size = isWall ? Size{18, 2.5f} : Size{12 + 15 * side(), 6};
    effects_.bars.add({view_->position() + Vec2{0, top_}, size, building_.curLife / building_.allLife,
                       isWall ? LifeBars::walls : LifeBars::defenders});
}

void FightingBuilding::showTint() {
    // Frost wins over the flash of a blow, which lasts 0.08 seconds from the stamp in hitAt_. The
    // view is told only when the colour differs from the one in tint_.
    const Color tint = building_.isFrozen() ? frozenTint : time_ - hitAt_ < flashTime ? flash : Color{};
    if (std::exchange(tint_, tint) != tint) view_->setTint(tint);
}

void FightingBuilding::reveal() {
    // The view has to exist before its root is touched. It starts almost flat, then springs up to
    // full size in a quarter of a second.
    appear();
    Node& root = view_->root();
    root.setScale({0.8f, 0.1f});
    root.run(scaleTo(0.25f, 1).eased(Ease::BackOut));
    effects_.play(looks::arrival, toVec(building_.getBuildCenterPos()), side());
    effects_.sounds.PlayEffect_Game(FightSound::Trigger);
    if (building_.buildId == HOMING_AIR_MINE) view_->playMovement(building_.lev <= 2 ? "xh_kl1_fly" : "xh_kl2_fly");
    if (building_.buildId == AIR_BOMB || building_.buildId == HOMING_AIR_MINE) view_->setDepth(jq_config_max_zorder);
}

void FightingBuilding::aim() {
    if (!view_) return;
    if (building_.buildId == CROSSBOW_TOWER && building_.bulletCount <= 0) return view_->playGuaAni(building_.aniType);
    view_->playActAnimation(building_.aniType);
}

void FightingBuilding::fire() {
    const int type = building_.buildId;
    if (const auto sound = soundOfShot(type)) effects_.sounds.PlayEffect_Game(*sound);
    if (type != CANNON && type != MORTAR) return;
    const Vec2 muzzle = toVec(building_.getPosition()) + toVec(WeaponOffset(type, building_.aniType));
    effects_.play(looks::ballHit, muzzle, 0.7f);
}

void FightingBuilding::shotLanded(Vec2 at) {
    if (building_.isCategory(TRAP_CATEGORY)) return goOff();
    switch (building_.buildId) {
        case MORTAR:
            effects_.play(building_.lev <= 4 ? looks::smallShell : looks::largeShell, at);
            effects_.play(looks::shockWave, at, 0.6f);
            effects_.scorch(at, 0.6f);
            effects_.sounds.PlayEffect_Game(FightSound::Blast);
            effects_.shake();
            break;
        case MAGE_TOWER: effects_.play(looks::magicHit, at); break;
        case HIDDEN_TOWER: effects_.play(looks::beamHit, at + Vec2{0, 16}); break;
        case CANNON:
        case AIR_DEFENSE:
        case FIRE_TOWER: effects_.play(looks::ballHit, at); break;
        default: effects_.play(looks::blow, at); break;
    }
}

void FightingBuilding::goOff() {
    if (!view_) return;
    const int type = building_.buildId;
    // This trap stays visible and plays its movement; the others are hidden below and leave only
    // their burst.
    if (type == FLING_TRAP) {
        view_->playMovement("act");
        return effects_.sounds.PlayEffect_Game(FightSound::Spring);
    }
    view_->root().setVisible(false);
    effects_.sounds.PlayEffect_Game(FightSound::Blast);
    if (type == AIR_BOMB || type == HOMING_AIR_MINE) {
        effects_.play(looks::airBurst, toVec(building_.getPosition()) + Vec2{0, 44});
        return;
    }
    const Vec2 at = toVec(building_.getBuildCenterPos());
    const float size = type == LARGE_BOMB ? 2.5f : 1;
    effects_.play(looks::bomb, at, size);
    effects_.play(looks::shockWave, at, 0.55f * size);
    effects_.scorch(at, 0.6f * size);
    if (type == LARGE_BOMB) effects_.shake();
}

void FightingBuilding::hit() {
    if (!view_ || building_.isCategory(TRAP_CATEGORY)) return;
    // A new flash needs more than 0.16 seconds since the last, so 0.08 of colour is followed by at
    // least as much without. The stamp also restarts the life bar's time; blows in between don't.
    if (time_ - hitAt_ > 2 * flashTime) {  // otherwise the blows of a crowd would be one long flash
        hitAt_ = time_;
        effects_.play(looks::dust, effects_.around(middle(), 20));
    }
    if (building_.counts()) showFlames();
}

// Adds a flame with each third of the building's life that is gone.
void FightingBuilding::showFlames() {
    // The cast cuts off the fraction: with 60% of life left, 3 * 0.4 = 1.2 asks for one flame,
    // with 30%, 2.1 asks for two. A call adds one flame at most, so after a heavy blow the second
    // comes with the next hit.
    const auto wanted = static_cast<std::size_t>(3 * (1 - building_.curLife / building_.allLife));
    if (flames_.size() < wanted && building_.curLife > 0)
        flames_.push_back(effects_.add(looks::flames, effects_.around(middle(), 10 * building_.buildData.CoverRect)));
}

void FightingBuilding::freeze() {
    if (view_ && building_.lives() && building_.counts()) effects_.play(looks::frostShot, middle(), 0.2f * side());
}

void FightingBuilding::looted() {
    if (!view_) return;
    view_->show(look());
    // showTint acts only on a change, so the tint in force has to be given to the new look here.
    view_->setTint(tint_);
    // The fill is brought up to date with each call, but particles and sound wait until
    // jq_build_particle_time has passed.
    if (time_ - spilledAt_ <= jq_build_particle_time) return;
    spilledAt_ = time_;
    view_->playParticle();
    effects_.sounds.PlayEffect_Game(EnumSoundBuildState::collect, building_.buildId);
}

void FightingBuilding::targeted() {
    // No new mark within 2.5 seconds of the last mark or the last stamped hit, whichever is later.
    if (!building_.counts() || time_ - std::max(targetedAt_, hitAt_) < betweenMarks) return;
    targetedAt_ = time_;
    effects_.play(looks::targeted, toVec(building_.getBuildCenterPos()), 0.75f * side());
}

void FightingBuilding::fall() {
    for (const auto& flame : std::exchange(flames_, {})) fadeAway(*flame);
    if (!view_ && building_.counts()) appear();  // a hidden tower that a bolt has found
    if (!view_) return;
    if (building_.counts())
        collapse();
    else
        crumble();
}

void FightingBuilding::crumble() {
    view_->root().setVisible(false);
    effects_.play(looks::arrival, middle(), 1.3f);
    effects_.throwChips(middle(), 6, 20);
    effects_.sounds.PlayEffect_Game(FightSound::Crumble);
}

void FightingBuilding::collapse() {
    const Vec2 ground = toVec(building_.getBuildCenterPos());
    // The view is hidden, not destroyed: layRuins still takes its position below.
    view_->root().run(sequence({scaleTo(jq_build_dead_remove_time, Vec2{1.08f, 0.6f}), hide()}));
    effects_.play(looks::collapse, middle(), 0.3f + side() * 0.28f);
    effects_.play(looks::shockWave, ground, side() * 0.4f);
    effects_.throwChips(middle(), 6 * building_.buildData.CoverRect, 40 * side());
    effects_.sounds.PlayEffect_Game(FightSound::Collapse);
    if (building_.buildId == TOWN_HALL) effects_.shake();
    layRuins();

    const auto smoke = effects_.add(looks::ruinSmoke, ground, side() / 3);
    // Starts unseen, fades in for 1 second, stays for 7, fades out for 3, then removes itself, as
    // no member keeps hold of it.
    smoke->setOpacity(0);
    smoke->run(sequence({fadeIn(1), delay(smokeTime), fadeOut(3), removeSelf()}));
}

void FightingBuilding::layRuins() {
    // A building still at level 0 takes the ruins of level 1; without a row none are laid.
    const BuildResRow* row = g_CSVHashConfig.buildres.find(levelRow(building_.buildId, std::max(1, building_.lev)));
    if (!row) return;
    const auto scale = static_cast<float>(jq_build_ch_pos(row->remains));
    const auto ruins = addEffect(effects_.art, fmt::format("{}canghai", jq_build_effic_path),
                                 {effects_.layer, view_->position(), ruinsDepth, scale, row->remains});
    ruins->setOpacity(0);
    ruins->run(fadeIn(jq_build_canhai_show_time));
}
