#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "build/map_art.h"
#include "core/random.h"
#include "magic/effect_looks.h"

class Figure;
class LifeBars;
class Node;
class QORSoundManager;

constexpr Color frozenTint{130, 214, 255};

// What the figures of a fight are shown and heard with. Nothing here changes the fight.
class FightEffects {
public:
    FightEffects(MapArt& mapArt, Node& mapLayer, QORSoundManager& soundManager);

    // Plays an effect once, with a figure that is used again afterwards. Null when so many of the same effect are
    // playing that this one is left out.
    Figure* play(const EffectLook& look, Vec2 at, float scale = 1);
    // Repeats an effect until the caller removes it.
    std::shared_ptr<Figure> add(const EffectLook& look, Vec2 at, float scale = 1);
    void throwChips(Vec2 from, int count, float width);
    void scorch(Vec2 at, float scale);  // a dark spot that fades
    Vec2 around(Vec2 point, int reach);

    MapArt& art;
    Node& layer;  // of buildings and units
    Node& ground;
    Node& air;
    LifeBars& bars;
    QORSoundManager& sounds;
    std::function<void()> shake;  // the screen

private:
    struct Pool {
        std::vector<Figure*> spare;  // hidden
        int made = 0;
    };
    Figure& spareOf(const EffectLook& look, Pool& pool);

    std::unordered_map<const EffectLook*, Pool> pools_;
    Random random_{1};
};

void fadeAway(Node& effect, float seconds = 0.3f);  // and leaves the map

// A point between two steps of the fight.
constexpr Vec2 mix(Offset before, Offset now, float between) {
    return toVec(before) + (toVec(now) - toVec(before)) * between;
}
constexpr float arcAt(float share, float height) { return 4 * height * share * (1 - share); }  // of a hop or a throw
