#pragma once

#include "core/connection.h"

class Game;
struct s2c_role_info;

// Tells the channel and the operators' analytics how the account fares.
class AccountReports {
public:
    explicit AccountReports(Game& game) : game_(game) {}
    void accountCame(const s2c_role_info& info);

private:
    Game& game_;
    Connection events_;
};
