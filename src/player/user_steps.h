#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/clock.h"

enum class EnumUserStep {
    Entered = 1,
    Sent = 2,
    ServerError = 3,
    Background = 4,
    Error = 6,
    Operation = 7,
    Received = 8,
    Foreground = 9,
    Logout = 10,
    SearchElsewhere = 11,  // a battle search from a scene that has none
};

// A short log of what the player and the connection did, so that an error can be traced to the steps before it.
// It is sent when it grows long and with every error; a report that gets lost is not repeated.
class UserSteps {
public:
    struct Account {
        std::int64_t id = 0;
        std::string name;
    };
    // `account` gives nothing until a player has logged in; steps wait until then.
    UserSteps(const Clock& clock, std::function<std::optional<Account>()> account,
              std::function<void(std::string)> sendHttpText);

    void pushUserStep(EnumUserStep step, std::string_view argument = "nil");
    void sendUserStep();

private:
    struct Record {
        EnumUserStep step;
        std::int64_t time;
        std::string argument;
    };
    const Clock& clock_;
    std::function<std::optional<Account>()> account_;
    std::function<void(std::string)> sendHttpText_;
    std::vector<Record> records_;
};
