#pragma once

#include <memory>
#include <vector>

#include "soldier/unit_rows.h"
#include "soldier/unit_view.h"
#include "soldier/village_ground.h"
#include "soldier/walker.h"

// Somebody in a village: the walker, and how it is seen.
struct Person {
    Person(VillageGround& ground, int type, int level, std::unique_ptr<Walker> walker);
    void step(double seconds);
    void setLevel(int level);
    void putBeside(VillageGround& ground, int building);

    std::unique_ptr<Walker> walker;
    UnitView view;
    int type;
    bool unsettled = false;  // its building stands elsewhere now

private:
    void show();

    int started_ = -1, facing_ = 0;  // as shown
};
using People = std::vector<std::unique_ptr<Person>>;

template <class Kind>
std::unique_ptr<Person> makePerson(VillageGround& ground, int type, int level) {
    return std::make_unique<Person>(
        ground, type, level,
        std::make_unique<Kind>(ground.walks, ground.random, walkingSpeed(type, level), flies(type, level)));
}

void stepAll(People& people, double seconds);  // and removes those who have left the village
