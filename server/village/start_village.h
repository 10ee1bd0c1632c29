#pragma once

#include "server/store/account.h"

namespace server {

// Gives a new account what every player begins with.
void furnish(Account& account, std::int64_t now);

}  // namespace server
