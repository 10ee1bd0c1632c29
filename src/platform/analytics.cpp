/*
 * Turns each report into one line of text and keeps the latest 200 in memory; the 201st pushes out
 * the oldest.
 */
#include "platform/analytics.h"

#include "core/log.h"

namespace {
constexpr std::size_t kMostLines = 200;
constexpr const char* kGameServer = "ORDV_1";
}  // namespace

void Analytics::add(std::string line) {
    lines_.push_back(std::move(line));
    if (lines_.size() > kMostLines) lines_.pop_front();
}

void Analytics::login(const Role& role) {
    // The balances carry no names, so their order tells them apart: gem, gold, water, oil.
    add(fmt::format("login {} {} level {} vip {} balances {} {} {} {}", kGameServer, role.id, role.level, role.vip,
                    role.gem, role.gold, role.water, role.oil));
}

void Analytics::logout() { add("logout"); }

void Analytics::level(int level) { add(fmt::format("level {}", level)); }

void Analytics::coinGained(const std::string& coin, int amount, int total) {
    add(fmt::format("gain {} {} total {}", coin, amount, total));
}

void Analytics::coinLost(const std::string& coin, int amount, int total) {
    add(fmt::format("loss {} {} total {}", coin, amount, total));
}
