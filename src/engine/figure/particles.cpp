/*
 * Runs a burst of small pictures from a plan that is read from a property list. update() starts
 * the particles evenly over the plan's time, moves them, drops those whose life is over and takes
 * the node from its parent when none are left or to come. draw() derives size and opacity from the
 * share of its life that each particle has behind it. All chance comes from the node's own
 * generator through pick().
 */
#include "engine/figure/particles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/io/files.h"
#include "core/log.h"
#include "engine/draw/property_list.h"
#include "engine/draw/renderer.h"

Particles::Particles(ParticlePlan plan, std::uint64_t seed) : plan_(std::move(plan)), random_(seed) {
    // No more than `count` are ever started, so the vector never has to grow. The count must not
    // be negative, as the cast would make it huge.
    particles_.reserve(static_cast<std::size_t>(plan_.count));
}

float Particles::pick(ParticlePlan::Range range) {
    return range.from + (range.to - range.from) * static_cast<float>(random_.unit());
}

// Braces are evaluated from left to right, so the draws come in a fixed order. Reordering them
// changes what a given seed looks like.
void Particles::start() {
    const float angle = pick(plan_.angle) * std::numbers::pi_v<float> / 180, speed = pick(plan_.speed);
    // The room lies around the node's place: a width of 40 gives -20 to 20.
    const Vec2 place{pick({-plan_.room.x / 2, plan_.room.x / 2}), pick({-plan_.room.y / 2, plan_.room.y / 2})};
    particles_.push_back({place,
                          {std::cos(angle) * speed, std::sin(angle) * speed},
                          pick(plan_.size),
                          pick({0, 360}),
                          pick(plan_.spin),
                          pick(plan_.life),
                          0});
    ++started_;
}

void Particles::update(double passed) {
    age_ += passed;
    // The share of the burst that should have set out by now: 0.1 s into 0.2 s is half, so 10 of
    // 20 are started. Without a duration all start at once.
    const float share = plan_.seconds > 0 ? std::min(static_cast<float>(age_) / plan_.seconds, 1.0f) : 1;
    while (started_ < static_cast<int>(share * static_cast<float>(plan_.count))) start();
    const float seconds = static_cast<float>(passed);
    for (Particle& each : particles_) {
        each.age += seconds;
        // The pull changes the speed first, so that the new speed already counts for this step.
        each.speed = each.speed + plan_.pull * seconds;
        each.place = each.place + each.speed * seconds;
        each.turn += each.spin * seconds;
    }
    // Runs after ageing and before any drawing, so draw() never meets a particle whose age has
    // reached its life, and never divides by a life of 0.
    std::erase_if(particles_, [](const Particle& each) { return each.age >= each.life; });
    // Stays the last step, as the parent may have held the node's last owner.
    if (started_ >= plan_.count && particles_.empty()) removeFromParent();
}

void Particles::draw(Renderer& renderer) {
    for (const Particle& each : particles_) {
        const float share = each.age / each.life, angle = each.turn * std::numbers::pi_v<float> / 180;
        // With an endSize of 0.5, a particle halfway through its life has 0.75 of its size.
        const float size = each.size * (1 + (plan_.endSize - 1) * share);
        // Turns the picture around its own middle, which the box below puts at 0,0, and then moves
        // it to the particle's place.
        const Transform own{std::cos(angle), std::sin(angle), -std::sin(angle),
                            std::cos(angle), each.place.x,    each.place.y};
        Color color = shownColor_;
        // Opaque for the first two thirds of the life, then fading evenly: at five sixths the
        // factor is 3 * 1/6 = 0.5.
        color.a = static_cast<unsigned char>(static_cast<float>(color.a) * std::min(1.0f, 3 * (1 - share)));
        plan_.picture.draw(renderer, own.then(world()), {{-size / 2, -size / 2}, {size, size}}, color);
    }
}

std::shared_ptr<Particles> loadParticles(const Files& files, Pictures& pictures, std::string_view name) {
    pugi::xml_document document;
    const auto text = files.read(name);
    ParticlePlan plan;
    if (!text || !document.load_buffer(text->data(), text->size())) {
        logOnce(name, "no particles {}", name);
        // With nothing to start, the node removes itself on its first update.
        plan.count = 0;
        return std::make_shared<Particles>(std::move(plan));
    }
    const pugi::xml_node dict = document.child("plist").child("dict");
    const auto number = [&](const char* key, float otherwise) { return valueOf(dict, key).text().as_float(otherwise); };
    // "life" is read from the two keys "lifeFrom" and "lifeTo"; either may be left out and keeps
    // its default.
    const auto range = [&](const std::string& key, ParticlePlan::Range otherwise) -> ParticlePlan::Range {
        return {number((key + "From").c_str(), otherwise.from), number((key + "To").c_str(), otherwise.to)};
    };
    plan.picture = pictures.get(valueOf(dict, "picture").text().get(), {16, 16});
    // Limits what a file can ask for, and keeps the count fit for the constructor's reserve().
    plan.count = std::clamp(static_cast<int>(number("count", 20)), 0, 1000);
    plan.seconds = number("seconds", plan.seconds);
    plan.life = range("life", plan.life);
    plan.speed = range("speed", plan.speed);
    plan.angle = range("angle", plan.angle);
    plan.size = range("size", plan.size);
    plan.spin = range("spin", plan.spin);
    plan.endSize = number("endSize", 1);
    plan.room = {number("roomX", 0), number("roomY", 0)};
    plan.pull = {number("pullX", 0), number("pullY", 0)};
    return std::make_shared<Particles>(std::move(plan));
}
