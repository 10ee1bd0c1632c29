#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "messages/common.h"
#include "player/building/boosts.h"

// Units that a barracks trains or the spell factory brews, one after the other. Times are milliseconds of server time.
struct ProductionQueue {
    std::int64_t startTime = 0;       // of the first unit; means nothing while the queue is empty
    std::vector<p_type_num> entries;  // one for each type, in the order in which the types came

    int numOf(int type) const;
    void add(int type, int count, std::int64_t now);  // an empty queue starts now
    int take(int type, int count);                    // returns how many were taken
    void finishHead(int count, std::int64_t now);     // the next unit starts now

    // Units that were taken out, and where they stood.
    struct Part {
        p_type_num units;
        std::size_t place = 0;
        std::int64_t startTime = 0;
    };
    Part partOf(int type, int count) const;  // at most as many as the queue has
    void putBack(const Part& part);
};

// What the first unit of a queue, or a research, looks like over its building.
struct ProductionStatus {
    int type = 0;
    bool isCompleted = false;  // done, and waiting for room
    double progress = 0;       // 0 to 100
    double remainTime = 0;     // ms of work left, which a boost gets done in less time
    double endsIn = 0;         // ms until it ends, the boost included
};

struct BoostSpan {
    std::int64_t left = 0, start = 0, full = 0;
    int rate = 1;
};
BoostSpan boostSpan(const Boosts& boosts, int serverId, int buildType);

struct UnitWork {
    double duration = 0;  // from its start to its end
    double done = 0;      // work so far
};
UnitWork unitWork(std::int64_t startTime, std::int64_t unitTime, const BoostSpan& boost, std::int64_t now);

ProductionStatus headStatus(const ProductionQueue& queue, std::int64_t unitTime, const BoostSpan& boost,
                            std::int64_t now);

// Seconds of work left in the whole queue. `secondsOf(type)` is the time that one unit takes.
int secondsLeft(const ProductionQueue& queue, const ProductionStatus& head, auto&& secondsOf) {
    double seconds = head.remainTime / 1000;
    for (const auto& entry : queue.entries)
        seconds += 1.0 * secondsOf(entry.type) * (&entry == &queue.entries.front() ? entry.num - 1 : entry.num);
    return static_cast<int>(seconds);
}
