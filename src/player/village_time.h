#pragma once

#include "player/army/training.h"
#include "player/village.h"

// What has ended or grown while time passed.
struct Passed {
    std::vector<int> upgraded;             // buildings
    std::vector<int> removals;             // obstacles whose time is over; they still stand
    std::vector<Delivery> trained;         // troops that went to the camps
    std::vector<p_technology> researched;  // with the new levels
    bool brewed = false;                   // a spell became ready
    bool produced = false;                 // a stock grew
};

// The server ends upgrades and removals by itself. The client only counts them down, and waits until the server says
// so.
enum class Jobs { End, Wait };

// Lets time pass up to a moment: producers work, jobs end, troops and spells come out, research is done. Each end falls
// on its own second, so a second or a night at once come to the same.
Passed passTime(Village& village, std::int64_t until, Jobs jobs = Jobs::End);
