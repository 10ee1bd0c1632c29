#include "soldier/person.h"

Person::Person(VillageGround& ground, int type, int level, std::unique_ptr<Walker> walker)
    : walker(std::move(walker)), view(ground.art, ground.layer, type, level), type(type) {}

void Person::step(double seconds) {
    const bool rests = walker->state() == Walker::Standing && started_ == walker->started();
    if (rests) return;
    walker->step(seconds);
    show();
}

void Person::show() {
    view.setPosition(walker->place(), walker->height());
    if (started_ == walker->started() && facing_ == walker->facing()) return;
    const bool again = started_ != walker->started();
    started_ = walker->started();
    facing_ = walker->facing();
    view.play(walker->movement(), facing_, again);
}

void Person::setLevel(int level) { view.setLevel(level); }

void Person::putBeside(VillageGround& ground, int building) {
    walker->putOn(ground.walks.grid.getRandomWalkNum(building, ground.random));
    show();
}

void stepAll(People& people, double seconds) {
    for (const auto& person : people) person->step(seconds);
    std::erase_if(people, [](const auto& person) { return person->walker->state() == Walker::Gone; });
}
