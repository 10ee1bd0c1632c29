#pragma once

#include <map>

// How far the player has come in the tutorial, as the server keeps it.
class GuideLine {
public:
    int step = 0;  // of the beginner's guide; 0 until the server has named it

    struct OptionalGuide {
        int step = 0;
        bool isFinish = false;
    };
    std::map<int, OptionalGuide> g_GuildLineStep;
};
