#include "soldier/walker.h"

#include <cmath>

#include "common/facing.h"
#include "core/random.h"
#include "scene/map/walk_grid.h"

namespace {

constexpr double hopTime = 0.5;
constexpr float hopHeight = 46;
constexpr double blowTime = 0.7, playTime = 0.6, danceTime = 1, restTime = 2;
constexpr int blowsAStand = 5;

}  // namespace

void Walker::start(std::string_view movement) {
    movement_ = movement;
    ++started_;
}

void Walker::putOn(MapPoint pathCell) {
    place_ = map_.pointOf(pathCell);
    stand();
}

void Walker::stand() {
    state_ = Standing;
    height_ = 0;
    start("gua");
}

void Walker::look(Vec2 point) { facing_ = jq_get_type_by_angle(pointToAngle(place_, point)); }

void Walker::act(std::string_view movement, double seconds) {
    state_ = Acting;
    time_ = 0;
    length_ = seconds;
    start(movement);
}

void Walker::walkTo(MapPoint pathCell) {
    path_ = flies_ ? std::vector{pathCell} : map_.grid.path(map_.pathCellOf(place_), pathCell);
    walked_ = 0;
    height_ = 0;
    state_ = Walking;
    next();
}

void Walker::stroll(int building) {
    const MapPoint cell = map_.grid.getRandomWalkNum(building, random_);
    if (onGrid(cell, fineGridWidth)) walkTo(cell);
}

void Walker::leave(MapPoint pathCell, double haste) {
    leaving_ = true;
    speed_ *= haste;
    walkTo(pathCell);
}

void Walker::moveTo(Vec2 point, double seconds) {
    look(point);
    from_ = place_;
    to_ = point;
    time_ = 0;
    length_ = seconds;
}

void Walker::next() {
    if (walked_ == path_.size()) {
        if (leaving_) return vanish();
        return arrived();
    }
    if (!flies_ && map_.grid.isWall(path_[walked_])) return hop();
    const Vec2 point = map_.pointOf(path_[walked_++]);
    moveTo(point, std::hypot(point.x - place_.x, point.y - place_.y) / speed_);
    state_ = Walking;
    if (movement_ != "run") start("run");
}

// Jumps to the first cell of the path behind the wall, however thick that is.
void Walker::hop() {
    const auto isWall = [this](MapPoint cell) { return map_.grid.isWall(cell); };
    while (walked_ < path_.size() && isWall(path_[walked_])) ++walked_;
    if (walked_ < path_.size()) ++walked_;
    moveTo(map_.pointOf(path_[walked_ - 1]), hopTime);
    state_ = Hopping;
}

void Walker::step(double seconds) {
    if (state_ == Standing || state_ == Gone) return;
    time_ += seconds;
    while (time_ >= length_ && state_ != Standing && state_ != Gone) {
        const double left = time_ - length_;
        if (state_ == Acting) {
            acted();
        } else {
            place_ = to_;
            height_ = 0;
            next();
        }
        time_ = left;
    }
    if (state_ != Walking && state_ != Hopping) return;
    const float share = length_ > 0 ? static_cast<float>(time_ / length_) : 1;
    place_ = from_ + (to_ - from_) * share;
    height_ = state_ == Hopping ? 4 * hopHeight * share * (1 - share) : 0;
}

void BuilderWalker::work(int building, Vec2 middle) {
    job_ = building;
    middle_ = middle;
    home_ = false;
    stroll(building);
}

void BuilderWalker::startFix(int building, Vec2 middle) {
    job_ = building;
    middle_ = middle;
    home_ = false;
    fixCount_ = 0;
    fixTo();
}

void BuilderWalker::goHome(MapPoint door) {
    job_ = 0;
    walkTo(door);
}

void BuilderWalker::arrived() {
    if (job_) return startFix(job_, middle_);
    home_ = true;
    stand();
}

void BuilderWalker::fixTo() {
    look(middle_);
    act("act", blowTime);
    if (struck) struck();
}

void BuilderWalker::acted() {
    if (++fixCount_ < blowsAStand) return fixTo();
    stroll(job_);
}

void VillagerWalker::arrived() {
    if (random_.chance(0.5))
        act("act", playTime);
    else
        act("ran", danceTime + restTime);
}

void VillagerWalker::acted() {
    if (movement() == "act") return act("ran", danceTime + restTime);
    stand();
}
