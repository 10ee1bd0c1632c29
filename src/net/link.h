#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

// Carries whole packets both ways, in order, and never waits.
class Link {
public:
    enum class State { Connecting, Open, Closed };

    virtual ~Link() = default;
    virtual void send(std::string packet) = 0;  // without a connection: dropped
    // Appends what has come, also the last words of a peer that hung up.
    virtual void poll(std::vector<std::string>& packets) = 0;
    virtual State state() const = 0;
    virtual void close() = 0;  // what was sent before still leaves
};

// Two ends in one process. Closing one closes the other, once that has read everything.
std::pair<std::unique_ptr<Link>, std::unique_ptr<Link>> makePipe();
