#pragma once

#include <cstddef>
#include <functional>

class Node;

// Cells that are revealed one after the other: the awards of a sweep, the stars of a victory.
//     revealOneByOne(panel, {.count = cells.size(), .reveal = [this](std::size_t i) { stampIn(*cells[i]); }});
struct OneByOne {
    std::size_t count = 0;
    double pace = 0.2;  // seconds before each of them, and before `done`
    std::function<void(std::size_t index)> reveal;
    std::function<void()> done;
};

// Runs on the time of `owner` and ends with it; takes the place of the owner's last one.
void revealOneByOne(Node& owner, OneByOne steps);
void stopRevealing(Node& owner);
bool isRevealing(const Node& owner);

void stampIn(Node& cell);  // shows it: it falls into its place from twice its size

// Counts from 0 in twenty steps, on the time of `owner`.
void countUp(Node& owner, int total, std::function<void(int value)> show, std::function<void()> done = {});
void stopCounting(Node& owner);
