#pragma once

#include "player/village.h"

// Every producer that isn't being upgraded works for so many seconds. True when a stock grew.
bool produceAll(Village& village, int seconds);

// What happened while nobody looked.
struct Passed {
    std::vector<int> upgraded;  // buildings
    std::vector<int> removals;  // obstacles whose time is over; they still stand
    int trained = 0;            // troops that went to the camps
};

// Lets time pass up to a moment without a client's help: jobs end, troops and spells come out, research is done.
Passed passTime(Village& village, std::int64_t until);
