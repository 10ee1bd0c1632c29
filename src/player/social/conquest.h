#pragma once

struct Conquest {
    int slaveFindTimes = 1;  // which search for a vassal comes next, counted from the search window
};
