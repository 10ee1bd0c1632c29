#include "engine/figure/figure_art.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>

#include "core/log.h"

namespace {
struct Facing {
    std::string_view word;
    int number = 0;  // 0: none
};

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
    return plan->at[std::min<std::size_t>(frame, plan->at.size() - 1)];
}

FigureArt::FigureArt(std::string name, std::shared_ptr<const FigurePlan> plan, Pictures& pictures)
    : name_(std::move(name)), plan_(std::move(plan)), pictures_(pictures) {}

FigureArt::Choice FigureArt::choose(std::string_view name) const {
    const auto& movements = plan_->movements;
    if (const auto exact = movements.find(name); exact != movements.end()) return {&exact->second};
    const auto [word, number] = facingOf(name);
    if (number == 0) return {};
    std::vector<int> known;
    for (const auto& [other, plan] : movements)
        if (const Facing facing = facingOf(other); facing.word == word) known.push_back(facing.number);
    if (known.empty()) return {};

    const int around = turns(std::max(number, std::ranges::max(known)));
    const auto planOf = [&](int facing) {
        return &movements.find(std::string(word) + (facing ? std::to_string(facing) : ""))->second;
    };
    if (around == 8 && std::ranges::count(known, mirrored(number)) > 0) return {planOf(mirrored(number)), true};
    const auto farther = [&](int one, int other) {
        const int left = distance(one, number, around), right = distance(other, number, around);
        return left != right ? left < right : one < other;
    };
    return {planOf(*std::ranges::min_element(known, farther))};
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
    for (const Picture& picture : movement->frames) picture.texture->decodeAhead();
    if (!choice.plan) logOnce(name_ + "/" + std::string(name), "figure {} has no movement {}", name_, name);
    if (movement->frames.empty()) movement->frames.assign(2, pictures_.get(name_, plan_->size));
    return *movement;
}
