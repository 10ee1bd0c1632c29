#pragma once

#include <string_view>
#include <vector>

#include "core/random.h"
#include "engine/draw/pictures.h"
#include "engine/node/node.h"

class Files;

// What a particle file tells: a property list, see res/ui/build_ui/p_gold.plist.
struct ParticlePlan {
    struct Range {
        float from = 0, to = 0;
    };
    Picture picture;
    int count = 20;
    float seconds = 0.2f;  // in which all of them set out; each then lives for a time within `life`
    Range life{0.6f, 1}, speed{100, 200}, angle{60, 120}, size{20, 30},
        spin;           // degrees, counter-clockwise from the right
    float endSize = 1;  // share of its size at its end
    Vec2 room, pull;    // room: they set out within it, around the node's place; pull: units a second, each second
};

// A burst of small pictures that moves with its parent and is gone when it has finished.
class Particles : public Node {
public:
    explicit Particles(ParticlePlan plan, std::uint64_t seed = 1);  // its own seed, so that it disturbs no other draw
    void draw(Renderer& renderer) override;
    void update(double seconds) override;

private:
    struct Particle {
        Vec2 place, speed;
        float size, turn, spin, life, age;
    };
    float pick(ParticlePlan::Range range);
    void start();

    ParticlePlan plan_;
    std::vector<Particle> particles_;
    int started_ = 0;
    double age_ = 0;
    Random random_;
};

// Missing or damaged: nothing to see, and a line in the log.
std::shared_ptr<Particles> loadParticles(const Files& files, Pictures& pictures, std::string_view name);
