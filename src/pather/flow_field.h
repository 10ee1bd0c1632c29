#pragma once

#include <array>
#include <climits>
#include <cstdint>
#include <vector>

// The ways of many walkers to the nearest of many goals: from any cell it knows the next one. It is filled from the
// goals outwards, and only as far as somebody has asked.
class FlowField {
public:
    using Ground = std::vector<std::int8_t>;  // what entering a cell costs beside the step, in cells, or:
    static constexpr std::int8_t border = -2, blocked = -1;  // who stands in a blocked cell may leave it, nobody enters
    static constexpr int dearest = 12;                       // the most that entering a cell may cost
    static constexpr int straight = 10, diagonal = 14, unreachable = INT_MAX;

    // A border runs around the cells, so that neighbours need no bounds. With a start, only the way from there may be
    // asked for, and the search heads for it.
    void reset(const Ground& ground, int stride, int start = -1);
    void addGoal(int cell);
    int lengthFrom(int cell);
    int next(int cell) const { return ways_[static_cast<std::size_t>(cell)].next; }  // -1 on a goal

private:
    struct Way {
        int length = unreachable;
        int next = -1;
        bool settled = false;
    };

    std::int8_t groundAt(int cell) const { return ground_[static_cast<std::size_t>(cell)]; }
    void visit(int cell, int next, int length);
    void visitNeighbours(int cell, int length);
    int leastToStart(int cell) const;

    Ground ground_;
    int stride_ = 0, start_ = -1;
    std::vector<Way> ways_;
    // By the least length of a way through them, in as many lists as a step can add to that.
    std::array<std::vector<int>, dearest * straight + 2 * diagonal + 1> open_;
    std::size_t least_ = 0;
    int waiting_ = 0;
};
