#pragma once

#include "server/store/account.h"

// Gives a new account what every player begins with.
void furnish(Account& account, std::int64_t now);
