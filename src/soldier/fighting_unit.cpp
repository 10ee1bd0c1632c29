/*
 * Draws one unit of a battle from the state of its SoldierBase. draw runs for each frame: it
 * places the figure between the last two battle steps and then chooses tint, movement and life
 * bar. The events strike, hit, healed and die and the skill methods play sounds and effects at
 * once, and leave times and flags that later frames read. The aura, boost and healing figures are
 * separate from the unit's own and are carried along by place.
 */
#include "soldier/fighting_unit.h"

#include <algorithm>

#include "battle/battle.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"
#include "common/constants_battle.h"
#include "engine/figure/figure.h"
#include "engine/node/action.h"
#include "magic/fight_effects.h"
#include "magic/life_bars.h"
#include "sound/sound_manager.h"

namespace {

// A time far enough back that a new unit neither flashes nor shows a life bar before its first hit
// or healing.
constexpr double longAgo = -100, flashTime = 0.1;
constexpr Color flash{255, 170, 150}, raging{255, 110, 90}, jumping{150, 255, 150};
constexpr float hopHeight = 50, flingHeight = 300, flingTurn = 1200;
constexpr float heroScale = 1.25f, boostShownFor = 2.5f;

// Hero types of the same kind give the same number, so they share their skill sounds.
int plainHeroType(int type) { return 50 + static_cast<int>(heroKindOf(type)); }

// A boost that raises several values shows the effect of one of them: of the last in the table's columns.
const EffectLook& lookOfBoost(const HeroCommandRow& command) {
    if (command.attack_range || command.damage_range) return looks::ledStronger;
    if (command.hp) return looks::ledTougher;
    // Damage alone shows as stronger; damage together with attack speed shows as faster, and so
    // does a row with none of these values.
    return command.damage && !command.attack_speed ? looks::ledStronger : looks::ledFaster;
}

const EffectLook* lookOfAura(HeroKind kind) {
    switch (kind) {
        case HeroKind::Multishot: return &looks::volleys;
        case HeroKind::BattleCry:
        case HeroKind::Pulse: return &looks::battleCry;
        case HeroKind::FrostShot: return &looks::ledFaster;
        case HeroKind::RageAura: return &looks::rageAura;
        case HeroKind::HasteAura: return &looks::hasteAura;
        case HeroKind::SelfHeal: return &looks::selfHealing;
        default: return nullptr;
    }
}

}  // namespace

float bodyHeight(int unitType) {
    constexpr int least = 16;
    if (isHeroType(unitType)) return 24;
    // Small table values are raised to 16: a height of 10 becomes 16, one of 30 stays. Heroes do
    // not use the table.
    return static_cast<float>(std::max(least, jq_weapon_attck_soldier_y[unitType]));
}

void showLanding(FightEffects& effects, const SoldierBase& shooter, Vec2 at) {
    // Blows and hits are drawn at the height of a body, while explosions, drops and blessings stay
    // on the ground.
    const Vec2 raised = at + Vec2{0, 24};
    switch (shooter.sId) {
        case WALL_BREAKER:
            // Level 3 still shows the small keg, level 4 the large one.
            effects.play(shooter.lev < 4 ? looks::smallKeg : looks::largeKeg, at);
            effects.play(looks::shockWave, at, 0.6f);
            effects.scorch(at, 0.6f);
            break;
        case BOMBER: effects.play(shooter.lev < 4 ? looks::smallDrop : looks::largeDrop, at); break;
        case MAGE: effects.play(looks::magicHit, raised, 0.8f); break;
        case HEALER: effects.play(shooter.lev < 3 ? looks::smallBlessing : looks::largeBlessing, at); break;
        case DRAGON:
        case TOWER_HUNTER: effects.play(looks::ballHit, raised, 1.4f); break;
        default: effects.play(looks::blow, effects.around(raised, 6), shooter.isHero ? 1.5f : 0.8f); break;
    }
}

void showSkillBeat(FightEffects& effects, const SoldierBase& hero, Vec2 at) {
    effects.sounds.PlayEffect_Game(EnumSoundSkillState::hit, plainHeroType(hero.sId));
    switch (heroKindOf(hero.sId)) {
        case HeroKind::ChargedBlow:
            effects.play(looks::chargedBlow, at + Vec2{0, 20});
            effects.play(looks::shockWave, at, 0.6f);
            break;
        case HeroKind::FrostShot: effects.play(looks::frostShot, at); break;
        case HeroKind::Pulse:
            effects.play(looks::pulse, at);
            effects.play(looks::shockWave, at, 1.2f);
            effects.play(looks::pulseHit, at + Vec2{0, 24});
            break;
        default: break;  // an aura shows in those whom it helps, a storm in its bolts
    }
}

FightingUnit::FightingUnit(FightEffects& effects, const SoldierBase& unit)
    : effects_(effects),
      unit_(unit),
      view_(effects.art, effects.layer, unit.sId, unit.lev),
      body_(bodyHeight(unit.sId)),
      hitAt_(longAgo),
      healedAt_(longAgo) {
    const bool isLarge = unit.isHero || unit.configData.housing_space >= 5;
    view_.showSide(unit.isAttacker(), isLarge ? 0.8f : 0.5f);
    if (unit.isHero) view_.figure().setScale(heroScale);
    // Gives position and pose before the first draw; the 1 stands for the end of the latest step.
    place(1);
    play("gua", facing_);
}

FightingUnit::~FightingUnit() {
    // These figures were added to the effects, not to the unit's view, so they would stay behind
    // when the view goes.
    for (const auto& follower : {aura_, boost_, healing_})
        if (follower) follower->removeFromParent();
}

// A dead unit counts as gone at once, except a flung one, which stays until its state is Gone so
// that its flight can be seen.
bool FightingUnit::isGone() const { return !unit_.lives() && (!isFlung_ || unit_.state == SoldierBase::Gone); }

void FightingUnit::arrive() {
    effects_.play(looks::arrival, feet_);
    effects_.play(looks::shockWave, feet_, unit_.isHero ? 0.7f : 0.22f);
    effects_.sounds.PlayEffect_Game(EnumSoundArmyState::bron, unit_.sId);
    if (!unit_.led) return;
    boost_ = effects_.add(lookOfBoost(*unit_.led), feet_);
    // After 2.5 seconds and a fade of half a second the figure takes itself off its parent. boost_
    // still holds it, so place can go on moving it.
    boost_->run(sequence({delay(boostShownFor), fadeOut(0.5f), removeSelf()}));
}

void FightingUnit::draw(float between, double seconds) {
    time_ += seconds;
    // Placed before the return below, because a flung unit is dead and must still fly.
    place(rests_ ? 1 : between);
    if (!unit_.lives() || rests_) return;
    showTint();
    if (!isStiff_) animate();
    showLife();
    // The blow appears in the one frame in which the countdown passes zero. A unit that dies or
    // comes to rest before that does not get here, and its blow stays unseen.
    if (blowLandsIn_ > 0 && (blowLandsIn_ -= seconds) <= 0) effects_.play(looks::blow, effects_.around(blowAt_, 8));
}

void FightingUnit::place(float between) {
    feet_ = mix(unit_.lastPosition, unit_.position, between);
    float height = 0;
    if (const auto& way = unit_.movement; way && way->kind != Movement::Walk && !rests_) {
        // The time of the movement belongs to the newest step, so the part not yet drawn is taken
        // off. With steps of 0.1, a time of 0.3 and between at 0.5, 0.25 has been flown; of a
        // length of 0.5 that is a share of one half, and a flung unit has turned by 600. Just
        // after the start the difference can be negative, hence the clamp.
        const double flown = way->time - (1 - between) * battleStep;
        const auto share = static_cast<float>(std::clamp(flown / way->length, 0.0, 1.0));
        height = arcAt(share, isFlung_ ? flingHeight : hopHeight);
        if (isFlung_) view_.figure().setRotation(flingTurn * share);
    }
    view_.setPosition(feet_, height);
    for (Figure* follower : {aura_.get(), boost_.get(), healing_.get()})
        if (follower) follower->setPosition(feet_);
}

// A blow is played to its end, unless the unit walks off.
void FightingUnit::animate() {
    if (const auto& way = unit_.movement) {
        // A movement that ends where it began gives no direction, so the unit keeps the one it
        // faces.
        const bool hasDirection = distance(way->from, way->to) > 0;
        play("run", hasDirection ? facingOf8(way->to - way->from) : facing_);
    } else if (movement_ == "run" || !view_.figure().playing()) {
        play("gua", facing_);
    }
}

void FightingUnit::play(std::string_view movement, int facing, bool again) {
    // Calls from draw repeat the same movement every frame and must not restart it. A strike sets
    // again, so a second blow in the same direction starts from the beginning.
    if (!again && movement == movement_ && facing == facing_) return;
    movement_ = movement;
    facing_ = facing;
    view_.play(movement, facing, again);
}

void FightingUnit::showTint() {
    Figure& figure = view_.figure();
    const bool frozen = unit_.hasBuff(FrozenBuff);
    const bool stiff = frozen && !unit_.movement;  // frost stops its blows, not its walk
    // Repeated in each stiff frame, so a movement started by an event meanwhile is stopped too.
    // Resuming happens only in the frame in which the stiffness ends.
    if (stiff) figure.pause();
    if (std::exchange(isStiff_, stiff) && !stiff) figure.resume();

    Color tint;
    // Later tests win: rage covers the jump tint, a fresh hit covers both, and frost covers all
    // three. A wall jumper shows no jump tint.
    if (unit_.hasBuff(JumpBuff) && unit_.sId != WALL_JUMPER) tint = jumping;
    if (unit_.hasBuff(RageBuff)) tint = raging;
    if (time_ - hitAt_ < flashTime) tint = flash;
    figure.setColor(frozen ? frozenTint : tint);
}

// A hero's life is always shown.
void FightingUnit::showLife() {
    // For others the bar disappears a fixed time after the latest hit or healing, whichever came
    // last.
    if (!unit_.isHero && time_ - std::max(hitAt_, healedAt_) >= LifeBars::shownFor) return;
    const Size size = unit_.isHero ? Size{44, 6} : Size{22, 3.5f};
    const float above = unit_.isHero ? 38 : 24;
    const Color side = unit_.isAttacker() ? LifeBars::attackers : LifeBars::defenders;
    effects_.bars.add({feet_ + Vec2{0, body_ + above}, size, unit_.curLife / unit_.allLife, side});
}

void FightingUnit::strike(const Struck& blow) {
    const bool hasDirection = distance(unit_.position, blow.at) > 0;
    play(blow.isCharged ? "acc" : "act", hasDirection ? facingOf8(blow.at - unit_.position) : facing_, true);
    effects_.sounds.PlayEffect_Game(EnumSoundArmyState::attack, unit_.sId);

    constexpr double armsLength = 48;
    // Only a ground unit close to its target shows the blow itself.
    if (!hasDirection || unit_.flies() || distance(unit_.position, blow.at) > armsLength) return;
    // The table counts in milliseconds: a strike_time of 400 lets the blow land after 0.4 seconds,
    // counted down in draw.
    blowLandsIn_ = unit_.configData.strike_time / 1000.0;
    blowAt_ = toVec(blow.at) + Vec2{0, 18};
}

void FightingUnit::hit() {
    hitAt_ = time_;
    if (unit_.lives()) effects_.sounds.PlayEffect_Game(EnumSoundArmyState::defense, unit_.sId);
}

void FightingUnit::healed() {
    healedAt_ = time_;
    if (!healing_) {
        healing_ = effects_.add(looks::healed, feet_);
        // The figure is made once and hidden after each run, to be used again. The callback holds
        // a plain pointer, because a shared one would make the figure own itself.
        healing_->onComplete = [light = healing_.get()](std::string_view) { light->setVisible(false); };
    } else if (healing_->playing()) {
        // A healing that comes while the light still plays renews only the time for the life bar.
        return;
    }
    healing_->setVisible(true);
    healing_->play(looks::healed.movement, false);
}

// A wall breaker who blows himself up shows no other death.
void FightingUnit::die(bool isFlung) {
    endSkill();
    isFlung_ = isFlung && unit_.state == SoldierBase::Dying;  // a unit that dies while it shoots is gone at once
    if (isFlung_) view_.setShadowVisible(false);
    // It is recognised by the blow movement it was last given. Skill and shadow have been dealt
    // with by then; only sound and death effect are left out.
    if (unit_.sId == WALL_BREAKER && movement_ == "act") return;
    effects_.sounds.PlayEffect_Game(EnumSoundArmyState::dead, unit_.sId);
    if (!isFlung_) effects_.play(looks::death, feet_ + Vec2{0, body_ - 10}, unit_.isHero ? 2 : 1);
}

void FightingUnit::standStill() {
    // From here on draw only places the unit, at the end of its last step, so visibility, tint and
    // pose must be set to their final values here.
    rests_ = true;
    endSkill();
    view_.setVisible(unit_.lives());
    view_.figure().setColor({});
    play("gua", facing_, true);
}

void FightingUnit::beginSkill() {
    const HeroKind kind = heroKindOf(unit_.sId);
    effects_.sounds.PlayEffect_Game(EnumSoundSkillState::cast, plainHeroType(unit_.sId));
    effects_.play(looks::shockWave, feet_);
    // A skill that begins again while its aura is shown keeps that aura; kinds without one leave
    // aura_ empty.
    if (const EffectLook* aura = lookOfAura(kind); aura && !aura_) aura_ = effects_.add(*aura, feet_);
}

void FightingUnit::endSkill() {
    // aura_ is emptied first, so place no longer moves the fading figure, a new skill can add its
    // own, and a second call does nothing.
    if (aura_) fadeAway(*std::exchange(aura_, nullptr));
}
