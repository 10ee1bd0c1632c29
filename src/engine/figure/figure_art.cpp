/*
 * Finds what a figure shows for a movement's name and keeps it for all figures that share the art.
 * movement() answers from its cache; on the first request choose() looks for the exact name, then
 * for the mirrored facing, then for the nearest one. If nothing fits, missingMovement() supplies
 * the plan and the figure's own name the picture. Each result is held by pointer and never
 * replaced, so figures may keep its address as long as they hold the art.
 */
#include "engine/figure/figure_art.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <map>

#include "core/log.h"

namespace {
struct Facing {
    std::string_view word;
    int number = 0;  // 0: none
};

// Splits off the digits at the end: "run6" gives "run" and 6. Without digits, or with a number too
// large for int, from_chars leaves the 0.
Facing facingOf(std::string_view name) {
    const auto digits = name.find_last_not_of("0123456789") + 1;
    int number = 0;
    std::from_chars(name.data() + digits, name.data() + name.size(), number);
    return {name.substr(0, digits), number};
}

// Eight facings go round from the left over up; turrets have up to 36, in the same sense.
int turns(int highest) { return highest > 8 ? 36 : 8; }

// What is seen in a mirror when the art has this facing: left for right, up-left for up-right.
int mirrored(int facing) { return (13 - facing) % 8 + 1; }

// The shorter way round the circle: facings 1 and 8 of 8 are 7 apart one way and 1 the other, so
// the result is 1.
int distance(int one, int other, int around) {
    const int apart = std::abs(one - other) % around;
    return std::min(apart, around - apart);
}

// Takes the place of a movement that the art lacks: it ends and tells its events, so that nobody waits for them for
// ever.
const MovementPlan& missingMovement() {
    static const MovementPlan plan = [] {
        MovementPlan missing;
        missing.fps = 4;
        missing.loop = false;
        for (const char* event : {"AccEnd", "ActEnd", "RanEnd", "RunEnd"}) missing.events.push_back({1, event});
        return missing;
    }();
    return plan;
}
}  // namespace

Vec2 FigureMovement::at(int frame) const {
    if (plan->at.empty()) return {};
    // A single place serves every frame, and frames beyond the end of the list use the last one.
    return plan->at[std::min<std::size_t>(frame, plan->at.size() - 1)];
}

FigureArt::FigureArt(std::string name, std::shared_ptr<const FigurePlan> plan, Pictures& pictures)
    : name_(std::move(name)), plan_(std::move(plan)), pictures_(pictures) {}

FigureArt::Choice FigureArt::choose(std::string_view name) const {
    const auto& movements = plan_->movements;
    if (const auto exact = movements.find(name); exact != movements.end()) return {&exact->second};
    const auto [word, number] = facingOf(name);
    if (number == 0) return {};
    std::map<int, const MovementPlan*> known;  // by facing
    for (const auto& [other, plan] : movements)
        if (const Facing facing = facingOf(other); facing.word == word) known.emplace(facing.number, &plan);
    if (known.empty()) return {};

    // Either the wanted number or the highest known one can show that the art counts in 36 steps.
    const int around = turns(std::max(number, known.rbegin()->first));
    // For "run6" this looks for (13 - 6) % 8 + 1 = 8, so "run8" is shown mirrored. Facings 3 and 7
    // are their own mirror images.
    const auto mirror = known.find(mirrored(number));
    if (around == 8 && mirror != known.end()) return {mirror->second, true};
    // True when `one` is the nearer, so min_element finds the nearest. On a tie the lower number
    // wins: "run3" with only "run1" and "run5" gives "run1".
    const auto farther = [&, number = number](const auto& one, const auto& other) {
        const int left = distance(one.first, number, around), right = distance(other.first, number, around);
        return left != right ? left < right : one.first < other.first;
    };
    return {std::ranges::min_element(known, farther)->second};
}

const FigureMovement& FigureArt::movement(std::string_view name) {
    auto& movement = movements_[std::string(name)];
    if (movement) return *movement;
    const Choice choice = choose(name);
    movement = std::make_unique<FigureMovement>();
    movement->plan = choice.plan ? choice.plan : &missingMovement();
    movement->mirrored = choice.mirrored;
    for (const std::string& frame : movement->plan->frames)
        movement->frames.push_back(pictures_.get(frame, plan_->size));
    if (!movement->plan->under.empty()) movement->under = pictures_.get(movement->plan->under, plan_->size);
    // Otherwise each file would be decoded when its frame is first drawn, in the middle of the
    // movement.
    for (const Picture& picture : movement->frames) picture.texture->decodeAhead();
    if (!choice.plan) logOnce(name_ + "/" + std::string(name), "figure {} has no movement {}", name_, name);
    if (movement->frames.empty()) movement->frames.assign(2, pictures_.get(name_, plan_->size));
    return *movement;
}
