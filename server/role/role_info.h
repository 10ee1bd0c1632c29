#pragma once

#include "messages/role.h"
#include "server/store/account.h"

namespace server {

// What the server tells clients of an account.

s2c_role_info roleInfo(const Account& account);    // the whole account, as its own client gets it
s2c_role_visit roleVisit(const Account& account);  // as other players see it
std::vector<p_train_queue> queuesOf(const Village& village);

}  // namespace server
