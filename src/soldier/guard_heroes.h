#pragma once

#include <map>
#include <set>

#include "soldier/person.h"

// The heroes who guard a village, each at his hall.
class GuardHeroes {
public:
    explicit GuardHeroes(VillageGround& ground);

    void changeGuardHero(int hall, std::int64_t hero);  // 0: nobody guards it any more
    void moved(const std::set<int>& buildings);
    void walkOne();
    void step(double seconds);

private:
    void post(int hall, int type, int level);

    VillageGround& ground_;
    std::map<int, std::unique_ptr<Person>> buildHeroList_;  // by hall
};
