#pragma once

#include <cstdint>
#include <deque>
#include <string>

// Reports about the account for the game's operators. Where nobody collects them, they are kept here, the latest last.
class Analytics {
public:
    virtual ~Analytics() = default;

    struct Role {
        std::int64_t id = 0;
        int level = 0, vip = 0;
        int gem = 0, gold = 0, water = 0, oil = 0;
    };
    virtual void login(const Role& role);
    virtual void logout();
    virtual void level(int level);
    virtual void coinGained(const std::string& coin, int amount, int total);
    virtual void coinLost(const std::string& coin, int amount, int total);
    virtual void uploadNow() {}

    const std::deque<std::string>& lines() const { return lines_; }

private:
    void add(std::string line);
    std::deque<std::string> lines_;
};
