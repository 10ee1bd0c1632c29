/*
 * Plays a fight's effects on nodes that it adds to the map: one under the fighters, one above them
 * and one for the life bars. Effects that play once come from a pool for each look: when the
 * movement completes, the figure is hidden and waits for its next use. Repeating effects, chips
 * and scorch marks are made anew each time.
 */
#include "magic/fight_effects.h"

#include "engine/figure/figure.h"
#include "engine/figure/particles.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "magic/effect.h"
#include "magic/life_bars.h"

namespace {

constexpr int groundDepth = 10, airDepth = 9500, barsDepth = 9600;  // shadows lie at 11, what flies at 9000
// The most figures one look's pool makes. While 24 of them play, the next call of play gets null.
constexpr int crowd = 24;

}  // namespace

FightEffects::FightEffects(MapArt& mapArt, Node& mapLayer, QORSoundManager& soundManager)
    : art(mapArt),
      layer(mapLayer),
      ground(layer.add(std::make_shared<Node>(), groundDepth)),
      air(layer.add(std::make_shared<Node>(), airDepth)),
      bars(layer.add(std::make_shared<LifeBars>(), barsDepth)),
      sounds(soundManager) {}

std::shared_ptr<Figure> FightEffects::add(const EffectLook& look, Vec2 at, float scale) {
    Node& parent = look.lies == EffectLook::Ground ? ground : air;
    auto effect = addEffect(art, look.file, {parent, at, 0, look.scale * scale, look.movement});
    // addEffect has already started the movement; starting it again with true makes it repeat.
    effect->play(look.movement, true);
    return effect;
}

Figure& FightEffects::spareOf(const EffectLook& look, Pool& pool) {
    if (!pool.spare.empty()) {
        Figure& used = *pool.spare.back();
        pool.spare.pop_back();
        return used;
    }
    ++pool.made;
    Figure& made = *add(look, {});
    // The callback keeps a reference to the pool. That holds while the map of pools grows, because
    // an unordered_map doesn't move its elements.
    made.onComplete = [&pool, &made](std::string_view) {
        made.setVisible(false);
        pool.spare.push_back(&made);
    };
    return made;
}

Figure* FightEffects::play(const EffectLook& look, Vec2 at, float scale) {
    Pool& pool = pools_[&look];
    if (pool.spare.empty() && pool.made >= crowd) return nullptr;
    Figure& effect = spareOf(look, pool);
    effect.setPosition(at);
    // Position and scale are set on every use, since a spare figure still has those of its last
    // one.
    effect.setScale(look.scale * scale);
    effect.setVisible(true);
    // A new figure comes from add, which repeats. Only with false does it complete and return to
    // the pool.
    effect.play(look.movement, false);
    return &effect;
}

void FightEffects::throwChips(Vec2 from, int count, float width) {
    for (const char* chip : {"chip_stone.png", "chip_wood.png"}) {
        // Each of the two pictures gets half, rounded down: a count of 9 throws 4 and 4.
        const ParticlePlan plan{.picture = art.pictures.get(chip),
                                .count = count / 2,
                                .seconds = 0.08f,
                                .life = {0.55f, 0.9f},
                                .speed = {160, 220 + width},
                                .angle = {35, 145},
                                .size = {10, 22},
                                .spin = {-500, 500},
                                .room = {width / 2, width / 4},
                                .pull = {0, -800}};
        air.make<Particles>(plan, random_.between(1, 9999)).setPosition(from);
    }
}

void FightEffects::scorch(Vec2 at, float scale) {
    // Depth -1 puts the spot under the ground effects, which lie at 0.
    Sprite& spot = ground.add(std::make_shared<Sprite>(art.pictures.get("scorch.png")), -1);
    spot.setPosition(at);
    spot.setScale(scale);
    spot.run(sequence({delay(3), fadeOut(3), removeSelf()}));
}

Vec2 FightEffects::around(Vec2 point, int reach) {
    const int x = random_.between(-reach, reach), y = random_.between(-reach, reach);
    // The height is flattened: a reach of 10 goes up to 10 sideways but 6 up or down.
    return point + Vec2{static_cast<float>(x), static_cast<float>(y) * 0.6f};
}

void fadeAway(Node& effect, float seconds) { effect.run(sequence({fadeOut(seconds), removeSelf()})); }
